/*
 * Keeps the current fiat rates of coins and tokens up to date in the store. The token refresh and
 * the stale check each pick tickers and hand them to one function, which asks for the rates and
 * dispatches the update. Entries of networks that are switched off are removed separately.
 */
import type { Account } from '../../state/wallet/Account.ts';
import type { FiatTicker } from '../../state/wallet/FiatState.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { findCoinRates } from '../../utils/amount/findCoinRates.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { readRates } from '../../utils/rates/readRates.ts';
import {
  getTokenTickers,
  isEntryFresh,
  isUnpriced,
  tickersToUpdate,
} from '../../utils/rates/tickersToUpdate.ts';
import type { Thunk } from '../Thunk.ts';

/**
 * Ten minutes in milliseconds, used both to skip fresh entries and to pick stale ones.
 */
const CURRENT_RATES_MAX_AGE = 600_000;

/** Asks the coin's backend, then the price service. Without an answer the last rates stay, or the coin is noted as one without. */
export const refreshCurrentFiatRates =
  (ticker: FiatTicker, maxAge = CURRENT_RATES_MAX_AGE): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect, prices }) => {
    const { symbol, mainNetworkSymbol, tokenAddress } = ticker;
    const network = getNetwork(mainNetworkSymbol ?? symbol);
    if (!network || network.testnet) return;
    // Searches the state anew at each call, because the entry is compared before and after the
    // waiting.
    const getEntry = () => findCoinRates(getState().wallet.fiat.coins, ticker);
    const entry = getEntry();
    const before = entry?.current;
    // An age of 0 turns this check off and forces a download.
    if (maxAge > 0 && isEntryFresh(entry, before?.ts, maxAge)) return;

    // Tokens skip the backend and go straight to the price service.
    const response = tokenAddress ? undefined : await connect.blockchainGetCurrentFiatRates({ coin: symbol });
    const answer = response?.success ? response.payload : undefined;
    const backendRates = readRates(answer?.rates);
    const rates = backendRates ?? (await prices.fetchCurrentRates(ticker, isUnpriced(entry) ? 2 : 1));
    // Rates that were pushed meanwhile are newer.
    if (getEntry()?.current !== before) return;
    if (!rates) {
      // A coin without any earlier entry gets an empty one with time 0. A token gets none, and
      // earlier rates stay as they are.
      if (!before && !tokenAddress)
        dispatch({ type: '@rate/update', ticker, payload: { ts: 0, rates: {}, symbol } });
      return;
    }
    // That there are none is noted only of a token that never had any: it isn't asked about at every check.
    if (!readRates(rates) && readRates(before?.rates)) return;
    // The backend counts in seconds, the store in milliseconds: 1_700_000_000 becomes
    // 1_700_000_000_000. Without a usable time, or with rates of the price service, the present is
    // taken.
    const ts = backendRates && Number.isFinite(answer?.ts) ? answer!.ts * 1000 : Date.now();
    dispatch({ type: '@rate/update', ticker, payload: { ts, rates, symbol } });
  };

export const refreshTokenRates =
  (mainNetworkSymbol: NetworkSymbol, tokens: Account['tokens'] = []): Thunk =>
  (dispatch) => {
    // The downloads run side by side without being awaited. Tokens with rates younger than the
    // default age are passed over.
    for (const ticker of getTokenTickers(mainNetworkSymbol, tokens))
      void dispatch(refreshCurrentFiatRates(ticker));
  };

export const updateStaleFiatRates = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const stale = tickersToUpdate(getState().wallet, ({ current }) => current?.ts, CURRENT_RATES_MAX_AGE, true);
  // The list is already chosen by age, so 0 spares a second check that might judge differently.
  await Promise.all(stale.map((ticker) => dispatch(refreshCurrentFiatRates(ticker, 0))));
};

export const removeRatesOfDisabledNetworks = (): Thunk => (dispatch, getState) => {
  const { fiat, settings } = getState().wallet;
  for (const entry of fiat.coins) {
    // A token goes by its main network, so it leaves together with the coin it lives on.
    const network = entry.mainNetworkSymbol ?? entry.symbol;
    if (!settings.enabledNetworks.some((symbol) => symbol === network))
      dispatch({ type: '@rate/remove', payload: entry });
  }
};
