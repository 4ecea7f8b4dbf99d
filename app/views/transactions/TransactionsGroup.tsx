/*
 * Draws a day's transactions in a card, under a header with the date and the day's balance change,
 * or the pending ones under their count. The rows come from the current page while the sum is
 * taken from `wholeDay`, so a day that is split between pages shows the same sum on both. A
 * placeholder of similar shape stands in while the list loads.
 */
import { cx } from '@orvel/components';
import { FormattedDate, FormattedNumber, Translation } from '@orvel/content';
import { parse } from 'date-fns';
import { Card } from '../../components/common/Card.tsx';
import { FormattedCryptoAmount } from '../../components/common/FormattedCryptoAmount.tsx';
import { HiddenPlaceholder } from '../../components/common/HiddenPlaceholder.tsx';
import { SkeletonRectangle } from '../../components/common/Skeleton.tsx';
import { TransactionItem } from '../../components/transactions/TransactionItem.tsx';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTestnet } from '../../utils/network/getNetwork.ts';
import { sumTransactions } from '../../utils/transaction/sumTransactions.ts';
import styles from './TransactionsGroup.module.css';

interface Props {
  /** "pending", or a day such as "2021-3-7". */
  dateKey: string;
  transactions: readonly WalletTransaction[];
  /** With those on other pages; absent while not all of them are loaded. */
  wholeDay?: readonly WalletTransaction[];
  account: Account;
}

/**
 * A negative amount brings its own minus, so only the others need a sign: "0.6997" becomes
 * "+0.6997" and "-2" stays as it is. Zero gets a plus too.
 */
const plus = (amount: string) => (amount.startsWith('-') ? '' : '+');

const PendingHeader = ({ count }: { count: number }) => (
  <header className={styles.header}>
    <h3 className={cx(styles.title, styles.pendingTitle)}>
      <Translation id="TR_PENDING_TX_HEADING" values={{ count }} /> • {count}
    </h3>
  </header>
);

/**
 * Sums the day in coins and in the user's currency. The second is left out when there is no such
 * sum, and on test networks, whose coins have no worth.
 */
const DaySum = ({ transactions, symbol }: Pick<Props, 'transactions'> & { symbol: Account['symbol'] }) => {
  const currency = useSelector(({ wallet }) => wallet.settings.localCurrency);
  const { amount, fiat } = sumTransactions(transactions, currency);
  return (
    <>
      <FormattedCryptoAmount value={plus(amount) + amount} symbol={symbol} className={styles.total} />
      {fiat && !isTestnet(symbol) && (
        <HiddenPlaceholder>
          {plus(fiat)}
          <FormattedNumber value={fiat} currency={currency} />
        </HiddenPlaceholder>
      )}
    </>
  );
};

/**
 * The key has no leading zeros, hence 'y-M-d': "2021-3-7" becomes local midnight of 7 March 2021.
 * The 0 is just the reference date that `parse` demands; the key itself gives year, month and day.
 * Without `wholeDay` the sum is left out, since a partial one would be wrong.
 */
const DayHeader = ({ dateKey, wholeDay, account: { symbol } }: Props) => (
  <header className={styles.header}>
    <h3 className={styles.title}>
      <FormattedDate value={parse(dateKey, 'y-M-d', 0)} day="numeric" month="long" year="numeric" />
    </h3>
    {wholeDay && <DaySum transactions={wholeDay} symbol={symbol} />}
  </header>
);

/** The transactions of one day under their sum, or those that wait for a block. */
export const TransactionsGroup = (props: Props) => {
  const { dateKey, transactions, account } = props;
  // This has to be settled before a header is chosen, because "pending" can't be parsed as a date.
  const isPending = dateKey === 'pending';
  return (
    <div className={styles.group} data-test={`@transactions/group/${dateKey}`}>
      {isPending ? <PendingHeader count={transactions.length} /> : <DayHeader {...props} />}
      <Card noVerticalPadding className={cx(isPending && styles.pending)}>
        {transactions.map((transaction) => (
          <TransactionItem
            key={transaction.txid}
            transaction={transaction}
            isPending={isPending}
            accountKey={account.key}
            accountMetadata={account.metadata}
          />
        ))}
      </Card>
    </div>
  );
};

/**
 * Two bars for the date and the sum, then three for rows. It uses the classes of the real group,
 * so that the list moves little when the transactions arrive.
 */
export const TransactionListSkeleton = () => (
  <div className={cx(styles.group, styles.skeleton)}>
    <div className={styles.header}>
      <SkeletonRectangle width="120px" height="18px" background="var(--STROKE_GREY)" />
      <SkeletonRectangle width="80px" height="18px" background="var(--STROKE_GREY)" />
    </div>
    {[1, 2, 3].map((key) => (
      <SkeletonRectangle key={key} width="100%" height="70px" borderRadius="12px" animate />
    ))}
  </div>
);
