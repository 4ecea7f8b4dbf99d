/*
 * Drives whole purchases through a running application against simulated services. The first test
 * meets a service fault at several steps and gets on by the page's own buttons; the second has
 * passphrase prompts in the way of its returns. Each test starts its own app, which afterEach
 * stops, and ends by checking that no errors were collected.
 */
import { afterEach, expect, test } from 'vitest';
import { checkPage } from '../../../scripts/e2e/checkPage.ts';
import { driveTrade } from '../../../scripts/e2e/driveTrade.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
afterEach(() => app.stop());

test('buying: past a failing partner, to the coins in the account and the trade in its history', async () => {
  app = await startApp();
  const { byId, press, open, takeOffer, follow, lastOrder } = driveTrade(app);
  // A fault has to be set before the step that sends the request. Here the first load of the
  // providers gets junk, and the retry gets a proper list.
  await app.world.services.fault({ path: '/api/buy/list', fault: 'junk' });
  await open('buy');
  await app.see("the providers couldn't be loaded");
  await checkPage(app, 'trade-failed');
  await press('Try again');

  // 5 is below the minimum of 20 USD, and 250 then passes.
  await byId('@trade/fiatInput').fill('5');
  await byId('@trade/show-offers').click();
  await app.see('Minimum is 20 USD');
  await byId('@trade/fiatInput').fill('250');
  await checkPage(app, 'trade-buy-form');
  await app.world.services.fault({ path: '/api/buy/quotes', fault: 'reset' });
  await byId('@trade/show-offers').click();
  await app.see('due to connectivity issues');
  await checkPage(app, 'trade-no-offers');
  await press('Refresh offers');
  await app.see('More offers available');
  await checkPage(app, 'trade-buy-offers');

  await takeOffer('larkpay', 'trade-terms');
  await press('Confirm on Vexlon');
  await app.see('Confirmed on Vexlon');
  await checkPage(app, 'trade-buy-address');
  await app.world.services.fault({ path: '/api/buy/trade', fault: 'lost' });
  await press('Finish transaction');
  await app.see('No response from the server');
  // The same button must work again after an attempt that got no answer.
  await press('Finish transaction');
  await app.see('Waiting for your payment');
  await checkPage(app, 'trade-buy-waiting');

  await (await follow()).getByRole('button', { name: 'Pay' }).click();
  await app.see('Your transaction was approved');
  await checkPage(app, 'trade-buy-success');
  await press('Back to Account');
  await app.see('Buy again');
  await checkPage(app, 'trade-history');

  // The trade has to outlive a restart, so its history can't rest on memory alone.
  await app.restart();
  await open('buy');
  await byId('@trade/history/buy').getByText('Approved').waitFor();
  await byId('@account-menu/btc/normal/0').click();
  await byId('@trade/history/buy').waitFor({ state: 'detached' });
  await app.see((await lastOrder()).payout!.amount);
  expect(app.errors).toEqual([]);
});

test('buying after a login, with returns that meet the passphrase prompt', async () => {
  app = await startApp({ devices: [{ passphrase: true }] });
  const { byId, press, open, takeOffer, follow, mineUntil } = driveTrade(app);
  // Needed three times: after the start and after each of the two returns from a provider's page.
  const openWallet = () => byId('@passphrase-type/standard').click();
  await openWallet();
  await open('buy');
  await byId('@trade/cryptoInput').fill('0.01');
  await byId('@trade/show-offers').click();
  await takeOffer('mintgate');
  await (await follow()).getByRole('button').click();

  await openWallet();
  // The first visit to the provider was just the login, so the offer is taken once more.
  await takeOffer('mintgate');
  await press('Confirm on Vexlon');
  // Somebody pays to the confirmed address, which stays the trade's all the same.
  await app.see('Confirmed on Vexlon');
  await app.world.pay('btc', (await byId('@trade/address/input').textContent())!.match(/bc1\w{39}/)![0]);
  await mineUntil('btc', '• 0.025 BTC');
  await press('Finish transaction');
  const payment = await follow();
  // The app leaves the trade before it is paid, so the return has to find the way back to it.
  await byId('@trade/back').click();
  await payment.getByRole('button', { name: 'Pay' }).click();

  await openWallet();
  await app.see('Your transaction was approved');
  expect(app.errors).toEqual([]);
});
