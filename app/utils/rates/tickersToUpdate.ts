import type { AppState } from '../../state/AppState.ts';
import type { CoinFiatRates, FiatTicker } from '../../state/wallet/FiatState.ts';
import { FIAT_TABLE } from '../../tables/FIAT_TABLE.ts';
import { findCoinRates } from '../amount/findCoinRates.ts';

/** The enabled and connected coins, and their known tokens, whose rates are missing or too old. */
export const tickersToUpdate = (
  { fiat: { coins }, settings, blockchain }: AppState['wallet'],
  getTimestamp: (entry: CoinFiatRates) => number | undefined,
  maxAge: number,
  withTokens = false,
): FiatTicker[] => {
  const candidates = FIAT_TABLE.tickers
    .filter(({ symbol }) => settings.enabledNetworks.includes(symbol) && blockchain[symbol]?.connected)
    .map(({ symbol }) => ({ symbol }));
  const tokens = coins
    .filter((entry) => withTokens && candidates.some(({ symbol }) => symbol === entry.mainNetworkSymbol))
    .map(({ symbol, mainNetworkSymbol, tokenAddress }) => ({ symbol, mainNetworkSymbol, tokenAddress }));
  return [...candidates, ...tokens].filter((ticker) => {
    const entry = findCoinRates(coins, ticker);
    const timestamp = entry && getTimestamp(entry);
    return !timestamp || Date.now() - timestamp > maxAge;
  });
};
