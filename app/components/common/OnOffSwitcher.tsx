/*
 * Shows a translated on or off, by default behind an equal sign. It is a display only and handles
 * no clicks.
 */
import { Translation } from '@orvel/content';
import styles from './OnOffSwitcher.module.css';

export const OnOffSwitcher = ({
  isOn = true,
  hasEqualSign = true,
}: {
  isOn?: boolean;
  hasEqualSign?: boolean;
}) => (
  <span className={styles.switcher}>
    {hasEqualSign && ' = '}
    <span className={isOn ? styles.on : styles.off}>
      <Translation id={isOn ? 'TR_ON' : 'TR_OFF'} />
    </span>
  </span>
);
