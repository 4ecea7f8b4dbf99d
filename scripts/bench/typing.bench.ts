import { RECEIVERS } from '@orvel/simulator';
import { startMeasuring } from './startMeasuring.ts';

/** The longest that the send form holds the page, with 6,000 unspent outputs and with 500 recipients. */
const { app, page, measure, find } = await startMeasuring({ scene: 'large' });

// Playwright's own search through 500 rows would hold the page longer than the form does.
const see = (selector: string) =>
  page.waitForFunction((css) => !!document.querySelector(css), selector, { polling: 20 });
const composed = () => see('[data-test="@send/review-button"]:enabled');

/** With pauses that are long enough for composing. */
const type = async (text: string) => {
  await page.keyboard.press('Control+a');
  await page.keyboard.type(text, { delay: 600 });
  await composed();
};

try {
  await find('@orvel/menu/wallet-index').click();
  await find('@account-menu/xrp/normal/0').waitFor();
  await find('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
  await find('@wallet/menu/wallet-send').click();
  await find('outputs[0].address').fill(RECEIVERS.btc);
  await find('outputs[0].amount').focus();
  await page.waitForTimeout(5000);
  // Each time includes the form's pause of 300 ms after a change.
  await measure('composing, 6,000 unspent outputs', async () => {
    await find('outputs[0].amount').fill('0.5');
    await composed();
  });
  // Together they are too large for one transaction, which is known once they are composed.
  await measure('composing, all of them spent', async () => {
    await find('outputs[0].setMax').click();
    await see('[data-test="outputs[0].amount"][aria-invalid]');
  });
  await find('outputs[0].amount').focus();
  await measure('typing, 6,000 unspent outputs', () => type('0.012345'));

  await find('@send/header-dropdown').click();
  await page.getByText('Import recipients').click();
  const buffer = Buffer.from(`${RECEIVERS.btc},0.0001,BTC\n`.repeat(500));
  await measure('importing 500 recipients', async () => {
    await find('@dropzone/input').setInputFiles({ name: 'payments.csv', mimeType: 'text/csv', buffer });
    await see('[data-test="outputs[499].amount"]');
    await composed();
  });
  await find('outputs[1].amount').focus();
  await page.waitForTimeout(3000);
  await measure('typing, with 500 recipients too', () => type('0.012345'));
} finally {
  await app.stop();
}
