import { type AccountInfo, describeIndexedTransaction } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { reviewPayments } from './reviewPayments.ts';

type Receiver = Pick<Account, 'symbol'> &
  Pick<AccountInfo, 'descriptor' | 'addresses'> & { history: Partial<AccountInfo['history']> };

/** A payment as a server lists it for another account. */
const seeFrom = (payment: RecentPayment, { descriptor, addresses }: Receiver): RecentPayment[] => {
  const { tokens, details, fee: fees, ...fields } = payment.tx;
  const { vin, vout } = details;
  const tokenTransfers = tokens.map(({ type: _, address: token, amount: value, ...transfer }) => ({
    ...transfer,
    token,
    value,
  }));
  const answer = { ...fields, vin, vout, fees, tokenTransfers, hex: payment.hex };
  const tx = describeIndexedTransaction(descriptor, addresses, answer);
  return tx?.type === 'recv' ? [{ ...payment, tx, draft: undefined, removes: undefined }] : [];
};

/**
 * What the user's other accounts have sent lately to this one, as far as its own list allows. XRP needs none of it: what
 * waits there is in the receiver's balance at once, and in a ledger seconds later.
 */
export const findIncoming = (receiver: Receiver, accounts: readonly Account[]): RecentPayment[] => {
  const senders = accounts.filter(
    ({ symbol, descriptor, networkType }) =>
      symbol === receiver.symbol && descriptor !== receiver.descriptor && networkType !== 'ripple',
  );
  // An account stands in each wallet of its seed.
  const payments = new Map(
    senders.flatMap(({ recent = [] }) => recent.map((payment) => [payment.tx.txid, payment])),
  );
  const incoming = [...payments.values()].flatMap((payment) => seeFrom(payment, receiver));
  return reviewPayments(incoming, receiver.history.transactions ?? []).known;
};
