/*
 * Picks the token transfers that touch an account and tells their direction as the account sees
 * it. The filter has to run first, because the type is told on the assumption that at least one
 * end is the account's own.
 */
import type { TallymoorTokenTransfer, TokenTransfer, TransactionType } from '../records.ts';
import { type OwnAddresses, toAddressSet } from './filterTargets.ts';

/**
 * The sender is looked at first. If it isn't ours, the filter has made sure that the receiver is.
 */
const getType = (own: ReadonlySet<string>, { from, to }: TallymoorTokenTransfer): TransactionType => {
  if (own.has(from)) return own.has(to) ? 'self' : 'sent';
  return 'recv';
};

export const filterTokenTransfers = (
  addresses: OwnAddresses,
  transfers?: TallymoorTokenTransfer[],
): TokenTransfer[] => {
  const own = toAddressSet(addresses);
  if (!Array.isArray(transfers)) return [];
  return transfers
    .filter((transfer) => transfer && (own.has(transfer.from) || own.has(transfer.to)))
    .map((transfer) => ({
      type: getType(own, transfer),
      name: transfer.name,
      symbol: transfer.symbol,
      address: transfer.token,
      decimals: transfer.decimals || 0,
      amount: transfer.value,
      from: transfer.from,
      to: transfer.to,
    }));
};
