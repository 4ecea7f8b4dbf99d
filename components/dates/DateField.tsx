/*
 * Shows a date as editable text and keeps the edit apart from the date until it is submitted.
 * While `typed` is undefined the field shows `date`; the first keystroke sets it, and each render
 * reads it anew to decide whether it is wrong.
 */
import { format, type Locale } from 'date-fns';
import { useState } from 'react';
import { Icon } from '../pictures/Icon.tsx';
import { cx } from '../theme/cx.ts';
import styles from './DateField.module.css';
import { readDate } from './readDate.ts';

interface Props {
  date: Date | undefined;
  last: Date;
  onChange: (date: Date) => void;
  locale?: Locale;
  name?: string;
}

/** A day that can be typed. What is typed counts once the field is left or Enter is pressed. */
export const DateField = ({ date, last, onChange, locale, name }: Props) => {
  const [typed, setTyped] = useState<string>();
  const typedDate = typed === undefined ? undefined : readDate(typed, last, locale);
  const isWrong = Boolean(typed) && !typedDate;

  // A wrong text stays for correction. An emptied field is not wrong: it reports nothing and shows
  // the old date again.
  const submit = () => {
    if (typedDate) onChange(typedDate);
    if (!isWrong) setTyped(undefined);
  };

  return (
    <div className={cx(styles.field, isWrong && styles.wrong)}>
      <input
        value={typed ?? (date ? format(date, 'PP', { locale }) : '')}
        aria-label={name}
        aria-invalid={isWrong}
        autoComplete="off"
        onChange={({ target }) => setTyped(target.value)}
        onBlur={submit}
        onKeyDown={({ key }) => key === 'Enter' && submit()}
      />
      {isWrong && (
        <span className={styles.mark}>
          <Icon icon="WARNING_ACTIVE" size={16} color="var(--TYPE_ORANGE)" />
        </span>
      )}
    </div>
  );
};
