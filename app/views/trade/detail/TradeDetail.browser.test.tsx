/*
 * Renders the exchange detail page over a store with a single trade and checks what its status
 * offers and where that leads. The show helper builds the trade, so a test names just what matters
 * to it: the status, the fee or the owner's descriptor.
 */
import { expect, test, vi } from 'vitest';
import type { CoinmarketTrade } from '../../../state/wallet/CoinmarketState.ts';
import { createAccount } from '../../../testing/records.ts';
import { renderScreen } from '../../../testing/renderScreen.tsx';
import { showAccount } from '../../../testing/showAccount.ts';
import { getAccountParams } from '../../../utils/trade/tradeAssets.ts';
import { CoinmarketExchangeDetailPage } from './TradeDetail.tsx';

const account = createAccount();
/**
 * Only statusUrl has a placeholder for the order's id, so the address that gets opened tells which
 * of the two links was used.
 */
const provider = {
  name: 'p',
  companyName: 'Provider',
  statusUrl: 'https://p.example/{{orderId}}',
  kycUrl: 'https://p.example',
};

interface Options {
  descriptor?: string;
  fee?: CoinmarketTrade['fee'];
}

const show = (status: string, { descriptor = account.descriptor, fee }: Options = {}) => {
  const data = {
    status,
    exchange: 'p',
    orderId: 'a/b',
    send: 'BTC',
    sendStringAmount: '0.5',
    receive: 'ETH',
    receiveStringAmount: '9',
  };
  const trade: CoinmarketTrade = {
    tradeType: 'exchange',
    key: 'a/b',
    date: '',
    data,
    account: { ...getAccountParams(account), descriptor },
    fee,
  };
  // transactionId has to equal the trade's key for the page to find it, and the provider is looked
  // up under p, the name in data.exchange.
  const exchange = { transactionId: trade.key, exchangeInfo: { providerInfos: { p: provider } } };
  return renderScreen(
    <CoinmarketExchangeDetailPage />,
    showAccount(account, { wallet: { coinmarket: { trades: [trade], exchange } } }),
  );
};

test.each([
  ['KYC', 'Go to provider support'],
  ['ERROR', "Open partner's support site"],
])("a trade in %s leads to the provider's page about it", async (status, name) => {
  // The stub keeps a real window from opening and records the address.
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const { getByRole, picture } = await show(status);
  await getByRole('link', { name }).click();
  // The slash in the id a/b must arrive as %2F, or it would split the path.
  expect(open.mock.lastCall?.[0]).toBe('https://p.example/a%2Fb');
  await picture(`trade-${status.toLowerCase()}`);
});

test('an order that has become ready says that it waits, and leads to its payment', async () => {
  const { getByRole, picture } = await show('CONFIRM', { fee: {} });
  await expect.element(getByRole('button', { name: 'Continue transaction' })).toBeVisible();
  await picture('trade-unpaid');
});

test("another wallet's trade isn't shown", async () => {
  const { store } = await show('SUCCESS', { descriptor: 'hidden' });
  await expect.poll(() => store.getState().router.route?.name).toBe('wallet-coinmarket-exchange');
});
