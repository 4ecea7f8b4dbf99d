/*
 * Runs in a worker thread: each message brings balance histories with a grouping and a graph type,
 * and the aggregated result is posted back to the sender.
 */
import type { GraphData } from '../state/wallet/GraphState.ts';
import type { GraphRange } from '../tables/WALLET_CONSTANTS.ts';
import { aggregateBalanceHistory, type GraphType } from '../utils/graph/aggregateBalanceHistory.ts';

export interface GraphWorkerMessage {
  history: Pick<GraphData, 'data'>[];
  groupBy: GraphRange['groupBy'];
  type: GraphType;
}

addEventListener('message', ({ data: { history, groupBy, type } }: MessageEvent<GraphWorkerMessage>) =>
  postMessage(aggregateBalanceHistory(history, groupBy, type)),
);
