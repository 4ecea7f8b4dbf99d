/*
 * Checks that the way back from a provider's page ends at the right purchase. The first test
 * follows the return link that openPaymentGateway builds back to the stored trade, and the second
 * feeds paths to the listener that listenToReturns registers.
 */
import { expect, test, vi } from 'vitest';
import type { DesktopApi } from '../../services/DesktopApi.ts';
import { SwapryAPI } from '../../services/SwapryAPI.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { readReturnPath } from '../../utils/trade/returnPath.ts';
import { selectShownTrade } from '../../utils/trade/tradeSelectors.ts';
import { openPaymentGateway } from './buyActions.ts';
import { listenToReturns } from './providerPages.ts';
import { createTrade, updateTrade } from './tradeActions.ts';

test('a purchase that an earlier release has stored under a number is paid, and returned to', async () => {
  const account = createAccount();
  const partner = new SwapryAPI();
  // An answer without a form ends openPaymentGateway with an error message, after the return link
  // was handed over. Only that link matters here.
  const ask = vi.spyOn(partner, 'getBuyTradeForm').mockResolvedValue({ error: 'closed' });
  const desktop = { getHttpReceiverAddress: async () => 'http://127.0.0.1' } as unknown as DesktopApi;
  const state = createState({
    wallet: { accounts: [account], selectedAccount: { status: 'loaded', account } },
  });
  const { dispatch, getState } = createTestStore({}, { state, services: { partner, desktop } });
  // The cast puts a number where the type wants a string, as in the old records.
  const key = 7 as unknown as string;
  const purchase = { ...createTrade([], 'buy', { paymentId: '7' }, account), key };
  dispatch(updateTrade(purchase));
  await dispatch(openPaymentGateway(account, purchase));
  const path = new URL(ask.mock.calls[0]![0].returnUrl).searchParams.get('p')!;
  const { paymentId: transactionId } = readReturnPath(path.replace('/coinmarket-redirect/', '')) as {
    paymentId: string;
  };
  dispatch({ type: '@coinmarket-buy/save_transaction_detail_id', transactionId });
  // The link can carry only the text '7', yet the trade has to be found, with its key still the
  // number 7.
  expect(selectShownTrade(getState(), 'buy')?.key).toBe(key);
});

test('a return that finds the page of another purchase shows its own', () => {
  const account = createAccount();
  // Holds the listener that is registered at the moment, so the test can play the desktop's part.
  // Removing the listeners puts an empty function back.
  let hear = (_path: string) => {};
  const desktop = {
    on: (_: string, listener: typeof hear) => {
      hear = listener;
    },
    removeAllListeners: () => {
      hear = () => {};
    },
  } as unknown as DesktopApi;
  const state = createState({
    wallet: { accounts: [account], selectedAccount: { status: 'loaded', account } },
  });
  const { dispatch, getState } = createTestStore({}, { state, services: { desktop } });
  const stop = dispatch(listenToReturns());
  hear('detail/btc/normal/0/a');
  stop();
  // After the stop this path must go unheard, so the id stays 'a'.
  hear('detail/btc/normal/0/b');
  expect(getState().wallet.coinmarket.buy.transactionId).toBe('a');
});
