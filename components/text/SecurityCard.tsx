/*
 * Shows one security step as an icon in a circle and a card with heading, description and an
 * optional button. The variant drives every difference: a done step gets a check badge, a divider
 * and a tertiary button with an arrow, an open one a full-width button. Other div props go to the
 * outermost element, where className is joined to the card's own class instead of replacing it.
 */
import type { ComponentProps, ReactNode } from 'react';
import { Button } from '../buttons/Button.tsx';
import type { IconName } from '../pictures/ICONS.ts';
import { Icon } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import { Card } from './Card.tsx';
import styles from './SecurityCard.module.css';

export interface SecurityCardProps extends ComponentProps<'div'> {
  /** "primary" is a step to do, "secondary" one that is done. */
  variant: 'primary' | 'secondary';
  icon: IconName;
  heading: ReactNode;
  description?: ReactNode;
  /**
   * Without it the footer element still stands, but empty.
   */
  cta?: {
    label: ReactNode;
    action: () => void;
    isDisabled?: boolean;
    dataTest?: string;
  };
}

export const SecurityCard = ({
  variant,
  icon,
  heading,
  description,
  cta,
  className,
  ...rest
}: SecurityCardProps) => {
  // The button has variants of its own under the same names: an open "primary" card holds a
  // "secondary" button.
  const isDone = variant === 'secondary';
  return (
    <div {...rest} className={cx(styles.securityCard, className)}>
      <div className={styles.iconRow}>
        <div className={styles.circle}>
          <Icon icon={icon} size={32} color="var(--TYPE_DARK_GREY)" />
          {isDone && (
            <span className={styles.badge}>
              <Icon icon="CHECK" size={14} color="var(--TYPE_WHITE)" />
            </span>
          )}
        </div>
      </div>
      <Card className={styles.card}>
        <div className={styles.heading}>{heading}</div>
        <div className={styles.description}>{description}</div>
        <div className={styles.footer}>
          {cta && (
            <>
              {isDone && <div className={styles.divider} />}
              <div className={styles.action}>
                <Button
                  {...(isDone
                    ? { variant: 'tertiary', icon: 'ARROW_RIGHT', alignIcon: 'right' }
                    : { variant: 'secondary', fullWidth: true })}
                  isDisabled={cta.isDisabled}
                  onClick={cta.action}
                  data-test={cta.dataTest && `@dashboard/security-card/${cta.dataTest}/button`}
                >
                  {cta.label}
                </Button>
              </div>
            </>
          )}
        </div>
      </Card>
    </div>
  );
};
