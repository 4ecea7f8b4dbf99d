/*
 * Works out which fiat rates have to be fetched again. Enabled and connected coins come first,
 * then, on request, the tokens on those networks; whatever has a fresh entry is dropped at the
 * end. The caller chooses which timestamp of an entry counts and how old it may be.
 */
import type { AppState } from '../../state/AppState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { CoinFiatRates, FiatTicker } from '../../state/wallet/FiatState.ts';
import { FIAT_TABLE } from '../../tables/FIAT_TABLE.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { findCoinRates } from '../amount/findCoinRates.ts';
import { readRates } from './readRates.ts';

/**
 * A token without a symbol yields no ticker.
 */
export const getTokenTickers = (mainNetworkSymbol: NetworkSymbol, tokens: Account['tokens']): FiatTicker[] =>
  tokens.flatMap(({ symbol, address }) =>
    symbol ? { symbol, mainNetworkSymbol, tokenAddress: address } : [],
  );

/** A time in the future comes from a clock that was wrong. */
const isFresh = (timestamp: number | undefined, maxAge: number): boolean =>
  !!timestamp && Math.abs(Date.now() - timestamp) <= maxAge;

/** Hardly any token that nobody trades gets a price later. */
const UNPRICED_MAX_AGE = 86_400_000;

/**
 * A token that was asked about and got no usable rate. One without any answer yet isn't meant, so
 * it keeps the normal age limit.
 */
export const isUnpriced = (entry?: CoinFiatRates): boolean =>
  !!entry?.tokenAddress && !!entry.current && !readRates(entry.current.rates);

/** Whether rates are still good. */
export const isEntryFresh = (
  entry: CoinFiatRates | undefined,
  timestamp: number | undefined,
  maxAge: number,
) => isFresh(timestamp, isUnpriced(entry) ? UNPRICED_MAX_AGE : maxAge);

/** The enabled and connected coins, and their tokens, whose rates are missing or too old. */
export const tickersToUpdate = (
  { fiat: { coins }, accounts, settings, blockchain }: AppState['wallet'],
  getTimestamp: (entry: CoinFiatRates) => number | undefined,
  maxAge: number,
  withTokens = false,
): FiatTicker[] => {
  const candidates = FIAT_TABLE.tickers
    .filter(({ symbol }) => settings.enabledNetworks.includes(symbol) && blockchain[symbol]?.connected)
    .map(({ symbol }) => ({ symbol }));
  // Tokens that have an entry already come in through coins below, so just those without one are
  // gathered here.
  const unpriced = accounts
    .flatMap(({ symbol, tokens }) => getTokenTickers(symbol, tokens))
    .filter((ticker) => !findCoinRates(coins, ticker));
  // Entries of main coins have no mainNetworkSymbol that matches a candidate and drop out here,
  // which keeps them from being listed twice.
  const tokens = [...coins, ...unpriced]
    .filter((entry) => withTokens && candidates.some(({ symbol }) => symbol === entry.mainNetworkSymbol))
    .map(({ symbol, mainNetworkSymbol, tokenAddress }) => ({ symbol, mainNetworkSymbol, tokenAddress }));
  return [...candidates, ...tokens].filter((ticker) => {
    const entry = findCoinRates(coins, ticker);
    // Without an entry there is no timestamp, so the ticker counts as stale and is kept.
    return !isEntryFresh(entry, entry && getTimestamp(entry), maxAge);
  });
};
