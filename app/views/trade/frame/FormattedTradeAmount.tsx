import { FormattedNumber } from '@orvel/content';
import { formatCryptoAmount, type TradeAmount } from '../../../utils/trade/tradeAmounts.ts';

const MAX_DECIMALS = 8;

/** An amount, with its currency if that is given. Fiat keeps the decimals that the partner gave it, in the language's way to write. */
export const FormattedTradeAmount = ({ amount, currency, isFiat }: TradeAmount) => {
  const decimals = Math.min(amount?.split('.')[1]?.length ?? 0, MAX_DECIMALS);
  return (
    <span>
      {amount && !isFiat && formatCryptoAmount(amount)}
      {amount && isFiat && (
        <FormattedNumber
          style="decimal"
          value={amount}
          minimumFractionDigits={decimals}
          maximumFractionDigits={decimals}
        />
      )}
      {amount && currency && ' '}
      {currency}
    </span>
  );
};
