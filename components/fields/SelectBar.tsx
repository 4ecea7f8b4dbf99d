/*
 * Draws native radio buttons as a bar and keeps the selection in its own state, so a press shows
 * at once even if the caller never passes the new value back. A changed `selectedOption` replaces
 * that state during rendering.
 */
import { type ReactNode, useId, useState } from 'react';
import { cx } from '../theme/cx.ts';
import styles from './SelectBar.module.css';

interface Props<Value extends string | number> {
  options: readonly { label: ReactNode; value: Value }[];
  selectedOption?: Value | null;
  onChange?: (value: Value) => void;
  label?: ReactNode;
  isDisabled?: boolean;
  className?: string;
  'aria-label'?: string;
}

/** A row of options of which one is selected. */
export const SelectBar = <Value extends string | number>({
  options,
  selectedOption,
  onChange,
  label,
  isDisabled,
  className,
  'aria-label': ariaLabel,
}: Props<Value>) => {
  // Also the radios' shared `name`, which keeps two bars on one page from unchecking each other.
  const id = useId();
  const [selected, setSelected] = useState(selectedOption);
  // The last prop seen. If the prop stays "a" while the user picks "b", "b" remains; a later "c"
  // from the caller wins.
  const [followed, setFollowed] = useState(selectedOption);
  if (selectedOption !== followed) {
    setFollowed(selectedOption);
    // A change to null or undefined keeps the last selection.
    if (selectedOption) setSelected(selectedOption);
  }

  return (
    <div className={cx(styles.box, className)}>
      {label && (
        <div id={id} className={styles.label}>
          {label}
        </div>
      )}
      <div
        role="radiogroup"
        aria-label={ariaLabel}
        aria-labelledby={label === undefined ? undefined : id}
        className={styles.bar}
      >
        {options.map((option) => (
          <label key={option.value} className={styles.option} data-test={`select-bar/${option.value}`}>
            <input
              type="radio"
              name={id}
              disabled={isDisabled}
              checked={Boolean(selected) && selected === option.value}
              onChange={() => {
                setSelected(option.value);
                onChange?.(option.value);
              }}
            />
            {option.label}
          </label>
        ))}
      </div>
    </div>
  );
};
