import type { AccountTransaction } from '@orvel/connect';
import { Decimal } from '../amount/Decimal.ts';

type Output = AccountTransaction['details']['vout'][number];

const isTo =
  (receiver: string) =>
  ({ addresses: [address] = [] }: Output) =>
    address?.toLowerCase() === receiver.toLowerCase();

const sumPaid = ({ details }: AccountTransaction, receiver: string) =>
  Decimal.sum(0, ...details.vout.filter(isTo(receiver)).map(({ value = 0 }) => value));

const hasChange = ({ details, targets, ethereumSpecific }: AccountTransaction) =>
  !!ethereumSpecific || details.vout.length > targets.length;

/** Whether a transaction pays what its rival would have paid: a bump, or the original that was mined in its place. */
export const isSamePayment = (rival: AccountTransaction, tx: AccountTransaction): boolean => {
  // Not every server tells it.
  const [data, other] = [rival, tx].map(({ ethereumSpecific }) => ethereumSpecific?.data);
  if (data && other && data !== other) return false;
  const receivers = (tx.ethereumSpecific ? tx.details.vout : tx.targets).flatMap(
    ({ addresses: [address] = [] }) => address ?? [],
  );
  const isPaid = (receiver: string) => {
    if (!rival.details.vout.some(isTo(receiver))) return false;
    const more = sumPaid(rival, receiver).minus(sumPaid(tx, receiver));
    if (more.isZero()) return true;
    // A bump that can't pay its fee out of change takes it from a receiver.
    return !hasChange(more.gt(0) ? tx : rival) && more.abs().lte(Decimal.max(rival.fee, tx.fee));
  };
  return receivers.length > 0 && receivers.every(isPaid);
};
