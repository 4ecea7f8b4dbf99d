/*
 * Renders the tick labels of a graph's two axes. The x axis turns a time in seconds into a date
 * whose format follows the chosen range; the y axis writes a coin amount with its symbol, or else
 * an amount in the local currency.
 */
import { FormattedDate, FormattedNumber } from '@orvel/content';
import type { GraphRange } from '../../tables/WALLET_CONSTANTS.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';

const DATE_FORMATS = {
  all: { month: 'short', year: 'numeric' },
  year: { month: 'short' },
  month: { day: '2-digit', month: 'short' },
  week: { weekday: 'short' },
  day: { weekday: 'short' },
} as const;

export const XAxisTick = ({ time, range: { label, groupBy } }: { time: number; range: GraphRange }) => {
  // A custom range has no format of its own: grouped by day it shows day and month, otherwise
  // month and year.
  const custom = groupBy === 'day' ? 'month' : 'all';
  return <FormattedDate value={time * 1000} {...DATE_FORMATS[label === 'range' ? custom : label]} />;
};

interface YAxisTickProps {
  value: number;
  symbol?: string;
  localCurrency: string;
}

/** Never rounded: a line at 0.015 must not read 0.02. */
export const YAxisTick = ({ value, symbol, localCurrency }: YAxisTickProps) => {
  // Cuts binary noise before the decimals are counted: 0.1 + 0.2 becomes 0.3 and is shown with two
  // digits, not seventeen.
  const amount = new Decimal(value.toPrecision(12));
  const digits = Math.max(amount.decimalPlaces() ?? 0, 2);
  if (symbol) return `${amount.toFixed(value ? digits : 0)} ${symbol.toUpperCase()}`;
  const shown = amount.isInteger() ? 0 : digits;
  return (
    <FormattedNumber
      value={value}
      currency={localCurrency}
      minimumFractionDigits={shown}
      maximumFractionDigits={shown}
    />
  );
};
