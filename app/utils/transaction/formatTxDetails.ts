/*
 * Passes the values of the entries and both totals through formatNetworkAmount, and returns a copy
 * that leaves the given transaction as it was.
 */
import type { AccountTransaction } from '@orvel/connect';
import { formatNetworkAmount } from '../amount/formatNetworkAmount.ts';

type Details = AccountTransaction['details'];

/** The inputs and outputs of a backend's transaction in the network's unit. */
export const formatTxDetails = (
  { details }: Pick<AccountTransaction, 'details'>,
  symbol: string,
): Details => {
  // An entry without a value stays as it is; the text "0" counts as a value.
  const format = (entry: Details['vin'][number]) =>
    entry.value ? { ...entry, value: formatNetworkAmount(entry.value, symbol) } : entry;
  return {
    ...details,
    vin: details.vin.map(format),
    vout: details.vout.map(format),
    totalInput: formatNetworkAmount(details.totalInput, symbol),
    totalOutput: formatNetworkAmount(details.totalOutput, symbol),
  };
};
