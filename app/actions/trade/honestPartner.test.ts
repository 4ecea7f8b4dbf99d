/*
 * Runs whole trades against a simulated partner and chain, to see that a wallet pays once and
 * shows the right state however the partner behaves. The tests share one `trader`: `behave` sets
 * the partner's manners and `fault` bends single answers, and the tests undo them where that
 * matters for what follows. Two tests put a reopened wallet in the place of `trader`, so each test
 * reads it anew at its start. Most checks are made on the partner's own orders and payments or on
 * the stored trades.
 */
import type { PartnerManners } from '@orvel/simulator';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { createTrader, startTrader } from '../../testing/startTrader.ts';
import { reopenWallet } from '../../testing/startWallet.ts';
import { useDatabases } from '../../testing/useDatabases.ts';
import { getAccountParams, getUnusedAddressFromAccount } from '../../utils/trade/tradeAssets.ts';
import { selectOpenOrder, selectShownTrade, selectTrade } from '../../utils/trade/tradeSelectors.ts';
import { isTxPending } from '../../utils/transaction/txStatus.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { goto } from '../router/goto.ts';
import { goToPayment } from './buyActions.ts';
import { confirmTrade, watchApproval } from './exchangeActions.ts';
import { keepOrder, resumeOrder } from './openOrders.ts';
import { watchTrade } from './watchTrade.ts';

/**
 * Not a constant, because a test that starts the wallet anew stores the new trader here for the
 * tests after it.
 */
let trader: Awaited<ReturnType<typeof startTrader>>;
beforeAll(async () => {
  useDatabases();
  trader = await startTrader({ database: 'honest' });
  await trader.discover();
  for (const symbol of ['btc', 'eth'] as const)
    await trader.world.partner.register(trader.account(symbol).descriptor);
});
// The variable is read when this runs, so it stops the trader that the last reopening has left.
afterAll(() => trader.stop());

test("an approval isn't asked for again until the partner sees it mined, not even by a new order", async () => {
  const { world, openSwap, pay, until, transactions, dispatch } = trader;
  const { account, order } = await openSwap();
  const { approvalSendTxHash } = await pay('exchange', account, order);
  // The state that a second order has to show: still waiting, and for the very same transaction.
  // Another hash here would mean that a second approval had been sent.
  const pending = { status: 'APPROVAL_PENDING', approvalSendTxHash };
  await until(() => transactions('eth').some(({ txid }) => txid === approvalSendTxHash));
  expect((await openSwap()).order).toMatchObject(pending);
  await world.mine('eth');
  await until(() => transactions('eth').every((tx) => !isTxPending(tx)));
  // The pending status and the hash are laid over the first order, so that the partner is asked
  // about the approval that was really sent.
  const watch = async () => (await dispatch(watchApproval(account, { ...order, ...pending }, 0))).status;
  expect(await watch()).toBe('CONFIRM');
  // One of the partner's nodes is behind, and knows of nothing that is allowed.
  expect((await openSwap()).order).toMatchObject(pending);
  // The wait for an approval isn't endless: ten blocks on, a new order asks for one again. The
  // result is polled, as it need not be there at the first try.
  for (let blocks = 0; blocks < 10; blocks++) await world.mine('eth');
  await expect.poll(async () => (await openSwap()).order.status).toBe('APPROVAL_REQ');
});

