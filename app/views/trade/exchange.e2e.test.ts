/*
 * Drives exchanges from the form to the chain in a running application with simulated services.
 * The tests cover a coin sent to an address outside the wallet, a token swap that needs an
 * approval first, and an old approval that is revoked while the coins go to a new account.
 * Payments move on only when blocks are mined, so each pay is followed by mineUntil with the text
 * to wait for. Faults act on requests still to come and are set just before the step that should
 * meet them.
 */
import { SCENE_ACCOUNTS, TOKENS } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { checkPage } from '../../../scripts/e2e/checkPage.ts';
import { driveTrade, PATIENCE } from '../../../scripts/e2e/driveTrade.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

let app: StartedApp;
afterEach(() => app.stop());

test('exchanging XRP with a tag for a coin that the wallet does not know', async () => {
  app = await startApp();
  const { byId, press, open, choose, takeOffer, pay, mineUntil, lastOrder } = driveTrade(app);
  await open('exchange', 'xrp');
  await byId('@trade/cryptoInput').fill('300');
  await choose('@trade/receive', 'XMR');
  // The fee appears once the form has worked out a payment, so the page is checked in a settled
  // state.
  await byId('@send/fee').getByText('XRP').waitFor();
  await checkPage(app, 'trade-exchange-form');
  await byId('@trade/show-offers').click();
  await takeOffer('steadyswap');
  await app.page
    .getByRole('textbox', { name: 'Receiving address' })
    .fill('4AdUndXHHZ6cfufTMvppY6JwXNouMBzSkbLYfpAV5Usx');
  // Both ids are four characters long, but x isn't a hexadecimal digit: 0xab is refused and 0a1b
  // goes through.
  await app.page.getByRole('textbox', { name: 'Payment ID' }).fill('0xab');
  await app.see('Payment ID is invalid');
  await checkPage(app, 'trade-exchange-foreign');
  await app.page.getByRole('textbox', { name: 'Payment ID' }).fill('0a1b');

  // The first attempt fails on the way, and pressing the same button again has to bring the order
  // to its payment.
  await app.world.services.fault({ path: '/api/exchange/trade', fault: 'reset' });
  await press('Continue transaction');
  await app.see('No response from the server');
  await press('Continue transaction');
  await byId('@trade/pay').waitFor();
  await checkPage(app, 'trade-exchange-send');
  await pay();
  await mineUntil('xrp', 'Your transaction was successful');
  await checkPage(app, 'trade-exchange-success');

  // The offers are still a step back in the history.
  await app.page.goBack();
  // Taking the same offer again must show the finished trade and not begin another payment.
  await byId('@trade/offer/steadyswap').getByRole('button', { name: 'Get this deal' }).click();
  await app.see('Your transaction was successful');
  // 300 XRP with six decimals are 300000000 units. The array must match in length too, so a second
  // payment would fail the test.
  expect((await lastOrder()).payments).toMatchObject([{ amount: '300000000' }]);
  expect(app.errors).toEqual([]);
});

