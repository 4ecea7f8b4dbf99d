import { formatDistance } from 'date-fns';

/** About how long so many seconds are, in English words. */
export const durationToText = (seconds: number): string =>
  formatDistance(0, seconds * 1000, { includeSeconds: true });
