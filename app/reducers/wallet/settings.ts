/*
 * Holds the wallet's settings, each action replacing one field and copying the rest. The cases for
 * custom backends compute a whole new list and hand it to setBackends.
 */
import type { CustomBackend, WalletSettings } from '../../state/wallet/WalletSettings.ts';
import { createReducer } from '../createReducer.ts';

/**
 * In force until the stored settings are loaded, which replace this object whole and aren't merged
 * into it.
 */
const initialState: WalletSettings = {
  localCurrency: 'usd',
  discreetMode: false,
  enabledNetworks: ['btc'],
  lastUsedFeeLevel: {},
  tallymoorUrls: [],
};

const setBackends = (state: WalletSettings, tallymoorUrls: CustomBackend[]): WalletSettings => ({
  ...state,
  tallymoorUrls,
});

/**
 * Adding a backend doesn't look for an equal one. Removing drops each entry that has both the coin
 * and the url of the payload, so the same url stays for another coin.
 */
export const settings = createReducer<WalletSettings>(initialState, {
  '@storage/loaded': (_, { payload }) => payload.wallet.settings,
  '@wallet-settings/set-local-currency': (state, { localCurrency }) => ({ ...state, localCurrency }),
  '@wallet-settings/hide-balance': (state, { toggled: discreetMode }) => ({ ...state, discreetMode }),
  '@wallet-settings/change-networks': (state, { payload: enabledNetworks }) => ({
    ...state,
    enabledNetworks,
  }),
  '@wallet-settings/set-last-used-fee-level': (state, { symbol, feeLevel }) => {
    // Taken out first, so that a missing fee level deletes the entry: btc and ltc become ltc alone
    // when btc comes without one.
    const { [symbol]: _, ...others } = state.lastUsedFeeLevel;
    return { ...state, lastUsedFeeLevel: feeLevel ? { ...others, [symbol]: feeLevel } : others };
  },
  '@wallet-settings/set-tallymoor-urls': (state, { payload }) => setBackends(state, payload),
  '@wallet-settings/add-tallymoor-url': (state, { payload }) =>
    setBackends(state, [...state.tallymoorUrls, payload]),
  '@wallet-settings/remove-tallymoor-url': (state, { payload }) =>
    setBackends(
      state,
      state.tallymoorUrls.filter(({ coin, url }) => coin !== payload.coin || url !== payload.url),
    ),
  '@wallet-settings/clear-tor-tallymoor-urls': (state) =>
    setBackends(
      state,
      state.tallymoorUrls.filter(({ tor }) => !tor),
    ),
});
