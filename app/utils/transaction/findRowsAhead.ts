import type { Account } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from './txStatus.ts';

/** In blocks. Behind that, what another server has told was no more than its word. */
const MAX_LAG = { bitcoin: 6, ethereum: 100, ripple: 100 };

/**
 * The stored transactions of blocks that a server has yet to hear of, as honest servers differ by a few. It can't speak
 * about them.
 */
export const findRowsAhead = (
  { networkType }: Pick<Account, 'networkType'>,
  serverHeight: number,
  stored: readonly WalletTransaction[],
): WalletTransaction[] => {
  const confirmed = stored.filter((row) => row && !isTxPending(row));
  const lag = (confirmed[0]?.blockHeight ?? 0) - serverHeight;
  if (!serverHeight || lag > MAX_LAG[networkType]) return [];
  return confirmed.filter(({ blockHeight }) => blockHeight! > serverHeight);
};
