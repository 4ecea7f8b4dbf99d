import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from '../transaction/txStatus.ts';
import { isExpired } from './isExpired.ts';

/** Others' payments carry their own nonces, also those that move this account's tokens. */
const isOutgoing = ({ details, descriptor }: WalletTransaction) =>
  details.vin[0]?.addresses?.[0]?.toLowerCase() === descriptor.toLowerCase();

/**
 * The first number that no waiting payment has. The backend's count may lag behind those that wait for a block, and a
 * payment behind a gap would never be mined.
 *
 * @param recent what the account remembers: the list lacks what waits after a restart, and a late server's count what
 * is mined
 */
export const getNextNonce = (
  accountNonce: string,
  transactions: readonly WalletTransaction[],
  recent: readonly RecentPayment[] = [],
): number => {
  const sent = recent.filter((payment) => !isExpired(payment)).map(({ tx }) => tx);
  const waiting = [...transactions.filter(isOutgoing), ...sent].filter((tx) => isTxPending(tx));
  const taken = new Set(waiting.map(({ ethereumSpecific }) => ethereumSpecific?.nonce));
  const mined = sent
    .filter((tx) => !isTxPending(tx))
    .map(({ ethereumSpecific }) => ethereumSpecific?.nonce ?? -1);
  let next = Math.max(Number(accountNonce), ...mined.map((nonce) => nonce + 1));
  while (taken.has(next)) next++;
  return next;
};
