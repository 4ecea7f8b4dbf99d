import type { AccountTransaction } from '@orvel/connect';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { compactTxDiff, type TxListChange } from './compactTxDiff.ts';
import { isTxPending } from './txStatus.ts';

type Row = Pick<AccountTransaction, 'txid' | 'blockHeight' | 'blockHash'>;

const isSameRow = (a: Row, b?: Row) => a.txid === b?.txid && a.blockHeight === b.blockHeight;

/**
 * The places of the oldest fresh row whose very block is stored. A block vouches for all before it, so from
 * there on the stored list is true, whatever of it is loaded.
 */
const findAnchor = (fresh: readonly Row[], top: readonly Row[]) => {
  for (let index = fresh.length; index--; ) {
    const row = fresh[index]!;
    const place = top.findIndex((known) => isSameRow(row, known) && row.blockHash === known.blockHash);
    if (place >= 0) return { index, place };
  }
  return undefined;
};

/**
 * What to remove from a stored list and to add in front of it, so that it begins like the backend's first
 * page. Stored rows that the page can't vouch for go too: they are loaded again when they are needed.
 */
export const diffAccountTransactions = (
  fresh: readonly AccountTransaction[],
  stored: readonly WalletTransaction[],
): TxListChange<AccountTransaction, WalletTransaction> => {
  const pending = compactTxDiff({
    newTransactions: [],
    add: fresh.filter(isTxPending),
    remove: stored.filter(isTxPending),
  });

  const confirmed = fresh.filter((row) => !isTxPending(row));
  const known = Array.from(stored).filter((row) => !isTxPending(row));
  const hole = known.findIndex((row) => !row);
  const top = hole < 0 ? known : known.slice(0, hole);
  const anchor = findAnchor(confirmed, top);

  // Above the anchor, rows stay as long as they are in the backend's order.
  const kept = new Set<WalletTransaction>();
  let addCount = anchor?.index ?? confirmed.length;
  for (let place = anchor?.place ?? top.length; place-- && addCount; ) {
    if (!isSameRow(confirmed[addCount - 1]!, top[place])) continue;
    kept.add(top[place]!);
    addCount--;
  }
  const add = confirmed.slice(0, addCount);
  const remove = known.slice(0, anchor?.place).filter((row) => row && !kept.has(row));

  // Old rows that move up from a page that wasn't loaded are no news.
  const oldest = top.at(-1)?.blockHeight ?? 0;
  const isNew = (row: Row) =>
    pending.remove.some(({ txid }) => txid === row.txid) ||
    (row.blockHeight! >= oldest && !remove.some((old) => isSameRow(row, old)));

  return {
    newTransactions: add.filter(isNew),
    add: [...pending.add, ...add],
    remove: [...pending.remove, ...remove],
  };
};
