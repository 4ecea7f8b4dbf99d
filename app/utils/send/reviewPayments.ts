import type { AccountTransaction } from '@orvel/connect';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { isTxPending } from '../transaction/txStatus.ts';
import { isRival, paysMore } from './findReplaced.ts';
import { isExpired, MEMORY } from './isExpired.ts';
import { mayReturn } from './isOutstanding.ts';

/** In milliseconds. A server that goes on listing an Ethereum payment has taken it anew after that. */
const RENEWAL = 3_600_000;

export interface LostPayment {
  payment: RecentPayment;
  /** What has taken its place. */
  rival?: AccountTransaction;
}

/** What a server's list tells of the recent payments: those that go on counting, and those that never will again. */
export const reviewPayments = (
  recent: readonly RecentPayment[],
  rows: readonly AccountTransaction[],
): { known: RecentPayment[]; lost: LostPayment[] } => {
  const lost: LostPayment[] = [];
  const now = Date.now();
  const known = recent.flatMap((stored): RecentPayment[] => {
    // A clock that was set back since would keep its money for as long as it was ahead.
    const payment = stored.sentAt > now ? { ...stored, sentAt: now } : stored;
    const { tx, isLeaving } = payment;
    if (isLeaving) return [payment];
    const listed = rows.find(({ txid }) => txid === tx.txid);
    // The XRP Ledger also lists what has paid nobody.
    if (listed?.isFailed) {
      lost.push({ payment });
      return [];
    }
    if (listed) {
      // Until a block holds it, servers may still drop it, and what it has removed may still be mined.
      if (!isTxPending(listed) && isExpired(payment)) return [];
      const hasWaited = !!tx.ethereumSpecific && now - payment.sentAt >= RENEWAL;
      // Its ten minutes are over all the same.
      const sentAt = hasWaited ? now - MEMORY : payment.sentAt;
      const told = { ...payment, tx: listed, sentAt, isTaken: true as const };
      const isNews = hasWaited || !payment.isTaken || listed.blockHeight !== tx.blockHeight;
      return [isNews ? told : payment];
    }
    const isOver = isExpired(payment) && !mayReturn(payment);
    const rival = rows.find((row) => isRival(row, tx) && (!isTxPending(row) || paysMore(row, tx) || isOver));
    const hasLostInput = tx.details.vin.some(({ txid }) =>
      lost.some((other) => other.payment.tx.txid === txid),
    );
    if (!rival && !hasLostInput) return [payment];
    lost.push({ payment, rival });
    return [];
  });
  return { known, lost };
};
