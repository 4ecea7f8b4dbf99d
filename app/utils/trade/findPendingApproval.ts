import type { DexTransaction } from '../../state/wallet/partnerRecords.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { txConfirmations } from '../transaction/txStatus.ts';
import { isSameCode } from './tradeAssets.ts';

/** `approve(spender, amount)` */
const APPROVAL = /^(?:0x)?095ea7b30{24}([0-9a-f]{40})([0-9a-f]{64})$/i;

export const readApproval = (data = '') => {
  const [, spender, units] = APPROVAL.exec(data) ?? [];
  return spender && units ? { spender: spender.toLowerCase(), units: BigInt(`0x${units}`) } : undefined;
};

/** In blocks, by how much one of the partner's nodes may be behind: that of a minute or two. */
const LAG = 10;

/** Whether the partner may answer as if a transaction weren't mined. */
const mayBeUnseen = (tx: WalletTransaction, blockHeight: number): boolean =>
  tx.type !== 'failed' && Math.abs(txConfirmations(tx, blockHeight)) <= LAG;

/** The transaction that allows as much as this approval, once the partner sees it mined. */
export const findPendingApproval = (
  transactions: readonly WalletTransaction[],
  blockHeight: number,
  { to, data }: DexTransaction = {},
): string | undefined => {
  const wanted = readApproval(data);
  // The newest counts: it replaces what was allowed before.
  const newest = transactions.find(
    (tx) =>
      tx &&
      mayBeUnseen(tx, blockHeight) &&
      tx.details.vout.some(({ addresses }) => addresses?.some((address) => isSameCode(address, to))) &&
      wanted?.spender === readApproval(tx.ethereumSpecific?.data)?.spender,
  );
  const { units = -1n } = readApproval(newest?.ethereumSpecific?.data) ?? {};
  // What allows something revokes nothing.
  const isEnough = wanted && (wanted.units ? units >= wanted.units : units === 0n);
  return isEnough ? newest?.txid : undefined;
};
