import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from '../transaction/txStatus.ts';

/** Others' payments carry their own nonces, also those that move this account's tokens. */
const isOutgoing = ({ details, descriptor }: WalletTransaction) =>
  details.vin[0]?.addresses?.[0]?.toLowerCase() === descriptor.toLowerCase();

/** The backend's count may lag behind the payments that wait for a block. */
export const getNextNonce = (accountNonce: string, transactions: readonly WalletTransaction[]): number =>
  transactions
    .filter((transaction) => isTxPending(transaction) && isOutgoing(transaction))
    .reduce(
      (next, { ethereumSpecific }) => Math.max(next, (ethereumSpecific?.nonce ?? -1) + 1),
      Number(accountNonce),
    );
