import type { TallymoorTxEntry, TransactionTarget } from '../records.ts';

/** `own` holds the account's outputs themselves: an equal one of somebody else is another one. */
export const transformTarget = (entry: TallymoorTxEntry, own: TallymoorTxEntry[]): TransactionTarget => ({
  n: entry.n || 0,
  addresses: entry.addresses,
  isAddress: entry.isAddress as boolean,
  amount: entry.value,
  coinbase: entry.coinbase,
  isAccountTarget: own.includes(entry) ? true : undefined,
});
