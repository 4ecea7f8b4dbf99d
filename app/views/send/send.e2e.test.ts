/*
 * Drives the whole app through sending, against a simulated device and chain. Each test starts its
 * own app, fills the form, goes through the review and checks the result on the page or on the
 * chain. The helpers share `app`, so a test must assign it before it calls them. Three tests start
 * the device with `auto: false` and answer its questions themselves; the last one signs without a
 * press.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { hexToBytes } from '@noble/hashes/utils.js';
import { RECEIVERS } from '@orvel/simulator';
import { Transaction } from '@scure/btc-signer';
import type { Locator } from 'playwright';
import encodeQR from 'qr';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { countStored } from '../../../scripts/e2e/pageStore.ts';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

const OTHER = '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2';

let app: StartedApp;
afterEach(async () => {
  const { errors } = app;
  // Stopped before the errors are compared, so that a failing expectation does not leave the app
  // running.
  await app.stop();
  expect(errors).toEqual([]);
});

const byId = (id: string | RegExp) => app.page.getByTestId(id);
/**
 * The ids are those of `getTestId`: the field `outputs.0.address` is found as
 * `outputs[0].address`.
 */
const field = (name: string, index = 0) => byId(`outputs[${index}].${name}`);
/**
 * Without `exact`, Playwright also accepts names that merely contain the text.
 */
const button = (name: string) => app.page.getByRole('button', { name, exact: true });
const review = () => byId('@send/review');

