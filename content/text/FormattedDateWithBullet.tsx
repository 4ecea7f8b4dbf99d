/*
 * Shows a moment as date, bullet and time by rendering FormattedDate twice with the same
 * properties, once for each half. Further date-format fields therefore reach both halves.
 */
import { FormattedDate, type FormattedDateProps } from './FormattedDate.tsx';
import styles from './FormattedDateWithBullet.module.css';

/**
 * Which half shows what is fixed here, so callers can't pass these two.
 */
interface FormattedDateWithBulletProps extends Omit<FormattedDateProps, 'date' | 'time'> {
  className?: string;
  timeLightColor?: boolean;
}

export const FormattedDateWithBullet = ({
  className = '',
  timeLightColor,
  ...dateProps
}: FormattedDateWithBulletProps) => (
  <span className={`${styles.line} ${className}`}>
    <FormattedDate {...dateProps} date />
    <span className={`${styles.bullet} ${styles.light}`}>•</span>
    <span className={timeLightColor ? styles.light : undefined}>
      <FormattedDate {...dateProps} time />
    </span>
  </span>
);
