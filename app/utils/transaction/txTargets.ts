import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';

type Target = WalletTransaction['targets'][number];

const nonZero = (amount?: string) => (typeof amount === 'string' && amount !== '0' && amount) || undefined;

/** What is shown beside a target, if anything. */
export const targetAmount = (target: Target, transaction: WalletTransaction): string | undefined => {
  const isOwn = target.isAccountTarget && ['sent', 'self'].includes(transaction.type);
  const isFirst = target === transaction.targets[0];
  return (isOwn ? undefined : nonZero(target.amount)) ?? (isFirst ? nonZero(transaction.amount) : undefined);
};

export const hasNoKnownTargets = ({ type, tokens, targets }: WalletTransaction): boolean =>
  type === 'unknown' || (!tokens.length && !targets.some(({ addresses }) => addresses));
