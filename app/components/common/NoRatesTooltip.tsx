/*
 * Sets a question mark with an explaining tooltip behind a text about missing rates. `className`
 * goes to the wrapper and the remaining props to the tooltip, where they replace the default width
 * and content.
 */
import { cx, Icon, Tooltip, type TooltipProps } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import styles from './NoRatesTooltip.module.css';

interface NoRatesTooltipProps extends TooltipProps {
  customText?: ReactNode;
  customTooltip?: MessageId;
  /**
   * Drops the text even when `customText` is given.
   */
  iconOnly?: boolean;
}

export const NoRatesTooltip = ({
  customText = <Translation id="TR_FIAT_RATES_NOT_AVAILABLE" />,
  customTooltip = 'TR_FIAT_RATES_NOT_AVAILABLE_TOOLTIP',
  iconOnly,
  className,
  ...rest
}: NoRatesTooltipProps) => (
  <div className={cx(styles.notice, className)}>
    {!iconOnly && customText}
    <Tooltip maxWidth={285} content={<Translation id={customTooltip} />} {...rest}>
      <Icon icon="QUESTION" size={14} />
    </Tooltip>
  </div>
);
