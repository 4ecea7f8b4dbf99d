/*
 * Drives a started app through two sales and a spend in a simulated world, then checks the pages,
 * the requests received and the payments made. The tests share `app`, which each assigns first and
 * `afterEach` stops, so they can't run at the same time. Both sales restart the app midway and
 * expect the trade to be found again.
 */
import { SCENE_ACCOUNTS } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { checkPage } from '../../../scripts/e2e/checkPage.ts';
import { driveTrade, PATIENCE } from '../../../scripts/e2e/driveTrade.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
afterEach(() => app.stop());

test('selling: a bank account, the chosen fee, and a restart right after the broadcast', async () => {
  app = await startApp();
  const { byId, press, open, takeOffer, follow, mineUntil, lastOrder } = driveTrade(app);
  await open('sell');
  await press('All');
  // The full amount arrives some time after the click. Waiting for it keeps it from landing on top
  // of the 0.01 typed next.
  await expect.poll(() => byId('@trade/cryptoInput').inputValue(), PATIENCE).toMatch(/^0\.\d+$/);
  await byId('@trade/cryptoInput').fill('0.01');
  await byId('select-bar/custom').click();
  // The same rate is looked for in the review dialog later, as 17 sat/B.
  await app.page.locator('[name=feePerUnit]').fill('17');
  await byId('@send/fee').getByText('BTC').waitFor();
  await checkPage(app, 'trade-sell-form');
  await byId('@trade/show-offers').click();
  await app.see('Register');
  await checkPage(app, 'trade-sell-offers');
  // Taken twice: the first time leads to the provider's page, and after the button there is
  // clicked the offer is ready to be taken for good.
  await takeOffer('larkpay');
  await (await follow()).getByRole('button').click();

  await byId('@trade/offer/larkpay').getByText('Get this Offer').waitFor();
  await takeOffer('larkpay');
  await app.see('Robin Example');
  await checkPage(app, 'trade-sell-bank');
  await press('Proceed');
  await byId('@trade/pay').waitFor();
  // The address comes from the provider's order and is then looked for on the page, so the two
  // must agree.
  const { address } = (await lastOrder()).deposit!;
  await app.see(address);
  await checkPage(app, 'trade-sell-send');

  await app.world.services.fault({ path: '/api/sell/fiat/confirm', fault: 'silence' });
  // A double click must still lead to one payment, which the check of the order's payments proves
  // at the end.
  await byId('@trade/pay').dblclick();
  await byId('@send/review').getByText('17 sat/B').waitFor();
  await byId('@modal/send').click();
  await app.see('Trade in progress');
  await checkPage(app, 'trade-sell-pending');
  await app.restart();

  await open('sell');
  await press('View details');
  await mineUntil('btc', 'Trade success');
  await checkPage(app, 'trade-sell-success');
  // The confirmation is sent twice, the first one having met the fault, while the payment is made
  // once.
  expect(await app.world.services.requests('/api/sell/fiat/confirm')).toHaveLength(2);
  // 0.01 BTC is 1,000,000 satoshi. `toMatchObject` also compares the length of arrays, so a second
  // payment would fail here.
  expect((await lastOrder()).payments).toMatchObject([{ amount: '1000000' }]);
  expect(app.errors).toEqual([]);
});

test('a sale is kept when the program is killed while the backend has yet to answer', async () => {
  app = await startApp();
  const { byId, press, open, takeOffer, pay, mineUntil, lastOrder } = driveTrade(app);
  await app.world.partner.register(SCENE_ACCOUNTS.eth.descriptor);
  await open('sell', 'eth');
  await byId('@trade/cryptoInput').fill('0.1');
  await byId('@trade/show-offers').click();
  await takeOffer('larkpay');
  await press('Proceed');
  // The answer to the send is held back for 60 s, which leaves time to kill the app while it still
  // waits.
  await app.world.chain.control('eth', 'fault', { fault: 'delay', method: 'sendTransaction', ms: 60_000 });
  await pay();
  // The kill must come after the payment has reached the provider, or there would be no payment to
  // find again.
  await expect.poll(async () => (await lastOrder()).payments, PATIENCE).toHaveLength(1);
  await app.restart('SIGKILL');
  // Nothing has been confirmed at this point, so the trade found below rests on what was saved
  // before the backend answered.
  expect(await app.world.services.requests('/api/sell/fiat/confirm')).toEqual([]);

  await open('sell', 'eth');
  await press('View details');
  await mineUntil('eth', 'Trade success');
  expect((await lastOrder()).payments).toHaveLength(1);
});

test('spending: the page that listens is kept, and a checkout is paid', async () => {
  app = await startApp();
  const { byId, press, open, follow, lastOrder } = driveTrade(app);
  await open('spend', 'eth');
  await press('Go to partner site');
  const shop = (await follow()).frameLocator('iframe');
  await checkPage(app, 'trade-spend');
  await press('Dashboard');
  await app.see('do not leave this tab');
  await checkPage(app, 'trade-leave');
  await press('Stay in Spend');
  await app.see('Go to partner site');

  // The purchase is made on the partner page opened before the visit to the dashboard, so the app
  // must still be listening to it.
  await shop.getByRole('button', { name: /Books/ }).click();
  await byId('@modal/send').click();
  await byId('@trade/history/spend').getByText('Finished').waitFor();
  await expect
    .poll(lastOrder, PATIENCE)
    .toMatchObject({ status: 'SUCCESS', deposit: { ticker: 'ETH' }, payments: [{}] });
  await byId('@trade/tab/wallet-coinmarket-buy').click();
  await byId('@trade/fiatInput').fill('100');
  expect(app.errors).toEqual([]);
});
