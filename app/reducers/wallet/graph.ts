import { type GraphRange, WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import type { AccountIdentity } from '../../utils/account/getAccountIdentity.ts';
import { isSameAccount } from '../../utils/account/isSameAccount.ts';
import { createReducer } from '../createReducer.ts';
import type { FiatRates } from './fiat.ts';

/** What a day with transactions did to an account. */
export interface BalanceHistoryEntry {
  /** The start of the day in local time, in seconds. */
  time: number;
  txs: number;
  /** In the network's unit, like the next two. */
  received: string;
  sent: string;
  balance: string;
  /** In base units. */
  sentToSelf?: string;
  rates?: FiatRates;
}

export interface GraphData {
  account: AccountIdentity;
  /** Oldest first. */
  data: BalanceHistoryEntry[];
  isLoading: boolean;
  error: boolean;
}

export interface GraphState {
  data: GraphData[];
  selectedRange: GraphRange;
  selectedView: 'linear' | 'log';
  /** The accounts whose history couldn't be loaded. */
  error: AccountIdentity[] | null;
  isLoading: boolean;
}

const initialState: GraphState = {
  data: [],
  selectedRange: WALLET_CONSTANTS.DEFAULT_GRAPH_RANGE,
  selectedView: 'linear',
  error: null,
  isLoading: false,
};

const withData = (state: GraphState, data: GraphData[]): GraphState => {
  const failed = data.filter(({ error }) => error).map(({ account }) => account);
  return { ...state, data, error: failed.length ? failed : null };
};

const saveEntry = (state: GraphState, { payload }: { payload: GraphData }): GraphState => {
  const index = state.data.findIndex(({ account }) => isSameAccount(account, payload.account));
  return withData(state, index < 0 ? [...state.data, payload] : state.data.with(index, payload));
};

export const graph = createReducer<GraphState>(initialState, {
  '@storage/loaded': (state, { payload }) => withData(state, payload.wallet.graph.data),
  '@graph/account-graph-start': saveEntry,
  '@graph/account-graph-success': saveEntry,
  '@graph/account-graph-fail': saveEntry,
  '@graph/aggregated-graph-start': (state) => ({ ...state, isLoading: true }),
  '@graph/aggregated-graph-success': (state) => ({ ...state, isLoading: false }),
  '@graph/set-selected-range': (state, { payload: selectedRange }) => ({ ...state, selectedRange }),
  '@graph/set-selected-view': (state, { payload: selectedView }) => ({ ...state, selectedView }),
  '@account/remove': (state, { payload }) =>
    withData(
      state,
      state.data.filter(({ account }) => !payload.some((removed) => isSameAccount(account, removed))),
    ),
});
