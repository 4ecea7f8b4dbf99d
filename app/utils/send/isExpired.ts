import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';

/** In milliseconds: so long the wallet's own knowledge of a payment counts beside that of the servers. */
export const MEMORY = 10 * 60_000;

export const isExpired = ({ sentAt }: Pick<RecentPayment, 'sentAt'>): boolean =>
  Date.now() - sentAt >= MEMORY;
