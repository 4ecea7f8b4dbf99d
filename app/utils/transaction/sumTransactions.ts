import type { BigNumber } from 'bignumber.js';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { Decimal } from '../amount/Decimal.ts';
import { toFiatCurrency } from '../amount/fiatCurrency.ts';

export interface TransactionTotals {
  amount: string;
  /** At each transaction's own rate; absent while one has none, and where tokens moved, whose worth isn't known. */
  fiat?: string;
}

const getBalanceChange = ({ type, amount, fee }: WalletTransaction): BigNumber => {
  if (type === 'recv') return new Decimal(amount);
  if (type === 'sent') return new Decimal(amount).plus(fee).negated();
  // The amount of a payment to oneself is its fee.
  return type === 'self' || type === 'failed' ? new Decimal(fee).negated() : new Decimal(0);
};

const sum = (values: string[]) => Decimal.sum(0, ...values).toFixed();

/** What these transactions did to the balance. */
export const sumTransactions = (
  transactions: readonly WalletTransaction[],
  currency: string,
): TransactionTotals => {
  const changes = transactions.map((transaction) => getBalanceChange(transaction).toFixed());
  const worths = changes.flatMap((change, index) =>
    change === '0' ? [] : toFiatCurrency(change, currency, transactions[index]!.rates, -1),
  );
  const isKnown = (worth: string | null) => worth !== null;
  const movesTokens = transactions.some(({ type, tokens }) => type !== 'failed' && tokens.length);
  return {
    amount: sum(changes),
    fiat: worths.length && worths.every(isKnown) && !movesTokens ? sum(worths) : undefined,
  };
};
