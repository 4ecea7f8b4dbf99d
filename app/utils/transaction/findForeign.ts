import type { AccountInfo } from '@orvel/connect';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from './txStatus.ts';

/**
 * The stored rows that the XRP Ledger doesn't have, though a page of its list speaks about their time. They come from
 * another ledger, such as that of the test network, whose servers look the same.
 */
export const findForeign = (
  { marker, history }: Pick<AccountInfo, 'marker' | 'history'>,
  stored: readonly WalletTransaction[],
): WalletTransaction[] => {
  const page = (history.transactions ?? []).filter((row) => !isTxPending(row));
  const newest = page[0]?.blockHeight ?? 0;
  const oldest = marker ? (page.at(-1)?.blockHeight ?? 0) : 0;
  const ids = new Set(page.map(({ txid }) => txid));
  return stored.filter(
    ({ txid, blockHeight = 0 }) => blockHeight < newest && blockHeight > oldest && !ids.has(txid),
  );
};
