/*
 * Lays out an icon, the children and an optional button in a row of parts. The loader variant has
 * a spinner for its icon; the others share one icon and differ by the class named after the
 * variant, so a new variant needs a class too.
 */
import { Button, type ButtonProps, cx, Icon, Loader } from '@orvel/components';
import type { ComponentProps } from 'react';
import styles from './NotificationCard.module.css';

interface Props extends ComponentProps<'div'> {
  variant: 'info' | 'warning' | 'error' | 'loader';
  button?: ButtonProps & { 'data-test'?: string };
}

/** A notice within a page. */
export const NotificationCard = ({ variant, button, className, children, ...rest }: Props) => (
  <div {...rest} className={cx(styles.card, styles[variant], className)}>
    <div className={styles.icon}>
      {variant === 'loader' ? (
        <Loader size={22} />
      ) : (
        <Icon icon="WARNING_ACTIVE" size={22} color="var(--accent)" />
      )}
    </div>
    <div className={styles.text}>{children}</div>
    {button && <Button {...button} className={cx(styles.button, button.className)} />}
  </div>
);
