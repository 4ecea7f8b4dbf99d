/*
 * Keeps the balance history of each account for the graph, along with the chosen range and view.
 * Start, success and failure of a fetch all store their payload through saveEntry, one entry per
 * account. Whenever the data changes, withData works out the list of failed accounts anew.
 */
import type { GraphData, GraphState } from '../../state/wallet/GraphState.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { isSameAccount } from '../../utils/account/accountIdentity.ts';
import { createReducer } from '../createReducer.ts';

const initialState: GraphState = {
  data: [],
  selectedRange: WALLET_CONSTANTS.DEFAULT_GRAPH_RANGE,
  selectedView: 'linear',
  error: null,
  isLoading: false,
};

/**
 * The one way to change data, so that error can't disagree with it. If one of three entries has an
 * error, error is a list of that one account; if none has, it is null rather than an empty list.
 */
const withData = (state: GraphState, data: GraphData[]): GraphState => {
  const failed = data.filter(({ error }) => error).map(({ account }) => account);
  return { ...state, data, error: failed.length ? failed : null };
};

/**
 * The new entry replaces the old one whole, so a retry that succeeds also takes its account off
 * the error list.
 */
const saveEntry = (state: GraphState, { payload }: { payload: GraphData }): GraphState => {
  const index = state.data.findIndex(({ account }) => isSameAccount(account, payload.account));
  return withData(state, index < 0 ? [...state.data, payload] : state.data.with(index, payload));
};

/**
 * Only the data is taken from storage; range and view keep their present values. The isLoading
 * flag follows the aggregated actions, not the fetches of single accounts.
 */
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
