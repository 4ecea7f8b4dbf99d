import { BigNumber } from 'bignumber.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { CoinFiatRates } from '../../state/wallet/FiatState.ts';
import { toFiatCurrency } from '../amount/fiatCurrency.ts';
import { findCoinRates } from '../amount/findCoinRates.ts';
import { isTestnet } from '../network/getNetwork.ts';

export interface TotalFiatBalance {
  /** Absent when nothing that the accounts hold has a price. */
  total?: BigNumber;
  /** Something that the accounts hold has no price, and isn't counted. */
  isPartial: boolean;
}

/** What all accounts hold, tokens included, in the user's currency. */
export const getTotalFiatBalance = (
  accounts: readonly Account[],
  localCurrency: string,
  coins: readonly CoinFiatRates[],
): TotalFiatBalance => {
  const worths = accounts
    .filter(({ symbol }) => !isTestnet(symbol))
    .flatMap(({ symbol, formattedBalance, tokens }) => [
      { amount: formattedBalance, ticker: { symbol } },
      ...tokens.map(({ address, balance = '0' }) => ({
        amount: balance,
        ticker: { symbol: '', mainNetworkSymbol: symbol, tokenAddress: address },
      })),
    ])
    .filter(({ amount }) => Number(amount))
    .map(({ amount, ticker }) =>
      toFiatCurrency(amount, localCurrency, findCoinRates(coins, ticker)?.current?.rates),
    );
  const known = worths.filter((worth) => worth !== null);
  return {
    total: known.length || !worths.length ? BigNumber.sum(0, ...known) : undefined,
    isPartial: known.length < worths.length,
  };
};
