import type { AccountTransaction } from '@orvel/connect';
import { Decimal } from '../amount/Decimal.ts';

type Output = AccountTransaction['details']['vout'][number];

const isTo =
  (receiver: string) =>
  ({ addresses: [address] = [] }: Output) =>
    address?.toLowerCase() === receiver.toLowerCase();

const sumPaid = ({ details }: AccountTransaction, receiver: string) =>
  Decimal.sum(0, ...details.vout.filter(isTo(receiver)).map(({ value = 0 }) => value));

/** A bump that can't pay its fee out of change takes it from a receiver. */
const getRoom = (dear: AccountTransaction, cheap: AccountTransaction) => {
  const hasChange = dear.details.vout.length > dear.targets.length;
  return dear.ethereumSpecific || hasChange ? 0 : new Decimal(dear.fee).minus(cheap.fee);
};

/** Whether a transaction pays what its rival would have paid: a bump, or the original that was mined in its place. */
export const isSamePayment = (rival: AccountTransaction, tx: AccountTransaction): boolean => {
  // Not every server tells it.
  const data = rival.ethereumSpecific?.data;
  if (data && data !== tx.ethereumSpecific?.data) return false;
  const receivers = (tx.ethereumSpecific ? tx.details.vout : tx.targets).flatMap(
    ({ addresses: [address] = [] }) => address ?? [],
  );
  const [dear, cheap] = new Decimal(rival.fee).gt(tx.fee) ? [rival, tx] : [tx, rival];
  const room = getRoom(dear, cheap);
  const isPaid = (receiver: string) => {
    const taken = sumPaid(cheap, receiver).minus(sumPaid(dear, receiver));
    return rival.details.vout.some(isTo(receiver)) && taken.gte(0) && taken.lte(room);
  };
  return receivers.length > 0 && receivers.every(isPaid);
};
