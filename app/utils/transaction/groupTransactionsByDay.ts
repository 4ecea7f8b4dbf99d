import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { toZonedDate } from '../date/dates.ts';
import { compareByBlockHeight } from './compareByBlockHeight.ts';
import { isTxPending } from './txStatus.ts';

const PENDING = 'pending';

/** A key such as "2021-3-7", or "pending". */
export const getDay = (transaction: WalletTransaction) => {
  if (isTxPending(transaction) || !transaction.blockTime || transaction.blockTime < 0) return PENDING;
  const time = transaction.blockTime * 1000;
  const date = toZonedDate(time);
  if (date) return `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`;
  console.error(`Error during grouping transaction by date. Failed timestamp conversion (${time})`);
  return PENDING;
};

/** The newest day first, and before it those that wait for a block. */
export const groupTransactionsByDay = (
  transactions: readonly WalletTransaction[],
): Map<string, WalletTransaction[]> => {
  const groups = new Map<string, WalletTransaction[]>();
  for (const transaction of transactions.toSorted(compareByBlockHeight)) {
    // Holes are sorted to the end.
    if (!transaction) break;
    const day = getDay(transaction);
    const group = groups.get(day);
    if (group) group.push(transaction);
    else groups.set(day, [transaction]);
  }
  return groups;
};
