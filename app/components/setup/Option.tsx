import { cx, Icon, type IconName } from '@orvel/components';
import type { ComponentProps, ReactNode } from 'react';
import styles from './Option.module.css';

interface OptionProps extends ComponentProps<'button'> {
  icon?: IconName;
  heading: ReactNode;
  description?: ReactNode;
}

/** One of a step's choices, as a card. */
export const Option = ({ icon, heading, description, className, onClick, ...rest }: OptionProps) => (
  <button
    type="button"
    {...rest}
    className={cx(styles.option, !icon && styles.plain, className)}
    // The second click of a double click would hit an option of the next step.
    onClick={(event) => event.detail < 2 && onClick?.(event)}
  >
    {icon && <Icon icon={icon} size={48} color="currentColor" className={styles.icon} />}
    <span className={styles.texts}>
      <span className={styles.heading}>{heading}</span>
      {description && <span className={styles.description}>{description}</span>}
    </span>
  </button>
);

export const OptionsWrapper = ({ children }: { children: ReactNode }) => (
  <div className={styles.options}>{children}</div>
);