const openForm = async (symbol: string) => {
  await byId('@orvel/menu/wallet-index').click();
  await byId(`@account-menu/${symbol}/normal/0`).click();
  await byId('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
  await byId('@wallet/menu/wallet-send').click();
  await field('address').waitFor();
};

const menu = async (item: string) => {
  await byId('@send/header-dropdown').click();
  await app.page.getByText(item).click();
};

/** Each question of the device, and the row that is lit meanwhile, show the same. */
const confirm = async (name: string, steps: (string | [device: string, row: string])[]) => {
  for (const [i, step] of steps.entries()) {
    // A single string is expected in both places. A pair is for texts that differ, such as the
    // amount of a token, which the device shows without its decimal point.
    const [onDevice, inRow] = typeof step === 'string' ? [step, step] : step;
    await expect.poll(async () => (await app.device.state()).screen.join(' ')).toContain(onDevice);
    await review().locator('[data-state=active]').filter({ hasText: inRow }).waitFor();
    await app.picture(`${name}-${i + 1}`);
    // The device shows its question a moment before it takes an answer.
    await expect.poll(async () => (await app.device.state()).waits).toBe('press');
    await app.device.control('press');
  }
  // The review enables its buttons once the transaction is signed, so this waits for the
  // signature. It also fails if the device asks more than `steps` names, as the button then stays
  // disabled.
  await review()
    .getByRole('button', { disabled: false, name: /^(Send|Replace|Copy)/ })
    .waitFor();
  await app.picture(`${name}-signed`);
};

/**
 * Moves the focus with Tab alone, which proves that the target can be reached by keyboard. The
 * focus is looked at before each press, so a target that has it already costs none.
 */
const tabTo = async (target: Locator) => {
  await target.waitFor();
  // The limit makes an unreachable target fail with its name in the error, where an open loop
  // would run into the test's timeout.
  for (let presses = 0; presses < 80; presses++) {
    if (await target.evaluate((element) => element === document.activeElement)) return;
    await app.page.keyboard.press('Tab');
  }
  throw new Error(`Tab never reaches ${target}`);
};

test('a payment to two is made by keyboard alone, bumped, and mined', async () => {
  app = await startApp({ devices: [{ auto: false }] });
  const { keyboard } = app.page;
  const press = async (target: Locator) => {
    await tabTo(target);
    await keyboard.press('Enter');
  };
  const type = async (target: Locator, text: string) => {
    await tabTo(target);
    await keyboard.type(text);
  };
  await press(byId('@orvel/menu/wallet-index'));
  await byId('@account-menu/xrp/normal/0').waitFor();
  await byId('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
  // Empties the list of pending transactions, so that `pending[0]` further down is this test's own
  // payment.
  await app.world.mine('btc');
  await press(byId('@wallet/menu/wallet-send'));
  await type(field('address'), RECEIVERS.btc);
  await type(field('amount'), '0.002');
  await press(byId('add-output'));
  await type(field('address', 1), OTHER);
  await type(field('amount', 1), '0.00123456');
  // Matches the button only while it is enabled, so waiting for it means waiting until the form is
  // ready for review.
  const start = byId('@send/review-button').and(app.page.locator(':enabled'));
  await start.waitFor();
  await app.picture('send-form');

  // The first review is cancelled and a second one started, which shows that the form keeps its
  // content.
  await press(start);
  await review().waitFor();
  await press(button('Cancel'));
  await review().waitFor({ state: 'detached' });

  await press(start);
  // The recipient entered second is asked about first: the rows follow the transaction and not the
  // form.
  await confirm('send-review', [OTHER, RECEIVERS.btc, 'Fee']);
  await press(button('Details'));
  await app.picture('send-review-details');
  await press(byId('@modal/send'));
  // The sum of both amounts, 0.002 + 0.00123456, without the fee.
  await app.see('0.00323456 BTC sent from');

  await byId('@transaction/bump-fee').click();
  await byId('@send/replace-tx-button').and(app.page.locator(':enabled')).waitFor();
  await app.picture('send-bump');
  const { pending } = await app.world.chain.state('btc');
  await byId('@send/replace-tx-button').click();
  // A replacement asks about the id of the old transaction and the rise of the fee, but not about
  // the recipients again.
  await confirm('send-bump-review', [pending[0]!, ['Increase your fee by', 'Increase fee by']]);
  await byId('@modal/send').click();
  await review().waitFor({ state: 'detached' });
  const [txid] = (await app.world.chain.state('btc')).pending;
  // The replacement has an id of its own and stands where the old payment stood.
  expect(txid).not.toBe(pending[0]);
  await app.world.mine('btc');
  await byId('@transaction/bump-fee').waitFor({ state: 'detached' });
  await byId(`@transaction/${txid}`).waitFor();
  await byId('@wallet/menu/wallet-send').click();
  // A payment that was sent leaves no draft behind.
  expect(await field('address').inputValue()).toBe('');
});

test('a token and XRP with a tag are reviewed in the order of the device', async () => {
  app = await startApp({ devices: [{ auto: false }] });
  await openForm('eth');
  await field('address').fill(RECEIVERS.eth);
  await app.page.getByRole('combobox', { name: 'Coin or token' }).click();
  await app.page.getByRole('option', { name: 'DAI' }).click();
  await field('amount').click();
  // Takes the whole balance of the token, which is the long amount expected below.
  await field('setMax').click();
  await byId('@send/review-button').click();
  await confirm('send-token-review', [
    ['412683190274518830521', '412.683190274518830521'],
    ['Maximum fee', 'Fee'],
  ]);
  await byId('@modal/send').click();
  await app.see('412.683190274518830521 DAI sent from');

  await openForm('xrp');
  await field('address').fill(RECEIVERS.xrpWithTag);
  await field('amount').fill('12.000001');
  await button('Destination tag').click();
  // The highest tag possible, as tags are unsigned numbers of 32 bits: 2^32 − 1.
  await byId('rippleDestinationTag').fill('4294967295');
  await byId('@send/review-button').click();
  // For XRP the device asks about the tag and the fee before the amount, so the rows must come in
  // that order too.
  await confirm('send-xrp-review', ['4294967295', 'Fee', '12.000001']);
  await byId('@modal/send').click();
  // The review stays until a ledger holds the payment.
  await expect.poll(async () => (await app.world.chain.state('xrp')).pending.length).toBe(1);
  await app.world.mine('xrp');
  await app.see('12.000001 XRP sent from');
});

test('a very high fee is asked about by itself, and declining it ends the payment', async () => {
  app = await startApp({ devices: [{ auto: false }] });
  await openForm('btc');
  await field('address').fill(RECEIVERS.btc);
  await field('amount').fill('0.002');
  await app.page.getByRole('radio', { name: 'Custom' }).click();
  await byId('feePerUnit').fill('2000');
  // The device words the warning in its own way, while the review lights its usual row for the
  // fee.
  const warning: [string, string] = ['Unusually high fee', 'Fee'];
  const start = byId('@send/review-button').and(app.page.locator(':enabled'));

  await start.click();
  await expect.poll(async () => (await app.device.state()).waits).toBe('press');
  await app.device.control('press');
  await review().locator('[data-state=active]').filter({ hasText: 'Fee' }).waitFor();
  await expect.poll(async () => (await app.device.state()).screen).toContain(warning[0]);
  // The recipient was accepted before, so this declines the warning alone, and the review must
  // close.
  await app.device.control('refuse');
  await review().waitFor({ state: 'detached' });
  // The simulated chain starts with one pending transaction, and the declined payment has added
  // none.
  expect((await app.world.chain.state('btc')).pending).toHaveLength(1);

  await start.click();
  // Accepting the warning does not replace the normal question about the fee, which still follows.
  await confirm('send-high-fee', [RECEIVERS.btc, warning, 'Fee']);
  await byId('@modal/send').click();
  await app.see('0.002 BTC sent from');
});

/** One grey frame with the code, as Chromium's fake camera plays it. */
const writeVideo = (text: string) => {
  const [width, height, scale] = [640, 480, 8];
  const modules = encodeQR(text, 'raw');
  // A module is a square of 8 pixels, and the code begins 8 modules from the top and 18 from the
  // left. The pixel at x 150, y 70 lies in column 18 and row 8, which is the code's first module.
  // Outside the code the lookup gives undefined, hence light. 16 and 235 are black and white in
  // the usual video range.
  const light = Uint8Array.from({ length: width * height }, (_, i) =>
    modules[Math.floor(i / width / scale) - 8]?.[Math.floor((i % width) / scale) - 18] ? 16 : 235,
  );
  const folder = mkdtempSync(join(tmpdir(), 'orvel-camera-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // The header announces 4:2:0 colour, so two colour planes of a quarter of the size each must
  // follow the light one. Together they are 640 × 480 / 2 = 153600 bytes, and 128 in all of them
  // means no colour.
  const head = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\nFRAME\n`);
  writeFileSync(
    join(folder, 'code.y4m'),
    Buffer.concat([head, light, Buffer.alloc((width * height) / 2, 128)]),
  );
  return join(folder, 'code.y4m');
};

test('a code fills the form, whose draft survives a restart; a file is signed, saved and sent raw', async () => {
  // Written before the app starts, because the browser gets the path as an argument at launch.
  const video = writeVideo(`bitcoin:${OTHER}?amount=0.0042&label=Shop`);
  app = await startApp({
    browserArgs: [
      '--use-fake-ui-for-media-stream',
      '--use-fake-device-for-media-stream',
      `--use-file-for-fake-video-capture=${video}`,
    ],
  });
  await openForm('btc');
  await byId('@menu/switch-device').click();
  await byId(/toggle-remember-switch$/)
    .getByRole('switch')
    .click();
  await app.page.keyboard.press('Escape');
  await button('Scan').click();
  await byId('@send/total').filter({ hasText: '0.0042' }).waitFor();
  // The draft is stored with some delay, so the restart has to wait until it is there.
  await expect.poll(() => countStored(app.page, 'sendFormDrafts')).toBe(1);
  await app.restart();
  await openForm('btc');
  expect([await field('address').inputValue(), await field('amount').inputValue()]).toEqual([
    OTHER,
    '0.0042',
  ]);

  await menu('Import recipients');
  await button('Show example').click();
  await app.picture('send-import');
  // The two rows write the currency in different case, and both must be accepted.
  const buffer = Buffer.from(
    `address;amount;currency\r\n${RECEIVERS.btc};0.001;BTC\r\n${OTHER};0.002;btc\r\n`,
  );
  await byId('@dropzone/input').setInputFiles({ name: 'payments.csv', mimeType: 'text/csv', buffer });
  await field('address', 1).waitFor();
  // Turns broadcasting off, so the review offers the file in place of sending, and the payment is
  // still unsent when it is entered raw below.
  await byId('send/broadcast').click();
  await byId('@send/review-button').click();
  // Playwright waits for the button to be enabled, which happens once the transaction is signed.
  await button('Save as file').click();
  await app.see(/^Saved as .*signed-transaction.txt$/);
  await app.picture('send-unsent');
  await button('Cancel').click();
  const hex = readFileSync(join(app.home, 'Downloads/signed-transaction.txt'), 'utf8');
  const tx = Transaction.fromRaw(hexToBytes(hex));
  // The saved file is decoded independently of the app. Amounts are in satoshis: 0.001 BTC is
  // 100000.
  expect([0, 1].map((i) => [tx.getOutputAddress(i), tx.getOutput(i).amount])).toEqual([
    [RECEIVERS.btc, 100_000n],
    [OTHER, 200_000n],
  ]);

  await menu('Send raw transaction');
  await byId('rawTx').fill(hex);
  await app.picture('send-raw');
  await byId('@send/raw-button').click();
  await app.see('Transaction sent');
  // The id computed from the file is found on the chain, so what was sent is exactly what was
  // saved.
  expect((await app.world.chain.state('btc')).pending).toContain(tx.id);
});
