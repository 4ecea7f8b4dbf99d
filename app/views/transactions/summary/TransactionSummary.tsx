/*
 * Shows an account's graph over the chosen range, with the controls above and the summary cards
 * below. useGraphPoints delivers both the account's daily entries and the points made from them;
 * the points are drawn and summed, while the entries supply the dates and the balance. Choosing a
 * range or retrying asks updateGraphData for more.
 */
import { Card } from '../../../components/common/Card.tsx';
import { GraphViewMenu } from '../../../components/graph/GraphViewMenu.tsx';
import { GraphFailure, SkeletonTransactionsGraph } from '../../../components/graph/graphStates.tsx';
import { RangeSelector } from '../../../components/graph/RangeSelector.tsx';
import { TransactionsGraph } from '../../../components/graph/TransactionsGraph.tsx';
import { useGraph } from '../../../hooks/useGraph.ts';
import { useGraphPoints } from '../../../hooks/useGraphPoints.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import { SummaryCards } from './SummaryCards.tsx';
import styles from './TransactionSummary.module.css';

/** What an account received and sent over the selected range. */
export const TransactionSummary = ({ account }: { account: Account }) => {
  const { updateGraphData } = useGraph();
  const { entries, points, xTicks, selectedRange, localCurrency, isLoading, isFailed } = useGraphPoints(
    [account],
    'account',
  );
  // One account is asked for, so its entry is the first. The days must run from old to new, as the
  // lines below take the first, the last and the last that fits.
  const days = entries[0]?.data ?? [];
  // A range without a start begins at the first day known. Entry times are in seconds, dates in
  // milliseconds.
  const from = selectedRange.startDate?.getTime() ?? (days[0] && days[0].time * 1000);
  const to = selectedRange.endDate?.getTime() ?? (days[0] && days.at(-1)!.time * 1000);
  const shared = { data: points, selectedRange, localCurrency, symbol: account.symbol };

  // Failure is tested before loading. The balance is that of the last day not after the end: with
  // days at 100, 200 and 300 seconds and an end of 250,000 ms, the second one counts. The end can
  // be undefined only when there are no days, and then nothing is compared and the balance is 0.
  const showGraph = () => {
    if (isFailed) return <GraphFailure onRetry={() => updateGraphData([account])} />;
    if (isLoading) return <SkeletonTransactionsGraph />;
    // Not today's balance: the range may lie in the past.
    const balance = days.findLast(({ time }) => time * 1000 <= to!)?.balance ?? '0';
    return <TransactionsGraph {...shared} xTicks={xTicks} balance={balance} />;
  };

  // The cards get isLoading but not the failure, so they are drawn beside the retry as well.
  return (
    <div className={styles.summary} data-test="@wallet/transactions/summary">
      <div className={styles.controls}>
        <RangeSelector
          align="left"
          onSelectedRange={() => updateGraphData([account], { newAccountsOnly: true })}
        />
        <GraphViewMenu />
      </div>
      <Card className={styles.graph}>{showGraph()}</Card>
      <SummaryCards {...shared} from={from} to={to} isLoading={isLoading} />
    </div>
  );
};
