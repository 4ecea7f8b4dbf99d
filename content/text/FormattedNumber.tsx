import { useIntl } from 'react-intl';

interface FormattedNumberProps {
  value: string | number;
  /** Needed by the style "currency". */
  currency?: string;
  style?: Intl.NumberFormatOptionsStyle;
  minimumFractionDigits?: number;
  maximumFractionDigits?: number;
}

export const FormattedNumber = ({
  value,
  currency,
  style,
  minimumFractionDigits = 2,
  maximumFractionDigits = 2,
}: FormattedNumberProps) => {
  const { formatNumber } = useIntl();
  if (Number(value) > Number.MAX_SAFE_INTEGER) return currency ? `${value} ${currency}` : String(value);
  // A decimal text is formatted digit by digit, without the detour over a float.
  return formatNumber(value as number, {
    style: style || 'currency',
    currency,
    minimumFractionDigits,
    maximumFractionDigits,
  });
};
