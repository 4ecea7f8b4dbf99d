/*
 * Draws a foldable box with a label, an optional button, a list of tips and a link to support. The
 * views for the different device problems supply the contents, and this component leaves out the
 * tips that are marked as hidden. The support link stands at the end even when there are no tips.
 */
import { Button, cx } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { disableWebUsb } from '../../actions/device/deviceAccess.ts';
import { useActions } from '../../hooks/useActions.ts';
import { URLS } from '../../tables/URLS.ts';
import { isAndroid } from '../../utils/env/environment.ts';
import { CollapsibleBox } from '../common/CollapsibleBox.tsx';
import { LinkButton } from '../common/LinkButton.tsx';
import styles from './TroubleshootingTips.module.css';

export interface TroubleshootingTip {
  /**
   * Serves as the React key of the list item, so it must be unique within one list.
   */
  key: string;
  heading?: ReactNode;
  description: ReactNode;
  /**
   * Lets a caller keep one fixed list and switch single tips off by platform.
   */
  hide?: boolean;
  /**
   * For tips that are more than a line of text, such as the download block in UdevInstall.
   */
  noBullet?: boolean;
}

interface TroubleshootingTipsProps {
  label: ReactNode;
  items: TroubleshootingTip[];
  /** The button that is most likely to help. */
  cta?: ReactNode;
  /**
   * Adds a button that turns WebUSB off, except on Android, where it is left out even if asked
   * for.
   */
  offerWebUsb?: boolean;
  opened?: boolean;
  className?: string;
}

export const TroubleshootingTips = ({
  label,
  items,
  cta,
  offerWebUsb,
  opened,
  className,
}: TroubleshootingTipsProps) => {
  const actions = useActions({ disableWebUsb });
  return (
    <CollapsibleBox
      variant="large"
      heading={cta}
      iconLabel={label}
      opened={opened}
      noContentPadding
      className={cx(styles.box, className)}
      data-test="@troubleshooting-tips"
    >
      {items.length > 0 && (
        <ul className={styles.tips}>
          {items
            .filter(({ hide }) => !hide)
            .map(({ key, heading, description, noBullet }) => (
              <li key={key} className={cx(styles.tip, noBullet && styles.noBullet)}>
                {heading && <div className={styles.heading}>{heading}</div>}
                {description}
              </li>
            ))}
        </ul>
      )}
      {offerWebUsb && !isAndroid() && (
        <Button variant="secondary" className={styles.webUsb} onClick={() => actions.disableWebUsb()}>
          <Translation id="TR_DISABLE_WEBUSB_TRY_BRIDGE" />
        </Button>
      )}
      <div className={styles.footer}>
        <Translation id="TR_ONBOARDING_TROUBLESHOOTING_FAILED" />
        <LinkButton variant="tertiary" href={URLS.SUPPORT_URL}>
          <Translation id="TR_CONTACT_SUPPORT" />
        </LinkButton>
      </div>
    </CollapsibleBox>
  );
};
