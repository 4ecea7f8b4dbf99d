/*
 * Builds the time ranges that a graph can show, and cuts ticks and histories to them. Presets and
 * custom ranges both run from the start of a local day to the end of one, and say whether bars
 * stand for days or months. A range lacking either date has no limits: its ticks come from the
 * points, and its histories stay whole.
 */
import { differenceInMonths, endOfDay, getUnixTime, startOfDay, sub } from 'date-fns';
import type { GraphData } from '../../state/wallet/GraphState.ts';
import { type GraphRange, WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { allRangeTicks, rangeTicks } from '../date/graphTicks.ts';

export type RangePreset = Exclude<GraphRange['label'], 'range'>;

/**
 * An empty length takes nothing off, so the day preset starts this morning.
 */
const LENGTHS = { day: {}, week: { days: 7 }, month: { months: 1 }, year: { years: 1 } };

/** A range that ends today. */
export const getPresetRange = (label: RangePreset, now = new Date()): GraphRange =>
  label === 'all'
    ? WALLET_CONSTANTS.DEFAULT_GRAPH_RANGE
    : {
        label,
        startDate: startOfDay(sub(now, LENGTHS[label])),
        endDate: endOfDay(now),
        groupBy: label === 'year' ? 'month' : 'day',
      };

export const getCustomRange = (start: Date, end: Date): GraphRange => {
  const [startDate, endDate] = [startOfDay(start), endOfDay(end)];
  // Counts full months: January 1 to February 15 is 1 and stays in days, January 1 to March 1 is 2
  // and goes by months.
  const groupBy = differenceInMonths(endDate, startDate) <= 1 ? 'day' : 'month';
  return { label: 'range', startDate, endDate, groupBy };
};

/** In seconds. */
export const getRangeTicks = ({ startDate, endDate }: GraphRange, points: readonly { time: number }[]) =>
  (startDate && endDate ? rangeTicks(startDate, endDate) : allRangeTicks(points)).map((tick) =>
    getUnixTime(tick),
  );

/** What the balance histories hold of a range. */
export const getGraphDataForInterval = (
  entries: GraphData[],
  { startDate, endDate }: GraphRange,
): GraphData[] => {
  // Here the caller gets its own array back, not a copy.
  if (!startDate || !endDate) return entries;
  // History times are in seconds, dates in milliseconds. Both ends count, and an account with
  // nothing in between stays, with empty data.
  const [start, end] = [startDate.getTime() / 1000, endDate.getTime() / 1000];
  return entries.map((entry) => ({
    ...entry,
    data: entry.data.filter(({ time }) => time >= start && time <= end),
  }));
};
