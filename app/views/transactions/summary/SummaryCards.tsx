/*
 * Sums up the graph's points in three cards: the number of transactions with the range they cover,
 * what came in, and what went out. The cards for the two directions are made from one table that
 * names the fields to add up. InfoCard gives all of them the same frame and puts a skeleton in
 * place of the values while loading.
 */
import { FormattedDate, FormattedNumber, type MessageId, Translation } from '@orvel/content';
import { BigNumber } from 'bignumber.js';
import type { ReactNode } from 'react';
import { Card } from '../../../components/common/Card.tsx';
import { HiddenPlaceholder } from '../../../components/common/HiddenPlaceholder.tsx';
import { Sign } from '../../../components/common/Sign.tsx';
import { SkeletonRectangle } from '../../../components/common/Skeleton.tsx';
import type { GraphRange } from '../../../tables/WALLET_CONSTANTS.ts';
import { sumFiatValueMap } from '../../../utils/amount/fiatValueMap.ts';
import type { AggregatedGraphEntry } from '../../../utils/graph/aggregateBalanceHistory.ts';
import styles from './SummaryCards.module.css';

/**
 * Keyed by the label of the selected range, so a new label needs an entry here.
 */
const RANGE_TITLES = {
  range: 'TR_RANGE',
  all: 'TR_ALL',
  year: 'TR_DATE_YEAR_LONG',
  month: 'TR_DATE_MONTH_LONG',
  week: 'TR_DATE_WEEK_LONG',
  day: 'TR_DATE_DAY_LONG',
} as const;

/**
 * Names, for each direction, the fields of a graph entry that hold the coin amount and the fiat
 * values.
 */
const DIRECTIONS = [
  { title: 'TR_INCOMING', sign: 'pos', amount: 'received', fiat: 'receivedFiat' },
  { title: 'TR_OUTGOING', sign: 'neg', amount: 'sent', fiat: 'sentFiat' },
] as const;

interface InfoCardProps {
  title: MessageId;
  isLoading: boolean;
  secondaryValue: ReactNode;
  children: ReactNode;
}

/**
 * Hides the main value with HiddenPlaceholder but not the secondary one. Dates can therefore stay
 * readable, and a caller with an amount there has to wrap it itself.
 */
const InfoCard = ({ title, isLoading, secondaryValue, children }: InfoCardProps) => (
  <Card className={styles.card}>
    <div className={styles.title}>
      <Translation id={title} />
    </div>
    {isLoading ? (
      <SkeletonRectangle width={160} />
    ) : (
      <>
        <HiddenPlaceholder className={styles.value}>{children}</HiddenPlaceholder>
        <div className={styles.secondary}>{secondaryValue}</div>
      </>
    )}
  </Card>
);

interface Props {
  data: AggregatedGraphEntry[];
  selectedRange: GraphRange;
  /** In milliseconds. */
  from?: number;
  to?: number;
  /**
   * Also the key under which the summed fiat values are looked up.
   */
  localCurrency: string;
  symbol: string;
  isLoading: boolean;
}

/**
 * The dates need both ends; with one missing the line stays empty. Transactions are added over all
 * points, so counts of 2, 0 and 3 give 5, and no points give 0.
 */
export const SummaryCards = ({ data, selectedRange, from, to, localCurrency, symbol, isLoading }: Props) => (
  <div className={styles.cards}>
    <InfoCard
      title={RANGE_TITLES[selectedRange.label]}
      isLoading={isLoading}
      secondaryValue={
        from &&
        to && (
          <>
            <span className={styles.date}>
              <FormattedDate value={from} date />
            </span>{' '}
            -{' '}
            <span className={styles.date}>
              <FormattedDate value={to} date />
            </span>
          </>
        )
      }
    >
      <Translation id="TR_N_TRANSACTIONS" values={{ value: data.reduce((sum, { txs }) => sum + txs, 0) }} />
    </InfoCard>
    {DIRECTIONS.map(({ title, sign, amount, fiat }) => {
      // The leading 0 gives an empty list a sum of 0, and a point without the field counts as 0
      // too. BigNumber keeps decimal fractions exact: 0.1 and 0.2 make 0.3.
      const total = BigNumber.sum(0, ...data.map((point) => point[amount] ?? 0));
      // Merges the points' maps of currencies into one and picks the local one. No points, or none
      // with that currency, give undefined, and the fiat line is left out.
      const worth = data.map((point) => point[fiat]).reduce(sumFiatValueMap, {})[localCurrency];
      // A total of zero takes the positive sign even for outgoing. toFixed without an argument
      // writes small amounts in full, 0.00000001 and not 1e-8.
      return (
        <InfoCard
          key={title}
          title={title}
          isLoading={isLoading}
          secondaryValue={
            worth && (
              <HiddenPlaceholder>
                <span className={styles.signRoom}>
                  <Sign value={sign} placeholderOnly />
                </span>
                <FormattedNumber value={worth} currency={localCurrency} />
              </HiddenPlaceholder>
            )
          }
        >
          <Sign value={total.isZero() ? 'pos' : sign} />
          {total.toFixed()} {symbol.toUpperCase()}
        </InfoCard>
      );
    })}
  </div>
);
