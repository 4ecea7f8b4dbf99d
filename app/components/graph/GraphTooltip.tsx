/*
 * Shows date, received and sent amounts of one graph point in a box above it. With a symbol the
 * amounts are in the coin, with their worth in parentheses where it is known, and a balance row
 * can come first. Without one they are in the local currency alone.
 */
import { FormattedDate, FormattedNumber, Translation } from '@orvel/content';
import type { GraphRange } from '../../tables/WALLET_CONSTANTS.ts';
import type { AggregatedGraphEntry } from '../../utils/graph/aggregateBalanceHistory.ts';
import { FormattedCryptoAmount } from '../common/FormattedCryptoAmount.tsx';
import { HiddenPlaceholder } from '../common/HiddenPlaceholder.tsx';
import { Sign } from '../common/Sign.tsx';
import styles from './GraphTooltip.module.css';

interface Props {
  point: AggregatedGraphEntry;
  groupBy: GraphRange['groupBy'];
  localCurrency: string;
  /** Of one account's graph. */
  symbol?: string;
  /** What it points at. */
  x: number;
  y: number;
  graphWidth: number;
}

const DATE_FORMATS = {
  day: { day: 'numeric', month: 'long' },
  month: { month: 'long', year: 'numeric' },
} as const;

export const GraphTooltip = ({ point, groupBy, localCurrency, symbol, x, y, graphWidth }: Props) => {
  // Without a fiat value the worth is 0, which is seen only in a graph without symbol: beside a
  // coin amount the parentheses are left out.
  const showAmount = (sign: 'pos' | 'neg', amount: string | undefined, fiat: string | undefined) => {
    const worth = <FormattedNumber value={fiat ?? '0'} currency={localCurrency} />;
    return (
      <HiddenPlaceholder>
        <Sign value={sign} />
        {symbol ? `${amount} ${symbol.toUpperCase()}` : worth}
        {symbol && fiat && <span className={styles.muted}> ({worth})</span>}
      </HiddenPlaceholder>
    );
  };
  // Shifted by as much of its own width as its point is along the graph, it stays inside at both edges.
  const along = `${(100 * x) / graphWidth}%`;
  // The vertical shift of -100% puts the lower edge of the box at y. Point times are in seconds
  // and dates take milliseconds, hence the factor of 1000.
  return (
    <div
      className={styles.tooltip}
      style={{ left: x, top: y, translate: `-${along} -100%` }}
      data-test="@graph/tooltip"
    >
      <div className={styles.date}>
        <FormattedDate value={point.time * 1000} {...DATE_FORMATS[groupBy]} />
      </div>
      <dl>
        {symbol && point.balance && (
          <>
            <dt>
              <Translation id="TR_BALANCE" />
            </dt>
            <dd>
              <FormattedCryptoAmount value={point.balance} symbol={symbol} />
            </dd>
          </>
        )}
        <dt>
          <Translation id="TR_RECEIVED" />
        </dt>
        <dd>{showAmount('pos', point.received, point.receivedFiat[localCurrency])}</dd>
        <dt>
          <Translation id="TR_SENT" />
        </dt>
        <dd>{showAmount('neg', point.sent, point.sentFiat[localCurrency])}</dd>
      </dl>
      <span className={styles.arrow} style={{ left: `clamp(12px, ${along}, 100% - 12px)` }} />
    </div>
  );
};
