/*
 * Checks the settings actions through a test store, by what they leave in the state or return. The
 * first test covers the currency, the enabled coins and hidden balances, the second the fee
 * remembered per coin. The third turns the Tor servers on and off, the last time with a request
 * still under way.
 */
import { expect, test, vi } from 'vitest';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { enableTorBackends } from './enableTorBackends.ts';
import {
  addTallymoorUrl,
  changeCoinVisibility,
  disableTorBackends,
  getLastUsedFeeLevel,
  setDiscreetMode,
  setLastUsedFeeLevel,
  setLocalCurrency,
} from './walletSettingsActions.ts';

test('settings of the wallet', () => {
  const { dispatch, getState } = createTestStore();
  dispatch(setLocalCurrency('EUR'));
  dispatch(changeCoinVisibility('ltc', true));
  // Enabling a coin twice must leave a single entry in the list.
  dispatch(changeCoinVisibility('ltc', true));
  dispatch(changeCoinVisibility('btc', false));
  dispatch(setDiscreetMode(true));
  expect(getState().wallet.settings).toMatchObject({
    localCurrency: 'eur',
    enabledNetworks: ['ltc'],
    discreetMode: true,
  });
  // Nothing here sets the flag directly; it follows from setDiscreetMode.
  expect(getState().orvel.flags.discreetModeCompleted).toBe(true);
});

test('the fee of the last payment is kept for each coin', () => {
  const { dispatch } = createTestStore();
  const level = { label: 'high', feePerUnit: '20', blocks: 1 } as const;
  // No account is selected yet, so there is no coin to keep the fee under and the call changes
  // nothing.
  dispatch(setLastUsedFeeLevel(level));
  expect(dispatch(getLastUsedFeeLevel())).toBeUndefined();

  const select = (symbol: 'btc' | 'ltc') =>
    dispatch({
      type: '@account/update-selected-account',
      payload: { status: 'loaded', account: createAccount({ symbol }) } as never,
    });
  select('btc');
  dispatch(setLastUsedFeeLevel(level));
  select('ltc');
  expect(dispatch(getLastUsedFeeLevel())).toBeUndefined();
  // Back at btc, the fee shows that selecting another coin didn't touch it.
  select('btc');
  expect(dispatch(getLastUsedFeeLevel())).toEqual(level);
  // Without an argument the stored fee is forgotten.
  dispatch(setLastUsedFeeLevel());
  expect(dispatch(getLastUsedFeeLevel())).toBeUndefined();
});

test('through Tor the servers of the user stay, and ours are reached at their onion addresses', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const servers: Record<string, string[]> = {
    ltc: ['https://ltc1.tallymoor.example', 'https://elsewhere.example'],
    btc: ['https://btc1.tallymoor.example'],
    eth: ['https://elsewhere.example'],
  };
  const { dispatch, getState } = createTestStore({
    getCoinInfo: ({ coin }) =>
      servers[coin]
        ? success({ shortcut: coin.toUpperCase(), veskar: { type: 'tallymoor', url: servers[coin] } })
        : success({ shortcut: coin, veskar: null }),
  });
  const own = { coin: 'btc', url: 'https://my.example' };
  // Because btc now has a server of the user's, none of the backend's servers for it are expected
  // below.
  dispatch(addTallymoorUrl(own));
  dispatch({ type: '@orvel/tor-status', payload: true });
  await dispatch(enableTorBackends());
  // The second run must not add the same servers again.
  await dispatch(enableTorBackends());
  // One ltc server changes to its onion form and the foreign one keeps its address, yet both carry
  // the tor mark. The user's own has no such mark and outlasts the clearing below.
  expect(getState().wallet.settings.tallymoorUrls).toEqual([
    own,
    { coin: 'ltc', url: 'http://ltc1.tallymoor.onion/', tor: true },
    { coin: 'ltc', url: 'https://elsewhere.example', tor: true },
  ]);

  // Tor ends while the core is asked.
  const late = dispatch(enableTorBackends());
  dispatch({ type: '@orvel/tor-status', payload: false });
  dispatch(disableTorBackends());
  // What the late answer brings must not be added once Tor is off.
  await late;
  expect(getState().wallet.settings.tallymoorUrls).toEqual([own]);
  warn.mockRestore();
});
