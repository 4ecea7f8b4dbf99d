import { useDateLocale } from '@orvel/content';
import { durationToText } from '../../utils/date/dates.ts';

/** About how long so many seconds are, in the user's language. */
export const Duration = ({ seconds }: { seconds: number }) => durationToText(seconds, useDateLocale());
