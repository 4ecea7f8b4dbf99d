/*
 * Shows one transaction with its icon, heading, time, targets and, where a fee bump is possible, a
 * button for it. The transaction helpers supply the wording and decide whether the amount stands
 * beside the heading or in the rows below. Icon, heading and time all open the same detail dialog
 * through `showDetails`. When actions are disabled that handler is undefined, and the three turn
 * into plain text.
 */
import { Button, cx, Icon } from '@orvel/components';
import { FormattedDate, Translation } from '@orvel/content';
import { memo, type ReactNode } from 'react';
import { openModal } from '../../actions/modal/modalActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { AccountMetadata } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { getTxHeading, getTxSubject, hasSingleRow } from '../../utils/transaction/txHeading.ts';
import { hasNoKnownTargets, targetAmount } from '../../utils/transaction/txTargets.ts';
import { txAmountSign } from '../../utils/transaction/txTypes.ts';
import { SignedAmount } from './SignedAmount.tsx';
import styles from './TransactionItem.module.css';
import { TransactionTargets } from './TransactionTargets.tsx';
import { TransactionTypeIcon } from './TransactionTypeIcon.tsx';

interface Props {
  transaction: WalletTransaction;
  isPending: boolean;
  accountKey: string;
  accountMetadata?: AccountMetadata;
  /** Only shows: no details, no fee bump, no label editor. */
  isActionDisabled?: boolean;
}

interface OpenerProps {
  onClick?(): void;
  /** A second way for the pointer, which the keyboard skips. */
  isShortcut?: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * Without a handler it renders a span, so nothing that can't be clicked takes the focus. A
 * shortcut stays clickable but leaves the tab order, which gives the keyboard one stop per
 * transaction for the details instead of three.
 */
const Opener = ({ onClick, isShortcut, className, children }: OpenerProps) =>
  onClick ? (
    <button
      type="button"
      className={cx(styles.opener, className)}
      tabIndex={isShortcut ? -1 : 0}
      onClick={onClick}
    >
      {children}
    </button>
  ) : (
    <span className={className}>{children}</span>
  );

const HeadingAmount = ({ transaction }: Pick<Props, 'transaction'>) => {
  const { type, tokens, targets } = transaction;
  // With a single row the amount stands here, and `TransactionTargets` leaves it out of its rows
  // by the same test. Changing only one of the two would show it twice or not at all.
  if (type === 'failed' || !hasSingleRow(transaction)) return null;
  const subject = getTxSubject(transaction);
  // The amount of a first token transfer wins, and the first target is consulted only when there
  // is none.
  const amount = tokens[0]?.amount ?? targetAmount(targets[0]!, transaction);
  return (
    amount && (
      <SignedAmount
        sign={txAmountSign(subject)}
        value={amount}
        symbol={subject.symbol}
        className={styles.amount}
      />
    )
  );
};

const TransactionTimestamp = ({
  transaction,
  onClick,
}: Pick<Props, 'transaction'> & Pick<OpenerProps, 'onClick'>) => {
  // A height of exactly 0 hides the time, and so does a block time that is missing or not
  // positive. The value is in seconds and the date needs milliseconds, so 1600000000 becomes
  // 1600000000000.
  const { blockHeight, blockTime = 0 } = transaction;
  if (blockHeight === 0 || blockTime <= 0) return null;
  return (
    <Opener onClick={onClick} isShortcut className={styles.time}>
      <FormattedDate value={blockTime * 1000} time />
    </Opener>
  );
};

/** One transaction of a list: what happened, when, and who got how much. */
export const TransactionItem = memo(({ transaction, isPending, ...labeling }: Props) => {
  const actions = useActions({ openModal });
  // `labeling` stays whole because the targets need all of it: the account's key, its metadata and
  // this flag.
  const { isActionDisabled } = labeling;
  // Called without an argument it opens the plain details. The fee button passes true, which asks
  // the same dialog for its `rbfForm`.
  const open = (rbfForm?: boolean) =>
    actions.openModal({ type: 'transaction-detail', tx: transaction, rbfForm });
  // The wrapping function matters: `Opener` hands its handler straight to the button, so `open`
  // itself would receive the click event as `rbfForm`.
  const showDetails = isActionDisabled ? undefined : () => open();

  return (
    <article
      className={cx(styles.item, isActionDisabled ? styles.chained : styles.listed)}
      data-test={`@transaction/${transaction.txid}`}
      data-reveal-on-focus
    >
      <span className={styles.icon} aria-hidden>
        <Opener onClick={showDetails} isShortcut>
          <TransactionTypeIcon type={getTxSubject(transaction).type} isPending={isPending} />
        </Opener>
      </span>
      <div className={styles.headline}>
        <Opener onClick={showDetails} className={styles.heading}>
          <span className={styles.title}>
            <Translation {...getTxHeading(transaction, isPending)} />
          </span>
          <Icon icon="ARROW_RIGHT" size={16} className={styles.chevron} />
        </Opener>
        <HeadingAmount transaction={transaction} />
      </div>
      <div className={styles.body}>
        <TransactionTimestamp transaction={transaction} onClick={showDetails} />
        {!hasNoKnownTargets(transaction) && <TransactionTargets transaction={transaction} {...labeling} />}
      </div>
      {transaction.rbfParams && !isActionDisabled && (
        <Button
          variant="tertiary"
          className={styles.bump}
          data-test="@transaction/bump-fee"
          onClick={() => open(true)}
        >
          <Translation id="TR_BUMP_FEE" />
        </Button>
      )}
    </article>
  );
});
