/*
 * Renders a label that reveals an explanation in a tooltip, or a question mark icon when there is
 * no label. Without a tooltip the label stands bare.
 */
import { cx, H3, Icon, Tooltip } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactElement } from 'react';
import styles from './QuestionTooltip.module.css';

type Text = MessageId | ReactElement;

interface Props {
  /** Without it, a question mark stands for the tooltip. */
  label?: Text;
  tooltip?: Text;
  className?: string;
}

/**
 * A string is taken as a message id and translated; an element, or nothing, passes through as it
 * is.
 */
const show = (text?: Text) => (typeof text === 'string' ? <Translation id={text} /> : text);

/** A label that explains itself. */
export const QuestionTooltip = ({ label, tooltip, className }: Props) => (
  <div className={cx(styles.wrapper, !label && styles.mark, className)}>
    {tooltip ? (
      <Tooltip content={show(tooltip)} dashed={!!label}>
        {label ? <H3 className={styles.label}>{show(label)}</H3> : <Icon icon="QUESTION" size={16} />}
      </Tooltip>
    ) : (
      show(label)
    )}
  </div>
);
