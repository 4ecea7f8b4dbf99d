import type { DexTransaction } from '../../state/wallet/partnerRecords.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTxPending } from '../transaction/txStatus.ts';
import { isSameCode } from './tradeAssets.ts';

/** `approve(spender, amount)` */
const APPROVAL = /^(?:0x)?095ea7b30{24}([0-9a-f]{40})([0-9a-f]{64})$/i;

export const readApproval = (data = '') => {
  const [, spender, units] = APPROVAL.exec(data) ?? [];
  return spender && units ? { spender: spender.toLowerCase(), units: BigInt(`0x${units}`) } : undefined;
};

/** The transaction that will allow as much as this approval, once it is mined. */
export const findPendingApproval = (
  transactions: readonly WalletTransaction[],
  { to, data }: DexTransaction = {},
): string | undefined => {
  const wanted = readApproval(data);
  // The newest counts: it replaces what was allowed before.
  const newest = transactions.find(
    (tx) =>
      tx &&
      isTxPending(tx) &&
      tx.details.vout.some(({ addresses }) => addresses?.some((address) => isSameCode(address, to))) &&
      wanted?.spender === readApproval(tx.ethereumSpecific?.data)?.spender,
  );
  const { units = -1n } = readApproval(newest?.ethereumSpecific?.data) ?? {};
  return wanted && units >= wanted.units ? newest?.txid : undefined;
};
