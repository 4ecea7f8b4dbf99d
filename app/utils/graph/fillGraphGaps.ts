import { BigNumber } from 'bignumber.js';
import type { AggregatedGraphEntry } from './aggregateBalanceHistory.ts';

/** Adds an empty point for each tick without one. `balance` is theirs when there are no points at all. */
export const fillGraphGaps = (
  ticks: readonly number[],
  points: readonly AggregatedGraphEntry[],
  balance?: string,
): AggregatedGraphEntry[] => {
  if (!ticks.length) return [];
  const [first] = points;
  const opening = first
    ? first.balance &&
      new BigNumber(first.balance)
        .plus(first.sent ?? 0)
        .minus(first.received ?? 0)
        .toFixed()
    : balance;
  const fillers = ticks
    .filter((tick) => !points.some(({ time }) => time === tick))
    .map((time) => ({
      time,
      txs: 0,
      sent: '0',
      received: '0',
      sentFiat: {},
      receivedFiat: {},
      balanceFiat: {},
      balance: points.findLast((point) => point.time < time)?.balance ?? opening,
    }));
  return [...points, ...fillers].sort((a, b) => a.time - b.time);
};
