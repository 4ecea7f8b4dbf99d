/*
 * Holds fee limits and levels per coin, starting from the same placeholder values for each
 * network. An update replaces the entry of each symbol it carries as a whole, so it has to bring
 * complete entries.
 */
import type { FeesState } from '../../state/wallet/FeesState.ts';
import { COIN_NETWORKS } from '../../tables/NETWORKS.ts';
import { createReducer } from '../createReducer.ts';

const initialState: FeesState = Object.fromEntries(
  COIN_NETWORKS.map(({ symbol }) => [
    symbol,
    {
      blockHeight: 0,
      blockTime: 10,
      minFee: 1,
      maxFee: 100,
      levels: [{ label: 'normal', feePerUnit: '1', blocks: 0 }],
    },
  ]),
);

export const fees = createReducer<FeesState>(initialState, {
  '@blockchain/update-fee': (state, { payload }) => ({ ...state, ...payload }),
});
