import { type AccountTransaction, describeIndexedTransaction } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { listOwn } from './completeAccountInfo.ts';
import { reviewPayments } from './reviewPayments.ts';

type Receiver = Pick<Account, 'symbol' | 'descriptor' | 'addresses'>;

const listNamed = ({ tx: { tokens, details } }: RecentPayment) => [
  ...details.vout.flatMap(({ addresses = [] }) => addresses),
  ...tokens.flatMap(({ from, to }) => [from, to]),
];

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
 * What the user's other accounts have sent lately to this one. XRP needs none of it: what waits there is in the
 * receiver's balance at once, and in a ledger seconds later.
 *
 * @param rows what its server lists, which may rule some out
 */
export const findIncoming = (
  receiver: Receiver,
  accounts: readonly Account[],
  rows: readonly AccountTransaction[] = [],
): RecentPayment[] => {
  const { symbol, descriptor, addresses } = receiver;
  const senders = accounts.filter(
    (other) => other.symbol === symbol && other.descriptor !== descriptor && other.networkType !== 'ripple',
  );
  // An account stands in each wallet of its seed.
  const payments = new Map(
    senders.flatMap(({ recent = [] }) => recent.map((payment) => [payment.tx.txid, payment])),
  );
  const named = new Set([...payments.values()].flatMap(listNamed));
  // All accounts are looked at with each block. Some have thousands of addresses, and few are paid.
  const own = addresses ? listOwn(addresses).map(({ address }) => address) : [descriptor];
  const paid = new Set(own.filter((address) => named.has(address)));
  const incoming = [...payments.values()]
    .filter((payment) => listNamed(payment).some((address) => paid.has(address)))
    .flatMap((payment) => seeFrom(payment, receiver));
  return reviewPayments(incoming, rows).known;
};
