import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { isTxPending } from '../transaction/txStatus.ts';
import { isExpired } from './isExpired.ts';

/** In milliseconds. Nodes, too, drop what no block has taken by then. */
const LIFETIME = 14 * 86_400_000;

/** In milliseconds. Nodes of Ethereum keep what waits behind a free number for about as long. */
const ETHEREUM_LIFETIME = 3 * 3_600_000;

export const isForgotten = ({ sentAt }: Pick<RecentPayment, 'sentAt'>): boolean =>
  Date.now() - sentAt >= LIFETIME;

/**
 * Whether a server may lack a payment that another one has had, and still take it. One of Ethereum isn't sent again after
 * some hours: its user may come back because nothing has arrived, and pay anew.
 */
export const canBeOffered = (payment: RecentPayment): boolean =>
  !!payment.isTaken &&
  payment.sequence === undefined &&
  isTxPending(payment.tx) &&
  Date.now() - payment.sentAt < (payment.tx.ethereumSpecific ? ETHEREUM_LIFETIME : LIFETIME);

/**
 * Whether a bitcoin payment that a server has had may still be mined, however long ago that was. Others may lack it for
 * its low fee alone. On Ethereum and XRP, what is paid next takes the same number, unless an earlier one is free.
 */
export const mayReturn = (payment: RecentPayment): boolean =>
  canBeOffered(payment) && !payment.tx.ethereumSpecific;

/** Whether a payment counts though a server doesn't list it. */
export const isOutstanding = (payment: RecentPayment): boolean =>
  !isExpired(payment) || canBeOffered(payment);
