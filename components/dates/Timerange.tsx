import type { Locale } from 'date-fns';
import { lazy, type ReactNode, Suspense, useState } from 'react';
import { Button } from '../buttons/Button.tsx';
import { Loader } from '../buttons/Loader.tsx';
import type { DateRange } from './RangeCalendar.tsx';
import styles from './Timerange.module.css';

export interface TimerangeProps {
  startDate?: Date;
  endDate?: Date;
  /** Names of months and days, and how dates are written. */
  locale?: Locale;
  onSubmit: (startDate: Date, endDate: Date) => void;
  onCancel: () => void;
  ctaSubmit: ReactNode;
  ctaCancel: ReactNode;
}

/** The calendar is large and seldom opened, so it stays out of the main bundle. */
const RangeCalendar = lazy(() => import('./RangeCalendar.tsx'));

/** Lets the user pick a range of past days. */
export const Timerange = ({
  startDate,
  endDate,
  locale,
  onSubmit,
  onCancel,
  ctaSubmit,
  ctaCancel,
}: TimerangeProps) => {
  const [{ start, end }, setRange] = useState<DateRange>({ start: startDate, end: endDate });
  return (
    <div className={styles.panel}>
      <div className={styles.calendar}>
        <Suspense fallback={<Loader size={48} className={styles.loader} />}>
          <RangeCalendar range={{ start, end }} onChange={setRange} locale={locale} />
        </Suspense>
      </div>
      <div className={styles.buttons}>
        <Button variant="secondary" fullWidth onClick={() => onCancel()}>
          {ctaCancel}
        </Button>
        <Button fullWidth isDisabled={!start || !end} onClick={() => start && end && onSubmit(start, end)}>
          {ctaSubmit}
        </Button>
      </div>
    </div>
  );
};
