/*
 * Browser tests of the transaction review and the code scanner. The review tests put a composed
 * transaction and its form into the send state and read the text on the screen. The scanner tests
 * replace getUserMedia, once with the stream of a canvas that codes are drawn on and once with a
 * rejection, so they need no real camera. Each of them restores the spy at its end, because
 * navigator.mediaDevices is shared.
 */
import encodeQR from 'qr';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { createDeferred } from '../../state/createDeferred.ts';
import type { PaymentRequest } from '../../state/UserModalPayload.ts';
import type { TxToSign } from '../../state/wallet/SendState.ts';
import { createAccount } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { sendState } from '../../testing/sendState.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from '../../utils/send/SEND_FORM_DEFAULTS.ts';
import { QrScanner } from './QrScanner.tsx';
import { ReviewTransaction } from './review/ReviewTransaction.tsx';

const address = 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4';

test('the review of a decreased output shows both changes, and has no cross during the push', async () => {
  // In satoshis, the form's 0.00245 BTC is 245000 and the output now gets 241000, so the decrease
  // is 4000, or 0.00004 BTC. Output and fee, 241000 and 9000, make the total of 250000. The fee
  // has grown by 8000, or 0.00008 BTC.
  const precomposedTx: TxToSign = {
    type: 'final',
    totalSpent: '250000',
    fee: '9000',
    feePerByte: '47',
    bytes: 192,
    transaction: { inputs: [], outputs: [{ address, amount: '241000' }], outputsPermutation: [0] },
    prevTxid: 'ab'.repeat(32),
    feeDifference: '8000',
    decreasedOutputId: 0,
    useNativeRbf: true,
  };
  const precomposedForm = {
    ...SEND_FORM_DEFAULTS,
    outputs: [{ ...EMPTY_PAYMENT_OUTPUT, address, amount: '0.00245' }],
  };
  const send = { precomposedTx, precomposedForm, signedTx: { tx: '00', coin: 'btc' } };
  const { store, picture } = await renderScreen(
    <ReviewTransaction />,
    sendState([createAccount()], { send }),
  );
  const review = page.getByTestId('@send/review');
  await expect
    .element(review)
    .toHaveTextContent(
      /Decrease amount by0.00004\sBTC.*New amount0.00241\sBTC.*Increase fee by0.00008\sBTC/i,
    );
  await picture('send-decreased-review');

  // The button is seen first, so that its absence after the dispatch can only come from the push.
  const cross = page.getByRole('button', { name: 'Cancel' });
  await expect.element(cross).toBeVisible();
  await store.dispatch({ type: '@send/push-transaction' });
  await expect.element(cross).not.toBeInTheDocument();
});

// The first row is the one that expects a time, 30 minutes at a block time of 10. The others each
// change one thing from it: the options, the lock time or the block time.
test.each([
  ['what leaves now', {}, 10, true],
  ['what is only signed', { options: [] }, 10, false],
  ['what is locked', { bitcoinLockTime: '900000' }, 10, false],
  ['a coin whose blocks take less than a minute', {}, 0, false],
])('the review tells a delivery time of %s: %s', async (_, changes, blockTime, isTold) => {
  const precomposedTx: TxToSign = {
    type: 'final',
    totalSpent: '2000',
    fee: '1000',
    feePerByte: '10',
    bytes: 100,
    transaction: { inputs: [], outputs: [{ address, amount: '1000' }], outputsPermutation: [0] },
  };
  const send = { precomposedTx, precomposedForm: { ...SEND_FORM_DEFAULTS, ...changes } };
  const state = sendState([createAccount()], { send });
  state.wallet!.fees!.btc!.blockTime = blockTime;
  await renderScreen(<ReviewTransaction />, state);
  // query() doesn't wait, so the review has to be on the screen first. Otherwise the rows that
  // expect no time would pass on an empty page.
  await expect.element(page.getByText('Fee rate')).toBeVisible();
  expect(!!page.getByText('30 minutes').query()).toBe(isTold);
});

test("another coin's code is refused in words, while the camera waits for the right one", async () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 400, height: 400 });
  const context = canvas.getContext('2d')!;
  const show = (text: string) => {
    const modules = encodeQR(text, 'raw', { border: 4 });
    // A whole number of pixels per module keeps the edges sharp: 41 modules on 400 pixels give 9
    // pixels each.
    const scale = Math.floor(canvas.width / modules.length);
    context.fillStyle = 'white';
    // White covers the whole canvas first, since the second code is drawn over the first.
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.fillStyle = 'black';
    for (const [y, row] of modules.entries())
      for (const [x, isDark] of row.entries())
        if (isDark) context.fillRect(x * scale, y * scale, scale, scale);
  };
  show('litecoin:3J98t1WpEZ73CNmQviecrnyiWrnqRhWNLy?amount=0.05');
  // The stream follows the canvas, so a later show() changes what the camera sees without a new
  // stream.
  const camera = vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(canvas.captureStream());
  onTestFinished(() => camera.mockRestore());
  const decision = createDeferred<PaymentRequest | undefined>();
  const { picture } = await renderScreen(
    <QrScanner type="qr-reader" decision={decision} onCancel={() => {}} />,
    sendState([createAccount()]),
  );
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('This payment request is for Litecoin, not for Bitcoin.');
  await picture('send-scan-other-coin');
  // The refused code must have left the decision open, or the promise could not resolve with this
  // address and amount.
  show(`bitcoin:${address}?amount=0.05`);
  await expect(decision.promise).resolves.toMatchObject({ address, amount: '0.05' });
});

test('a refused camera is named, and shows no picture', async () => {
  // NotAllowedError is the name browsers give a refused permission, which the alert has to put
  // into words.
  const camera = vi
    .spyOn(navigator.mediaDevices, 'getUserMedia')
    .mockRejectedValue(new DOMException('', 'NotAllowedError'));
  onTestFinished(() => camera.mockRestore());
  const { picture } = await renderScreen(
    <QrScanner type="qr-reader" decision={createDeferred()} onCancel={() => {}} />,
  );
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('Permission to access the camera was denied.');
  // querySelector doesn't wait either, so this comes after the alert has appeared.
  expect(document.querySelector('video')).toBeNull();
  await picture('send-camera-refused');
});
