import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { getDay } from './groupTransactionsByDay.ts';

/**
 * A day's transactions, also those that stand on the neighbouring pages; nothing while some may not be loaded.
 *
 * @param part those of one page
 * @param hasMore the list goes on behind its end
 */
export const getWholeDay = (
  list: readonly WalletTransaction[],
  part: readonly WalletTransaction[],
  hasMore: boolean,
): WalletTransaction[] | undefined => {
  const first = part[0]!;
  const day = getDay(first);
  const findBorder = (step: number) => {
    let index = list.indexOf(first);
    while (list[index] && getDay(list[index]!) === day) index += step;
    return index;
  };
  const [start, end] = [findBorder(-1), findBorder(1)];
  const isCut = (start >= 0 && !list[start]) || (end < list.length ? !list[end] : hasMore);
  return isCut ? undefined : [...new Set([...part, ...list.slice(start + 1, end)])];
};
