import { cx } from '../theme/cx.ts';
import { Choice, type ChoiceProps } from './Choice.tsx';
import styles from './RadioButton.module.css';

/** Holds no state: the owner keeps one of its group checked. */
export const RadioButton = ({ isChecked = false, className, ...rest }: ChoiceProps) => (
  <Choice
    type="radio"
    data-checked={isChecked}
    {...rest}
    isChecked={isChecked}
    className={cx(styles.radio, className)}
    labelClassName={styles.label}
  />
);
