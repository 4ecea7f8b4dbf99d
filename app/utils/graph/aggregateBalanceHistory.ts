import { BigNumber } from 'bignumber.js';
import type { GraphData } from '../../state/wallet/GraphState.ts';
import type { GraphRange } from '../../tables/WALLET_CONSTANTS.ts';
import { calcFiatValueMap, type FiatValueMap, sumFiatValueMap } from '../amount/fiatValueMap.ts';
import { normalizeHistoryTimestamp } from '../date/graphTicks.ts';

export type GraphType = 'dashboard' | 'account';

/** A day or a month of a graph. */
export interface AggregatedGraphEntry {
  /** Its start, in seconds. */
  time: number;
  txs: number;
  receivedFiat: FiatValueMap;
  sentFiat: FiatValueMap;
  balanceFiat: FiatValueMap;
  /** In the network's unit, like the next two: only in the graph of one account. */
  received?: string;
  sent?: string;
  balance?: string;
}

/** Sums the days of accounts by local day or month, oldest first. */
export const aggregateBalanceHistory = (
  history: readonly Pick<GraphData, 'data'>[],
  groupBy: GraphRange['groupBy'],
  type: GraphType,
): AggregatedGraphEntry[] => {
  const buckets = new Map<number, AggregatedGraphEntry>();
  for (const { data } of history) {
    for (const { time: day, txs, received, sent, balance, rates } of data) {
      const time = normalizeHistoryTimestamp(day, groupBy === 'month');
      const sum = buckets.get(time);
      const add = (amount: string, to: FiatValueMap = {}) =>
        sumFiatValueMap(to, calcFiatValueMap(amount, rates));
      buckets.set(time, {
        time,
        txs: (sum?.txs ?? 0) + txs,
        receivedFiat: add(received, sum?.receivedFiat),
        sentFiat: add(sent, sum?.sentFiat),
        balanceFiat: add(balance, sum?.balanceFiat),
        ...(type === 'account' && {
          received: BigNumber.sum(sum?.received ?? 0, received).toFixed(),
          sent: BigNumber.sum(sum?.sent ?? 0, sent).toFixed(),
          balance,
        }),
      });
    }
  }
  return [...buckets.values()].sort((a, b) => a.time - b.time);
};