test('swapping a token: its approval, the slippage, the swap', async () => {
  app = await startApp();
  const { byId, press, open, choose, takeOffer, pay, mineUntil, lastOrder } = driveTrade(app);
  await open('exchange', 'eth');
  await byId('@trade/cryptoInput/unit/input').click();
  await app.page.getByRole('option', { name: 'USDT20' }).click();
  await byId('@trade/cryptoInput').fill('200');
  await choose('@trade/receive', 'DAI');
  await byId('@trade/show-offers').click();
  await app.see('Decentralized exchange offers');
  await checkPage(app, 'trade-exchange-offers');
  await takeOffer('poolside');
  await press('Confirm on Vexlon');
  await app.see('Confirmed on Vexlon');
  await checkPage(app, 'trade-exchange-address');
  await press('Continue transaction');

  await app.page.getByText('Infinite value').click();
  // Waits for the choice to take hold, so that the approval isn't paid for with the earlier one.
  await app.page.getByRole('radio', { name: /Infinite/, checked: true }).waitFor();
  // The contract is matched without regard to case, since an Ethereum address may be written with
  // mixed capitals.
  await app.see(new RegExp(TOKENS.USDT.contract, 'i'));
  await checkPage(app, 'trade-approval');
  // This pays for the approval alone; the swap is sent by the second pay further down.
  await pay();
  await app.see('Waiting for the blockchain');
  await checkPage(app, 'trade-approval-pending');
  // The partner is asked about the approval once it has been told of it.
  await expect
    .poll(() => app.world.services.requests('/api/exchange/watch').then(({ length }) => length), PATIENCE)
    .toBeGreaterThan(1);
  // The price moves on while the approval is mined, and the provider's record still tells of it.
  const set = { receiveStringAmount: '150', approvalType: 'INFINITE' };
  // The altered answer lowers the amount to receive to 150, which has to bring up the notice about
  // getting less before the swap can be sent.
  await app.world.services.fault({ path: '/api/exchange/trade', fault: 'wrong', set });
  await mineUntil('eth', 'You now get less than when you took the offer');
  await checkPage(app, 'trade-swap-price');

  await byId('@trade/slippage').click();
  await byId('select-bar/CUSTOM').click();
  // 60 is out of range and must block the payment; 2.5 is accepted and shown as the new slippage.
  await byId('CustomSlippage').fill('60');
  await app.see('Slippage must be in range');
  expect(await byId('@trade/pay').isDisabled()).toBe(true);
  await byId('CustomSlippage').fill('2.5');
  await byId('@trade/slippage').getByText('2.5%').waitFor();
  await checkPage(app, 'trade-swap');
  // The partner fails at the very moment of the swap, yet the trade must still end in SUCCESS.
  await app.world.services.fault({ path: '/api/exchange/trade', fault: 'error' });
  await pay();
  await mineUntil('eth', 'Your transaction was successful');
  // 200 USDT with six decimals are 200000000 units. The single entry also shows that the approval
  // isn't counted as a payment.
  await expect
    .poll(lastOrder, PATIENCE)
    .toMatchObject({ status: 'SUCCESS', payments: [{ amount: '200000000' }] });
  expect(app.errors).toEqual([]);
});

test('an earlier approval is revoked, and the coins are to go to a new account', async () => {
  app = await startApp();
  const { byId, press, open, choose, takeOffer, pay, mineUntil } = driveTrade(app);
  // The allowance must exist before the trade is made, so that the approval step finds the
  // contract approved.
  await app.world.partner.allow(SCENE_ACCOUNTS.eth.descriptor, 'DAI', '500');
  await open('exchange', 'eth');
  await byId('@trade/cryptoInput/unit/input').click();
  await app.page.getByRole('option', { name: 'DAI' }).click();
  await press('1/4');
  await choose('@trade/receive', 'ETH');
  await byId('@trade/show-offers').click();
  await takeOffer('poolside');
  await choose('@trade/receive-account', 'ADD_ORVEL');
  await app.page.getByRole('dialog').getByRole('button', { name: 'Add account' }).click();
  // The list can be opened again only after the dialog has gone, and it then offers the new
  // account.
  await app.page.getByRole('dialog').waitFor({ state: 'detached' });
  await byId('@trade/receive-account/input').click();
  await app.page.getByRole('option', { name: /Ethereum #2/ }).click();
  await press('Confirm on Vexlon');
  await press('Continue transaction');

  await app.see('Contract already approved');
  await app.page.getByText('Revoke previous approval').click();
  await pay();
  // After the revocation is mined, the page is back at choosing an approval and doesn't go on to
  // the swap.
  await mineUntil('eth', 'Necessary value of');
  const asked = await app.world.services.requests('/api/exchange/trade');
  // A set of size one means that all requests named the same receiver; a request without an
  // address would add undefined as a second member. The next check rules out the sending account.
  const receivers = new Set(asked.map(({ body }) => JSON.parse(body).receiveAddress));
  expect(receivers.size).toBe(1);
  expect(receivers).not.toContain(SCENE_ACCOUNTS.eth.descriptor);
  expect(app.errors).toEqual([]);
});
