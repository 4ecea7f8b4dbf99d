import { fromUnixTime, getUnixTime, startOfDay, startOfMonth } from 'date-fns';

/** The start of the local day, or month, of an instant, in seconds. */
export const normalizeHistoryTimestamp = (seconds: number, toMonth = false): number =>
  getUnixTime((toMonth ? startOfMonth : startOfDay)(fromUnixTime(seconds)));
