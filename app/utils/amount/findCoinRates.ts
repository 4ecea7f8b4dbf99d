import type { CoinFiatRates, FiatTicker } from '../../state/wallet/FiatState.ts';

const isSame = (a?: string, b?: string) => a?.toLowerCase() === b?.toLowerCase();

/** The rates of a coin or a token. Servers write contracts and symbols in either case. */
export const findCoinRates = (
  coins: readonly CoinFiatRates[],
  { symbol, tokenAddress }: FiatTicker,
): CoinFiatRates | undefined =>
  coins.find((coin) => isSame(coin.symbol, symbol) && isSame(coin.tokenAddress, tokenAddress));
