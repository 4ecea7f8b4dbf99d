/*
 * Lets a range be clicked in a month grid or typed into two fields, both ending in `onChange`. The
 * owner holds the range; only the shown month and the hovered day live here. Clicked days are
 * sorted, while a typed day keeps its side.
 */
import { format, type Locale } from 'date-fns';
import { useState } from 'react';
import { DayPicker, type Matcher } from 'react-day-picker';
import { useNames } from '../theme/NamesContext.ts';
import { DateField } from './DateField.tsx';
import styles from './RangeCalendar.module.css';

export interface DateRange {
  start?: Date;
  end?: Date;
}

interface Props {
  range: DateRange;
  onChange: (range: DateRange) => void;
  locale?: Locale;
}

const inOrder = ({ start, end }: DateRange): DateRange =>
  start && end && start > end ? { start: end, end: start } : { start, end };

/**
 * A range with one end marks that day alone; `false` marks none.
 */
const toMatcher = ({ start, end }: DateRange): Matcher =>
  start && end ? { from: start, to: end } : (start ?? end ?? false);

const RangeCalendar = ({ range, onChange, locale }: Props) => {
  const names = useNames();
  const { start, end } = range;
  const today = new Date();
  // Later only navigation and typed days move it, so a click leaves the grid where it is.
  const [month, setMonth] = useState(end ?? start ?? today);
  const [hovered, setHovered] = useState<Date>();

  // The first click starts a new range, the second ends it.
  const only = start && end ? undefined : (start ?? end);
  // With 6 to 22 February set, a click on the 20th leaves a start only; a click on the 9th then
  // gives 9 to 20.
  const pick = (day: Date) => onChange(only ? inOrder({ start: only, end: day }) : { start: day });
  // A typed day stays in its field. The other one goes when the two no longer make a range.
  const type = (typed: DateRange) => {
    // With an end of 22 February, a typed start of 5 March would be later, so the start is handed
    // on alone.
    const next = { ...range, ...typed };
    onChange(next.start && next.end && next.start > next.end ? typed : next);
    setMonth(typed.start ?? typed.end ?? month);
  };
  // Empty unless exactly one end is set and the pointer is on a day that can be chosen.
  const preview = only && hovered ? inOrder({ start: only, end: hovered }) : {};

  return (
    <>
      <div className={styles.fields}>
        <DateField
          date={start}
          last={today}
          locale={locale}
          name={names.startDate}
          onChange={(day) => type({ start: day })}
        />
        <DateField
          date={end}
          last={today}
          locale={locale}
          name={names.endDate}
          onChange={(day) => type({ end: day })}
        />
      </div>
      <DayPicker
        month={month}
        onMonthChange={setMonth}
        endMonth={today}
        captionLayout="dropdown"
        navLayout="around"
        showOutsideDays
        fixedWeeks
        locale={locale}
        labels={{
          labelNav: () => '',
          labelPrevious: () => names.previousMonth ?? '',
          labelNext: () => names.nextMonth ?? '',
          labelMonthDropdown: () => names.month ?? '',
          labelYearDropdown: () => names.year ?? '',
          labelGrid: (date) => format(date, 'LLLL yyyy', { locale }),
          labelDayButton: (date) => format(date, 'EEEE, d MMMM yyyy', { locale }),
        }}
        disabled={{ after: today }}
        onDayClick={(day, { disabled }) => disabled || pick(day)}
        onDayMouseEnter={(day, { disabled }) => setHovered(disabled ? undefined : day)}
        onDayMouseLeave={() => setHovered(undefined)}
        modifiers={{
          start: start ?? false,
          end: end ?? false,
          inside: toMatcher(range),
          previewStart: preview.start ?? false,
          previewEnd: preview.end ?? false,
          preview: preview.start ? toMatcher(preview) : false,
          firstOfMonth: (day) => day.getDate() === 1,
          // True when the next day is the first of a month: the constructor carries 32 January
          // over to 1 February.
          lastOfMonth: (day) =>
            new Date(day.getFullYear(), day.getMonth(), day.getDate() + 1).getDate() === 1,
        }}
        modifiersClassNames={styles}
        classNames={styles}
      />
    </>
  );
};

/**
 * `lazy` takes the default export of the module that it loads.
 */
export default RangeCalendar;
