import { COIN_NETWORKS } from '../../tables/NETWORKS.ts';
import { createReducer } from '../createReducer.ts';

export interface FeeLevel {
  label: 'low' | 'economy' | 'normal' | 'high';
  feePerUnit: string;
  /** Until the confirmation, about. */
  blocks: number;
  feeLimit?: string;
  feePerTx?: string;
}

/** A level as the user chose it in a form. */
export interface FormFeeLevel extends Omit<FeeLevel, 'label'> {
  label: FeeLevel['label'] | 'custom';
}

export interface NetworkFees {
  /** The backend's height at the estimate. */
  blockHeight: number;
  /** In minutes. */
  blockTime: number;
  minFee: number;
  maxFee: number;
  dustLimit?: number;
  levels: FeeLevel[];
}

/** By network symbol. */
export type FeesState = Record<string, NetworkFees>;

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
