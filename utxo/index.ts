export * as address from './address.ts';
export type { Bip32Node } from './bip32.ts';
export * as bip32 from './bip32.ts';
export * as bs58check from './bs58check.ts';
export * as bufferutils from './bufferutils.ts';
export type { Bytes } from './bytes.ts';
export * as coinselect from './coinselect/index.ts';
export type {
  CoinSelectInput,
  CoinSelectOptions,
  CoinSelectOutput,
  CoinSelectResult,
} from './coinselect/types.ts';
export { composeTx } from './compose/composeTx.ts';
export * as compose from './compose/index.ts';
export type {
  ComposedInput,
  ComposedOutput,
  ComposedTransaction,
  ComposeOutput,
  ComposeRequest,
  ComposeResult,
  ComposeUtxo,
} from './compose/types.ts';
export * as crypto from './crypto.ts';
export type { Network } from './networks.ts';
export * as networks from './networks.ts';
export * as payments from './payments/index.ts';
export type { Payment } from './payments/payment.ts';
export * as script from './script/index.ts';
export * as transaction from './transaction/index.ts';
export type { ZcashSpecific } from './transaction/shielded.ts';
export { Transaction } from './transaction/Transaction.ts';
export type {
  DashSpecific,
  TransactionInput,
  TransactionOptions,
  TransactionOutput,
} from './transaction/TransactionData.ts';
export * as types from './types.ts';
