import type { AccountAddresses, AccountTransaction, Utxo } from '@orvel/connect';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { FiatRates } from './FiatState.ts';

export type RbfOutput =
  | { type: 'payment'; address: string; amount: string; formattedAmount: string; token?: string }
  | { type: 'change'; address: string; amount: string; formattedAmount: string }
  | { type: 'opreturn'; dataHex: string; dataAscii: string };

/** What it takes to replace a transaction by one with a higher fee. */
export interface RbfParams {
  txid: string;
  utxo: Utxo[];
  outputs: RbfOutput[];
  changeAddress?: AccountAddresses['change'][number];
  /** In base units per byte, or in gwei. */
  feeRate: string;
  /** The fee of the replaced transaction in base units. */
  baseFee: number;
  /** The fees of the transactions that spend its outputs: a replacement has to pay for them too. */
  chainedFee?: number;
  ethereumNonce?: number;
  ethereumGasLimit?: number;
  ethereumData?: string;
}

/** Amounts are in the network's unit. */
export interface WalletTransaction extends Omit<AccountTransaction, 'type'> {
  descriptor: string;
  deviceState: string;
  symbol: NetworkSymbol;
  type: AccountTransaction['type'] | 'failed';
  rbfParams?: RbfParams;
  /** What the coin was worth at the time. */
  rates?: FiatRates;
}

/** By account key. A list is newest first, and may have holes where pages weren't loaded yet. */
export type TransactionMap = Record<string, WalletTransaction[]>;

export interface TransactionsState {
  transactions: TransactionMap;
  isLoading: boolean;
  error: string | null;
}
