import { cx } from '../theme/cx.ts';
import styles from './Checkbox.module.css';
import { Choice, type ChoiceProps } from './Choice.tsx';

/** Holds no state: the owner flips `isChecked` on a click. */
export const Checkbox = ({ className, ...rest }: ChoiceProps) => (
  <Choice
    type="checkbox"
    {...rest}
    className={cx(styles.checkbox, className)}
    labelClassName={styles.label}
  />
);