// The order has an allowance of 500, which is then set to zero. As long as that revocation has no
// block, a partner could still see the old allowance and call the swap ready.
test("a swap isn't offered while the revocation before it waits for its block", async () => {
  const { world, dispatch, openSwap, pay, until, transactions } = trader;
  await world.partner.behave({ statuses: 'repeated' });
  const { account, order, confirm } = await openSwap();
  await world.partner.allow(account.descriptor, 'USDT20', '500');
  const revocation = await pay('exchange', account, await confirm({ ...order, approvalType: 'ZERO' }));
  const watch = async () => (await dispatch(watchApproval(account, revocation, 0))).status;
  // Asked twice before the block, as one answer could be right by chance while the statuses are
  // repeated.
  expect([await watch(), await watch()]).not.toContain('CONFIRM');
  await world.mine('eth');
  await until(() => transactions('eth').every((tx) => !isTxPending(tx)));
  const set = { status: 'CONFIRM' };
  // The same CONFIRM is now put into the partner's mouth. It gets through, which shows that the
  // refusals above came from the waiting revocation and not from the status itself.
  await world.services.fault({ path: '/api/exchange/watch', fault: 'wrong', set });
  expect(await watch()).toBe('CONFIRM');
  await world.services.heal();
  // With true answers again, the allowance turns out to be gone, and the swap needs a new
  // approval.
  await expect.poll(watch).toBe('APPROVAL_REQ');
  await world.partner.behave({});
});

test("a provider's page leads back to its own purchase, also when an offer was taken twice", async () => {
  const { dispatch, getState, takeOffer, submitPage, account, world } = trader;
  const request = { wantCrypto: false, fiatCurrency: 'USD', receiveCurrency: 'BTC', fiatStringAmount: '90' };
  const buyer = account('btc');
  const offer = await takeOffer('buy', buyer, 'mintgate', request);
  const { address = '' } = getUnusedAddressFromAccount(buyer);
  dispatch({ type: '@coinmarket-buy/verify_address', addressVerified: address });
  // Gives the key of the newest record. It relies on a new purchase being added at the end of the
  // list.
  const buy = async () => {
    await dispatch(goToPayment(buyer, offer, address));
    return getState().wallet.coinmarket.trades.at(-1)!.key;
  };
  // The provider need not repeat the id that it was sent.
  const set = { 'trade.originalPaymentId': null };
  await world.services.fault({ path: '/api/buy/trade', fault: 'wrong', set });
  // The elements are awaited in turn, so the first purchase is stored before the second begins,
  // and each call reads its own key.
  const purchases = [await buy(), await buy()];
  // The page that was opened last is paid first.
  for (const key of purchases.toReversed()) {
    await submitPage();
    expect(selectShownTrade(getState(), 'buy')?.key).toBe(key);
  }
});

// The partner asks for the login up to nine times over, which leaves time for the user to go to
// another page in between.
test('a login that is asked for again is not opened once the user has gone elsewhere', async () => {
  const { dispatch, takeOffer, account, world } = trader;
  const request = { wantCrypto: false, fiatCurrency: 'USD', receiveCurrency: 'BTC', fiatStringAmount: '90' };
  const buyer = account('btc');
  const offer = await takeOffer('buy', buyer, 'mintgate', request);
  const { address = '' } = getUnusedAddressFromAccount(buyer);
  dispatch({ type: '@coinmarket-buy/verify_address', addressVerified: address });
  await world.partner.behave({ logins: 9 });
  const open = vi.spyOn(globalThis, 'open');
  onTestFinished(() => void open.mockRestore());
  // Not awaited here: the way to the payment has to be still under way when the next line changes
  // the page. Its end is awaited afterwards, so that a late call of `open` would be counted.
  const isGoing = dispatch(goToPayment(buyer, offer, address));
  await dispatch(goto('wallet-send', getAccountParams(buyer)));
  await isGoing;
  expect(open).not.toHaveBeenCalled();
  await world.partner.behave({});
});

