import { BigNumber } from 'bignumber.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { CoinFiatRates } from '../../state/wallet/FiatState.ts';
import { toFiatCurrency } from '../amount/fiatCurrency.ts';
import { findCoinRates } from '../amount/findCoinRates.ts';
import { isTestnet } from '../network/getNetwork.ts';

/** What all accounts hold, tokens included, in the user's currency. What has no rate counts nothing. */
export const getTotalFiatBalance = (
  accounts: readonly Account[],
  localCurrency: string,
  coins: readonly CoinFiatRates[],
): BigNumber => {
  const getValue = (amount: string, rates?: CoinFiatRates) =>
    toFiatCurrency(amount, localCurrency, rates?.current?.rates) ?? '0';

  let total = new BigNumber(0);
  for (const { symbol, formattedBalance, tokens } of accounts) {
    const coin = findCoinRates(coins, { symbol });
    if (!coin || isTestnet(symbol)) continue;
    total = total.plus(getValue(formattedBalance, coin));
    for (const { address, balance } of tokens) {
      if (!balance) continue;
      const ticker = { symbol: '', mainNetworkSymbol: symbol, tokenAddress: address };
      total = total.plus(getValue(balance, findCoinRates(coins, ticker)));
    }
  }
  return total;
};
