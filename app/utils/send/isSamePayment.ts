import type { AccountTransaction } from '@orvel/connect';
import { Decimal } from '../amount/Decimal.ts';

type Output = AccountTransaction['details']['vout'][number];

const isTo =
  (receiver: string) =>
  ({ addresses: [address] = [] }: Output) =>
    address?.toLowerCase() === receiver.toLowerCase();

const sumPaid = ({ details }: AccountTransaction, receiver: string) =>
  Decimal.sum(0, ...details.vout.filter(isTo(receiver)).map(({ value = 0 }) => value));

/** Whether a transaction pays what its rival would have paid: a bump, or the original that was mined in its place. */
export const isSamePayment = (rival: AccountTransaction, tx: AccountTransaction): boolean => {
  // Not every server tells it.
  const data = rival.ethereumSpecific?.data;
  if (data && data !== tx.ethereumSpecific?.data) return false;
  const receivers = (tx.ethereumSpecific ? tx.details.vout : tx.targets).flatMap(
    ({ addresses: [address] = [] }) => address ?? [],
  );
  // A bump without change takes its fee out of what the receiver gets.
  const room = Decimal.max(rival.fee, tx.fee);
  const isPaid = (receiver: string) =>
    rival.details.vout.some(isTo(receiver)) &&
    sumPaid(rival, receiver).minus(sumPaid(tx, receiver)).abs().lte(room);
  return receivers.length > 0 && receivers.every(isPaid);
};