// Each road is tried with an order that has expired before it is paid, and with one that expires
// during the signature.
test.each([
  ['exchange', false],
  ['sell', false],
  ['exchange', true],
  ['sell', true],
] as const)('%s: an order that has expired, while the device asks: %s, is not paid', async (road, isLate) => {
  const { world, roads, account, host } = trader;
  const expire = () => world.partner.behave({ expires: true });
  if (isLate) {
    // Bound before the spy is set, since the mocked method would otherwise call itself.
    const sign = host.connect.signTransaction.bind(host.connect);
    const asked = vi.spyOn(host.connect, 'signTransaction');
    onTestFinished(() => void asked.mockRestore());
    // The order ends at the moment the signature is asked for, and the device still signs. The
    // refusal therefore has to come after signing and before the payment leaves.
    asked.mockImplementation((params) => expire().then(() => sign(params)));
  } else await expire();
  await expect(roads[road](account('btc'))).rejects.toThrow('The order has expired');
  await world.partner.behave({});
  // The partner's side counts: its newest order has ended in an error and has received nothing.
  expect((await world.partner.orders()).at(-1)).toMatchObject({ status: 'ERROR', payments: [] });
});

test.each<PartnerManners>([
  { blank: 'null' },
  { blank: 'empty', numbers: true },
  { decimals: 5, isTerse: true, isSlow: true },
  { keeps: true, texts: true, statuses: 'repeated' },
  { statuses: 'disordered', delay: 150 },
  { statuses: 'skipped', logins: 3 },
])('a partner with %j is paid once for each trade, and all of them end well', async (manners) => {
  const { world, roads, finish } = trader;
  await world.partner.behave(manners);
  for (const road of Object.values(roads)) {
    // `finish` takes what the road has returned and brings that trade to its end, so one road is
    // over before the next begins.
    const { kind, payments } = await finish(await road());
    // In a purchase the user receives the coins, so no payment from the wallet is expected; each
    // other kind has exactly one. The second argument of `expect` names the kind in a failure.
    expect(payments, kind).toHaveLength(kind === 'buy' ? 0 : 1);
  }
});

test('a sale whose payment never left is paid from its own page', async () => {
  const { world, roads, account, dispatch, getState, pay, until, finish } = trader;
  await world.partner.behave({});
  // The connection is closed when the payment is sent, up to 20 times, so that repeated attempts
  // fail as well.
  await world.chain.control('btc', 'fault', { fault: 'close', method: 'sendTransaction', times: 20 });
  const key = await roads.sell();
  // Taken before the spy, which would otherwise call itself. The clock then stands still at
  // 600,000 ms, or ten minutes, later, when the wallet gives the payment up and marks the trade
  // unpaid.
  const now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now + 600_000);
  onTestFinished(() => void vi.restoreAllMocks());
  await dispatch(refreshAccount(account('btc')));
  await until((state) => selectTrade(state, key)?.isUnpaid);
  await world.chain.control('btc', 'heal');

  // The chain works again, and the order is opened from its stored record. The payment below uses
  // the data of the opened order, not the older record.
  await dispatch(resumeOrder(account('btc'), selectTrade(getState(), key)!));
  await pay('sell', account('btc'), selectOpenOrder(getState(), 'sell')!.data);
  expect((await finish(key)).payments).toHaveLength(1);
});

test("a checkout that the shop posts again after a new start isn't paid again, but the next day's is", async () => {
  const { world, roads, surroundings } = trader;
  await world.partner.behave({});
  await roads.spend(undefined, 'Coffee 7');
  // The new wallet has to know the checkout from what was stored, as nothing else is carried over
  // in memory.
  trader = createTrader(await reopenWallet(trader), surroundings);
  await trader.discover();
  // The repeated checkout gets another payment id, so it can't be recognised by its order number.
  const set = { paymentId: 'another' };
  await world.services.fault({ path: '/api/sell/voucher/trade', fault: 'wrong', set });
  await expect(trader.roads.spend(undefined, 'Coffee 7')).rejects.toThrow('Nothing comes of it');
  const now = Date.now();
  // 25 hours on, one more than a day. Now the same text counts as a new purchase and is paid under
  // the new id.
  vi.spyOn(Date, 'now').mockImplementation(() => now + 25 * 3_600_000);
  onTestFinished(() => void vi.restoreAllMocks());
  expect(await trader.roads.spend(undefined, 'Coffee 7')).toBe('another');
  await world.services.heal();
});

