/*
 * Runs the whole app against a simulated device and a test chain, and follows one receiving
 * address from the preview to its first payment. The address shown in the dialog is the reference:
 * the preview, the device's screen, the QR code and the table row are all compared with it. The
 * steps build on each other, since the payment needs the address that was revealed before.
 */
import decodeQR from 'qr/decode.js';
import { afterEach, expect, test } from 'vitest';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';

/**
 * Set by the test and stopped after it, so a further test has to start an app of its own.
 */
let app: StartedApp;
afterEach(() => app.stop());

/** What a phone would read from the screen. */
const scanQrCode = async () => {
  const png = await app.page.getByTestId('@qr-code').screenshot({ animations: 'disabled' });
  // The picture is decoded in the page, which has a canvas. Bytes travel both ways as plain number
  // arrays, as arguments and results of `evaluate` are serialized.
  const { data, ...size } = await app.page.evaluate(
    async (bytes) => {
      const image = await createImageBitmap(new Blob([Uint8Array.from(bytes)]));
      const { width, height } = image;
      const canvas = new OffscreenCanvas(width, height).getContext('2d')!;
      canvas.drawImage(image, 0, 0);
      return { width, height, data: [...canvas.getImageData(0, 0, width, height).data] };
    },
    [...png],
  );
  return decodeQR({ ...size, data: Uint8Array.from(data) });
};

test('the address on the page is the one on the device and in the QR code, and is offered once', async () => {
  app = await startApp({ devices: [{ auto: false }] });
  const { page, device } = app;
  const fresh = page.getByTestId('@wallet/receive/fresh-address');
  const copy = page.getByTestId('@metadata/copy-address-button');
  await page.getByRole('button', { name: 'My accounts' }).click();
  await page.getByTestId('@wallet/menu/wallet-receive').click();
  const beginning = await fresh.textContent();
  await page.getByTestId('@wallet/receive/reveal-address-button').click();

  const address = (await page.getByTestId('@modal/confirm-address/address-field').textContent())!;
  expect(address.slice(0, 20)).toBe(beginning);
  // The device breaks the address into several lines, so they are joined without a separator
  // before the comparison.
  await expect.poll(async () => (await device.state()).screen.join('')).toContain(address);
  // Copying is offered only after the press on the device, so the button must still be missing
  // here.
  expect(await copy.count()).toBe(0);
  await device.control('press');
  await copy.waitFor();
  expect(await scanQrCode()).toBe(address);
  await page.keyboard.press('Escape');

  // Row 0 is the table's head, so the newest address is row 1.
  const newest = page.getByRole('row').nth(1);
  await expect.poll(() => newest.textContent()).toContain(`${beginning}Add labelUnused`);
  expect(await fresh.textContent()).not.toBe(beginning);
  await newest.hover();
  await app.picture('receive');

  // The amount is in satoshis: 1230000 / 100000000 = 0.0123 BTC, the figure expected below.
  await app.world.pay('btc', address, '1230000');
  await app.world.mine('btc');
  await expect.poll(() => newest.textContent()).toContain(`${beginning}Add label0.0123`);
  expect(app.errors).toEqual([]);
});
