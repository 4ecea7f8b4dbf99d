/*
 * Shows the fiat price of one coin with an arrow for its weekly direction, and tells the age of
 * the price in a tooltip. A skeleton takes its place while the price is awaited, and a notice does
 * when there is no rate or timestamp. The arrow is worked out from the rates in the wallet state,
 * while the printed rate and its timestamp come from `FiatValue`.
 */
import { Icon, Tooltip, type TooltipProps } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useEffect, useState } from 'react';
import { useSelector } from '../../hooks/useSelector.ts';
import { findCoinRates } from '../../utils/amount/findCoinRates.ts';
import { isPriceAwaited } from '../../utils/rates/isPriceAwaited.ts';
import { FiatValue } from './FiatValue.tsx';
import { NoRatesTooltip } from './NoRatesTooltip.tsx';
import { SkeletonRectangle } from './Skeleton.tsx';
import styles from './Ticker.module.css';

/**
 * In milliseconds. The age is told in whole minutes, so the text turns over about ten seconds late
 * at worst.
 */
const REFRESH_INTERVAL = 10_000;

const Age = ({ timestamp }: { timestamp: number }) => {
  const language = useSelector(({ orvel }) => orvel.settings.language);
  // The clock is kept in state so that the age goes on growing while the timestamp stays the same.
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), REFRESH_INTERVAL);
    return () => clearInterval(timer);
  }, []);
  // A timestamp ahead of the local clock counts as zero minutes old.
  const minutes = Math.max(Math.floor((now - timestamp) / 60_000), 0);
  return new Intl.RelativeTimeFormat(language, { numeric: 'auto' }).format(-minutes, 'minute');
};

interface TickerProps {
  symbol: string;
  tooltipPos?: TooltipProps['placement'];
}

/** A coin's price, and which way it has gone in a week. */
export const Ticker = ({ symbol, tooltipPos = 'top' }: TickerProps) => {
  const isAwaited = useSelector(({ wallet }) => isPriceAwaited(wallet, symbol));
  // Undefined when last week's rate is unknown, which hides the arrow. An unchanged price counts
  // as up, and a missing current rate counts as 0.
  const isUp = useSelector(({ wallet }) => {
    const coin = findCoinRates(wallet.fiat.coins, { symbol });
    const { localCurrency } = wallet.settings;
    const weekAgo = coin?.lastWeek?.tickers[0]?.rates[localCurrency];
    return weekAgo === undefined ? undefined : (coin?.current?.rates[localCurrency] ?? 0) >= weekAgo;
  });
  if (isAwaited) return <SkeletonRectangle width="60px" height="14px" animate />;
  return (
    <FiatValue amount="1" symbol={symbol}>
      {({ rate, timestamp }) =>
        rate && timestamp ? (
          <Tooltip
            maxWidth={285}
            placement={tooltipPos}
            content={<Translation id="TR_LAST_UPDATE" values={{ value: <Age timestamp={timestamp} /> }} />}
          >
            <div className={styles.ticker}>
              {isUp !== undefined && (
                <Icon
                  icon={isUp ? 'UP' : 'DOWN'}
                  size={16}
                  color={isUp ? 'var(--TYPE_GREEN)' : 'var(--TYPE_RED)'}
                  data-test={isUp ? '@ticker/up' : '@ticker/down'}
                />
              )}
              {rate}
            </div>
          </Tooltip>
        ) : (
          <NoRatesTooltip />
        )
      }
    </FiatValue>
  );
};
