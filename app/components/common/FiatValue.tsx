import { FormattedNumber } from '@orvel/content';
import type { ReactNode } from 'react';
import { useSelector } from '../../hooks/useSelector.ts';
import type { FiatRates } from '../../state/wallet/FiatState.ts';
import { toFiatCurrency } from '../../utils/amount/fiatCurrency.ts';
import { findCoinRates } from '../../utils/amount/findCoinRates.ts';
import styles from './FiatValue.module.css';
import { HiddenPlaceholder } from './HiddenPlaceholder.tsx';

/** All null while no rate is known. */
export interface FiatParts {
  value: ReactNode;
  /** Of one unit. */
  rate: ReactNode;
  /** Of the rate, in milliseconds. */
  timestamp: number | null;
}

export interface FiatValueProps {
  /** In the coin's own unit. */
  amount: string;
  symbol: string;
  tokenAddress?: string;
  /** Of a token: the coin of its chain. Another chain may have a namesake at the same address. */
  mainNetworkSymbol?: string;
  /** The local currency without it. */
  fiatCurrency?: string;
  /** With `useCustomSource`, the rates to take in place of the current ones. */
  source?: FiatRates;
  useCustomSource?: boolean;
  showApproximationIndicator?: boolean;
  disableHiddenPlaceholder?: boolean;
  children?(parts: FiatParts): ReactNode;
}

/** Two decimals, and three digits of a price below 1. */
const countDecimals = (price: number) => Math.min(20, 2 - Math.min(0, Math.floor(Math.log10(price))));

/** What an amount is worth; nothing while that can't be told. */
export const FiatValue = ({
  amount,
  symbol,
  tokenAddress,
  mainNetworkSymbol,
  fiatCurrency,
  source,
  useCustomSource,
  showApproximationIndicator,
  disableHiddenPlaceholder,
  children = ({ value }) => value,
}: FiatValueProps) => {
  const { currency, current } = useSelector(({ wallet }) => ({
    currency: fiatCurrency ?? wallet.settings.localCurrency,
    current: useCustomSource
      ? undefined
      : findCoinRates(wallet.fiat.coins, { symbol, tokenAddress, mainNetworkSymbol })?.current,
  }));
  const rates = useCustomSource ? source : current?.rates;
  const rate = rates?.[currency];
  const worth = toFiatCurrency(amount, currency, rates);
  if (!rate || worth === null) return children({ value: null, rate: null, timestamp: null });

  const value = (
    <span className={styles.number}>
      {showApproximationIndicator && '≈ '}
      <FormattedNumber value={worth} currency={currency} />
    </span>
  );
  return children({
    value: disableHiddenPlaceholder ? value : <HiddenPlaceholder>{value}</HiddenPlaceholder>,
    rate: (
      <span className={styles.number}>
        <FormattedNumber value={rate} currency={currency} maximumFractionDigits={countDecimals(rate)} />
      </span>
    ),
    timestamp: current?.ts ?? null,
  });
};