test("an order that isn't ready at once can still be paid after a new start", async () => {
  const { world, takeOffer, dispatch, account, surroundings } = trader;
  await world.partner.behave({ isSlow: true });
  const request = { send: 'BTC', receive: 'ETH', sendStringAmount: '0.002', dex: 'enable' } as const;
  const payer = account('btc');
  const offer = await takeOffer('exchange', payer, 'driftline', request);
  const receiveAddress = account('eth').descriptor;
  const order = await dispatch(confirmTrade(payer, { ...offer, receiveAddress }));
  // A slow partner has given no payable order yet, so it is kept under a key instead of being
  // paid.
  expect(order?.status).toBe('CREATING');
  const key = dispatch(keepOrder(payer, order!));

  trader = createTrader(await reopenWallet(trader), surroundings);
  await trader.discover();
  // Both the trade and the account come from the reopened wallet; those from before belong to the
  // old store.
  await trader.takeUp(selectTrade(trader.getState(), key)!, trader.account('btc'));
  // 0.002 BTC is 0.002 × 100,000,000 = 200,000 satoshi, paid once.
  expect((await trader.finish(key)).payments).toMatchObject([{ amount: '200000' }]);
});

test.each(['CREATING', 'CONVERTING'])(
  'an order that is in %s when it is taken up again stays on its page',
  async (status) => {
    const { world, takeOffer, dispatch, getState, account } = trader;
    await world.partner.behave({ isSlow: true });
    const request = { send: 'BTC', receive: 'ETH', sendStringAmount: '0.002', dex: 'enable' } as const;
    const payer = account('btc');
    const offer = await takeOffer('exchange', payer, 'driftline', request);
    const order = await dispatch(
      confirmTrade(payer, { ...offer, receiveAddress: account('eth').descriptor }),
    );
    const key = dispatch(keepOrder(payer, order!));
    await dispatch(watchTrade(key, 0));
    // Without an address to send to, the order can't be paid in either status.
    const set = { status, sendAddress: null };
    await world.services.fault({ path: '/api/exchange/trade', fault: 'wrong', set });
    await dispatch(resumeOrder(payer, selectTrade(getState(), key)!));
    // `resumeOrder` finds the order not payable, so it stores the new status and returns before it
    // opens the order for payment.
    expect(selectOpenOrder(getState(), 'exchange')).toBeUndefined();
    expect(selectTrade(getState(), key)?.data.status).toBe(status);
  },
);

test('an order that goes on under another number is still one trade', async () => {
  const { world, takeOffer, dispatch, getState, account, pay } = trader;
  await world.partner.behave({ isSlow: true });
  const request = { send: 'BTC', receive: 'ETH', sendStringAmount: '0.002', dex: 'enable' } as const;
  const payer = account('btc');
  const offer = await takeOffer('exchange', payer, 'driftline', request);
  const order = await dispatch(confirmTrade(payer, { ...offer, receiveAddress: account('eth').descriptor }));
  const key = dispatch(keepOrder(payer, order!));
  await dispatch(watchTrade(key, 0));
  // The partner answers the renewed request with a different number. `resumeOrder` puts the new
  // data into the old record, so the record keeps its key while its data names the new order.
  const set = { orderId: 'renamed' };
  await world.services.fault({ path: '/api/exchange/trade', fault: 'wrong', set });
  await dispatch(resumeOrder(payer, selectTrade(getState(), key)!));
  // Counted after the order was taken up and before it is paid, so a second record made by the
  // payment would show.
  const count = getState().wallet.coinmarket.trades.length;
  await pay('exchange', payer, selectOpenOrder(getState(), 'exchange')!.data);
  await world.services.heal();
  expect(getState().wallet.coinmarket.trades).toHaveLength(count);
  // Found by its first key, although its data now has the new number.
  expect(selectTrade(getState(), key)).toMatchObject({ txid: expect.any(String), data: set });
  expect(selectOpenOrder(getState(), 'exchange')).toBeUndefined();
});
