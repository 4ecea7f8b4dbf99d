import type { AccountTransaction } from '@orvel/connect';

const getReceiver = ({ details }: AccountTransaction) => details.vout[0]?.addresses?.[0]?.toLowerCase();

/** Whether a transaction pays what its rival would have paid: a bump, or the original that was mined in its place. */
export const isSamePayment = (rival: AccountTransaction, tx: AccountTransaction): boolean =>
  tx.ethereumSpecific
    ? getReceiver(rival) === getReceiver(tx) && rival.ethereumSpecific?.data === tx.ethereumSpecific.data
    : tx.targets.some(({ addresses: [target] = [] }) =>
        rival.details.vout.some(({ addresses: [address] = [] }) => !!target && address === target),
      );
