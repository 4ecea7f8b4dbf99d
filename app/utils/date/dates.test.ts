/*
 * Checks the marks on a graph's time axis, the rounding of history times, the move of an instant
 * to another time zone, and durations in words. Expected dates are built from local calendar
 * fields, so most tests hold in whatever zone they run.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { durationToText, toZonedDate } from './dates.ts';
import { allRangeTicks, normalizeHistoryTimestamp, rangeTicks } from './graphTicks.ts';

type Day = [year: number, month: number, day: number];

/**
 * Entries count seconds, while Date counts milliseconds. Months start at 0, as Date has them.
 */
const entry = (...date: Day) => ({ time: new Date(...date).getTime() / 1000 });

test('a graph shows days for up to a month, then months', () => {
  // Whole months are counted: 15 March to 14 May is one, so it gives 17 + 30 + 14 = 61 days. One
  // day more makes two, and months are shown.
  const start = new Date(2021, 2, 15);
  expect(rangeTicks(start, new Date(2021, 4, 14))).toHaveLength(61);
  expect(rangeTicks(start, new Date(2021, 4, 15))).toEqual(
    [2, 3, 4].map((month) => new Date(2021, month, 1)),
  );
});

test('a long history shows quarters', () => {
  // January 2020 to May 2021 is 16 calendar months apart, the most that still shows months: 17
  // marks, with both ends.
  expect(allRangeTicks([entry(2020, 0, 31), entry(2021, 4, 1)])).toHaveLength(17);
  // One month more gives quarters. The newest entry stands first, as the order of entries must not
  // matter.
  const quarters = allRangeTicks([entry(2021, 5, 1), entry(2020, 0, 1), entry(2020, 6, 1)]);
  expect(quarters).toHaveLength(6);
  expect(quarters[0]).toEqual(new Date(2020, 0, 1));
  expect(allRangeTicks([])).toEqual([]);
});

// The table holds calendar fields, not dates, because it is built before the test sets its time
// zone.
test.each<[string, Day, Day]>([
  ['range', [2021, 9, 3], [2022, 9, 3]],
  ['month', [2023, 8, 5], [2024, 0, 1]],
  ['quarter', [2023, 6, 1], [2025, 0, 1]],
])('a %s that begins on a day without a midnight has its marks once', (_, from, to) => {
  vi.stubEnv('TZ', 'America/Asuncion');
  onTestFinished(() => void vi.unstubAllEnvs());
  for (const ticks of [
    rangeTicks(new Date(...from), new Date(...to)),
    allRangeTicks([entry(...from), entry(...to)]),
  ]) {
    const times = ticks.map((tick) => tick.getTime() / 1000);
    // A mark at one o'clock would differ from its normalized time and miss the history entry it
    // belongs to, except where the day itself begins then.
    expect(times).toEqual(times.map((time) => normalizeHistoryTimestamp(time, true)));
    // The last month must not drop out because the steps go on from a later hour than midnight.
    expect(times.at(-1)).toBe(normalizeHistoryTimestamp(entry(...to).time, true));
  }
});

test('times are rounded to the day or the month of the clock on the wall', () => {
  // Half past eleven at night is already 8 March in UTC for zones west of it, so rounding in UTC
  // would show there.
  const time = new Date(2021, 2, 7, 23, 30).getTime() / 1000;
  expect(normalizeHistoryTimestamp(time)).toBe(entry(2021, 2, 7).time);
  expect(normalizeHistoryTimestamp(time, true)).toBe(entry(2021, 2, 1).time);
});

test('an instant in another time zone', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const instant = Date.UTC(2021, 0, 1, 2, 30);
  // New York is five hours behind in January, so the day, the month and the year all change.
  const date = toZonedDate(instant, 'America/New_York')!;
  expect([date.getFullYear(), date.getDate(), date.getHours()]).toEqual([2020, 31, 21]);
  expect(toZonedDate(instant, 'Nowhere/Land')).toBeNull();
  expect(toZonedDate(Number.NaN)).toBeNull();
  // Both failures are logged: the unknown zone, and the time that is no number.
  expect(error).toHaveBeenCalledTimes(2);
  error.mockRestore();
});

test.each([
  [3, 'less than 5 seconds'],
  [600, '10 minutes'],
  [5400, 'about 2 hours'],
])('%i seconds are %s', (seconds, text) => {
  expect(durationToText(seconds)).toBe(text);
});
