import { BigNumber } from 'bignumber.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { CoinFiatRates } from '../../state/wallet/FiatState.ts';
import { toFiatCurrency } from '../amount/fiatCurrency.ts';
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
    const coin = coins.find((rates) => rates.symbol === symbol && !rates.tokenAddress);
    if (!coin || isTestnet(symbol)) continue;
    total = total.plus(getValue(formattedBalance, coin));
    for (const { address, balance } of tokens) {
      const token = coins.find(
        (rates) => rates.mainNetworkSymbol === symbol && rates.tokenAddress === address,
      );
      if (balance) total = total.plus(getValue(balance, token));
    }
  }
  return total;
};
