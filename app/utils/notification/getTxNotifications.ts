import type { NotificationEntry } from '../../state/NotificationEntry.ts';

/** The entries about an account's transactions, or about one of them. */
export const getTxNotifications = (
  descriptorOrTxid: string,
  notifications: readonly NotificationEntry[],
): NotificationEntry[] =>
  notifications.filter(
    (entry) =>
      (entry.type === 'tx-sent' || entry.type === 'tx-received' || entry.type === 'tx-confirmed') &&
      (entry.descriptor === descriptorOrTxid || entry.txid === descriptorOrTxid),
  );
