import type { CoinFiatRates, FiatTicker } from '../../state/wallet/FiatState.ts';

const isSame = (a?: string, b?: string) => a?.toLowerCase() === b?.toLowerCase();

/**
 * Whether both are the same coin or token. A token is its contract on its chain, as anybody can take any symbol.
 * Servers write contracts and symbols in either case.
 */
export const isSameTicker = (a: FiatTicker, b: FiatTicker): boolean => {
  if (!a.tokenAddress || !b.tokenAddress)
    return !a.tokenAddress && !b.tokenAddress && isSame(a.symbol, b.symbol);
  const isOneChain =
    !a.mainNetworkSymbol || !b.mainNetworkSymbol || a.mainNetworkSymbol === b.mainNetworkSymbol;
  return isOneChain && isSame(a.tokenAddress, b.tokenAddress);
};

export const findCoinRates = (
  coins: readonly CoinFiatRates[],
  ticker: FiatTicker,
): CoinFiatRates | undefined => coins.find((coin) => isSameTicker(coin, ticker));
