import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';

type Target = WalletTransaction['targets'][number];

const nonZero = (amount?: string) => (typeof amount === 'string' && amount !== '0' && amount) || undefined;

/** What it received, unless that has stayed in the account. */
const getOwnAmount = ({ isAccountTarget, amount }: Target, { type }: WalletTransaction) =>
  isAccountTarget && (type === 'sent' || type === 'self') ? undefined : nonZero(amount);

/** What is shown beside a target, if anything. The first shows the whole amount where no target has its own. */
export const targetAmount = (target: Target, transaction: WalletTransaction): string | undefined => {
  const { targets, amount } = transaction;
  if (target !== targets[0] || targets.some((other) => getOwnAmount(other, transaction)))
    return getOwnAmount(target, transaction);
  return nonZero(amount);
};

export const hasNoKnownTargets = ({ type, tokens, targets }: WalletTransaction): boolean =>
  type === 'unknown' || (!tokens.length && !targets.some(({ addresses }) => addresses));
