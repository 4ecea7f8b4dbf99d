import { formatDistance, type Locale } from 'date-fns';

/** About how long so many seconds are, in words: English ones unless a locale is given. */
export const durationToText = (seconds: number, locale?: Locale): string =>
  formatDistance(0, seconds * 1000, { includeSeconds: true, locale });

export const getTimeZone = (): string => Intl.DateTimeFormat().resolvedOptions().timeZone;

/** A date whose calendar fields show the instant in a time zone, the system's unless one is named. */
export const toZonedDate = (milliseconds: number, timeZone?: string): Date | null => {
  try {
    const date = new Date(milliseconds);
    if (Number.isNaN(date.getTime())) throw new RangeError(`${milliseconds} is no time`);
    // Swedish dates are written like ISO 8601: 2021-03-07 12:34:56.
    return timeZone ? new Date(date.toLocaleString('sv-SE', { timeZone }).replace(' ', 'T')) : date;
  } catch (error) {
    console.error(error);
    return null;
  }
};
