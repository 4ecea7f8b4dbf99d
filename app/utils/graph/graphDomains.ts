/*
 * Works out how far the axes of a graph reach. The smallest and largest values of the drawn series
 * go on to the vertical limits, which depend on the scale and on the kind of amount. The
 * horizontal limits come from the ticks and points, in seconds, with a margin on both sides.
 */
import { BigNumber } from 'bignumber.js';
import type { GraphState } from '../../state/wallet/GraphState.ts';
import type { GraphRange } from '../../tables/WALLET_CONSTANTS.ts';
import type { AggregatedGraphEntry } from './aggregateBalanceHistory.ts';

export type Domain = [min: number, max: number];
export type ValueFn = (point: AggregatedGraphEntry) => string | undefined;

const DAY = 86_400;
const SMALLEST_SHOWN = 1e-8;
const MARGIN_DAYS = { all: 30, year: 14, month: 1, week: 0.5, day: 1 };

/** The smallest value above zero, and the largest. */
export const getSeriesMinMax = (points: readonly AggregatedGraphEntry[], ...series: ValueFn[]): Domain => {
  if (!points.length) return [0, 0];
  const values = points.flatMap((point) => series.map((getValue) => Number(getValue(point) ?? 0)));
  // Zeros are left out of the minimum because a logarithmic scale can't show them. If nothing is
  // above zero, the minimum is Infinity.
  return [Math.min(...values.filter((value) => value > 0)), Math.max(...values)];
};

export const calcXDomain = (
  ticks: readonly number[],
  points: readonly { time: number }[],
  { label, groupBy }: GraphRange,
): Domain => {
  // A custom range has no margin of its own: grouped by days it takes the month's, otherwise the
  // year's.
  const margin = DAY * MARGIN_DAYS[label === 'range' ? (groupBy === 'day' ? 'month' : 'year') : label];
  // The last point may lie after the last tick and must still fit. Both lists have to be in order
  // of time.
  return [(ticks[0] ?? 0) - margin, Math.max(ticks.at(-1) ?? 0, points.at(-1)?.time ?? 0) + margin];
};

/** A place below the last digit of the smallest amount; the 18 digits of ether would flatten the graph. */
const getLogFloor = (min: number) => {
  const digits = new BigNumber(min).decimalPlaces();
  // Whole numbers have 0 decimal places, and Infinity gives null; both end here.
  if (!digits) return SMALLEST_SHOWN;
  // For 0.00012, with five places, this is 0.00001. With 16 places, 0.1234567890123456 stops at
  // 1e-8.
  return Math.max(Number(`1e-${digits}`), Math.min(SMALLEST_SHOWN, min / 10));
};

export const getGraphYDomain = (
  kind: 'fiat' | 'crypto',
  view: GraphState['selectedView'],
  [min, max]: Domain,
  balance = '0',
): Domain => {
  const factor = view === 'log' ? 10 : 1.2;
  const logFloor = kind === 'fiat' ? 0.01 : getLogFloor(min);
  const lower = view === 'log' ? logFloor : 0;
  if (max > 0) return [lower, max * factor];
  // Without a positive value the balance sets the height: 5 gives 6. Without a balance the top is
  // 12, or 100 on the logarithmic scale, so the axis never has zero height.
  return [lower, Number(balance) > 0 ? 1.2 * Number(balance) : 10 * factor];
};
