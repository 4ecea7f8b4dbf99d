import type { Bytes } from '../bytes.ts';
import type { Network } from '../networks.ts';
import type { Permutation } from './Permutation.ts';

/** One spendable output of the account. */
export interface ComposeUtxo {
  index: number;
  /** Id of the transaction, as it is shown. */
  transactionHash: string;
  value: string;
  /** Change flag and address index below the account. */
  addressPath: [number, number];
  /** Absent, or not positive, while unconfirmed. */
  height?: number;
  coinbase: boolean;
  own: boolean;
  /** The output must be spent. */
  required?: boolean;
}

/** Amounts are decimal texts in base units. */
export type ComposeOutput =
  | { type: 'complete'; address: string; amount: string }
  | { type: 'noaddress'; amount: string }
  | { type: 'opreturn'; dataHex: string }
  | { type: 'send-max'; address: string }
  | { type: 'send-max-noaddress' };

export type CompleteOutput = Extract<ComposeOutput, { type: 'complete' | 'opreturn' | 'send-max' }>;

export interface ComposeRequest {
  /** Account type of every input and of the change. */
  txType?: string;
  utxos: ComposeUtxo[];
  outputs: ComposeOutput[];
  /** Current height of the chain. */
  height?: number;
  /** Base units per virtual byte; only the leading whole number is read. */
  feeRate: string | number;
  basePath: number[];
  network: Network;
  /** Index of the change address, and the address itself. */
  changeId: number;
  changeAddress: string;
  dustThreshold?: number;
  baseFee?: number;
  baseRate?: number;
  floorBaseFee?: boolean;
  dustOutputFee?: number;
  /** When present, with any value, everything is spent without selection. */
  skipUtxoSelection?: boolean;
  /** Keeps inputs and outputs in the order they were chosen in. */
  skipPermutation?: boolean;
}

export interface ComposedInput {
  /** Id of the spent transaction in internal byte order. */
  hash: Bytes;
  index: number;
  path: number[];
  amount: string;
}

export type ComposedOutput =
  | { address: string; value: string }
  | { path: number[]; value: string }
  | { opReturnData: Bytes; value?: undefined };

export interface ComposedTransaction {
  inputs: ComposedInput[];
  outputs: Permutation<ComposedOutput>;
}

interface Estimate {
  fee: string;
  feePerByte: string;
  bytes: number;
  /** What the output that takes the rest gets. */
  max?: string;
  /** All outputs but the change, and the fee. */
  totalSpent: string;
}

export type ComposeError = { type: 'error'; error: string };
export type NonfinalResult = { type: 'nonfinal' } & Estimate;
export type FinalResult = { type: 'final'; transaction: ComposedTransaction } & Estimate;
export type ComposeResult = ComposeError | NonfinalResult | FinalResult;
