import {
  differenceInCalendarMonths,
  differenceInMonths,
  eachDayOfInterval,
  eachMonthOfInterval,
  endOfMonth,
  fromUnixTime,
  getUnixTime,
  startOfDay,
  startOfMonth,
  startOfQuarter,
} from 'date-fns';

/** A graph with more months than that shows quarters. */
const MAX_MONTHS = 16;

/**
 * The starts of months. Where clocks change at midnight, a day begins at one o'clock, and the library goes on from that
 * hour.
 */
const listMonths = (start: Date, end: Date, step = 1) =>
  eachMonthOfInterval({ start, end: endOfMonth(end) }, { step }).map((month) => startOfMonth(month));

/** The marks on the time axis between two dates: days, or months for more than one. */
export const rangeTicks = (start: Date, end: Date): Date[] =>
  differenceInMonths(end, start) <= 1 ? eachDayOfInterval({ start, end }) : listMonths(start, end);

/** The marks for everything that there is: months or quarters. */
export const allRangeTicks = (entries: readonly { time: number }[] = []): Date[] => {
  if (!entries.length) return [];
  const times = entries.map(({ time }) => time * 1000);
  // Spread arguments have a limit.
  const start = new Date(times.reduce((a, b) => Math.min(a, b)));
  const end = new Date(times.reduce((a, b) => Math.max(a, b)));
  return differenceInCalendarMonths(end, start) <= MAX_MONTHS
    ? listMonths(start, end)
    : listMonths(startOfQuarter(start), end, 3);
};

/** The start of the local day, or month, of an instant, in seconds. */
export const normalizeHistoryTimestamp = (seconds: number, toMonth = false): number =>
  getUnixTime((toMonth ? startOfMonth : startOfDay)(fromUnixTime(seconds)));
