import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from '../transaction/txStatus.ts';

/** Others' payments carry their own nonces, also those that move this account's tokens. */
const isOutgoing = ({ details, descriptor }: WalletTransaction) =>
  details.vin[0]?.addresses?.[0]?.toLowerCase() === descriptor.toLowerCase();

/**
 * The first number that no waiting payment has. The backend's count may lag behind those that wait for a block, and a
 * payment behind a gap would never be mined.
 */
export const getNextNonce = (accountNonce: string, transactions: readonly WalletTransaction[]): number => {
  const taken = new Set(
    transactions
      .filter((transaction) => isTxPending(transaction) && isOutgoing(transaction))
      .map(({ ethereumSpecific }) => ethereumSpecific?.nonce),
  );
  let next = Number(accountNonce);
  while (taken.has(next)) next++;
  return next;
};
