/*
 * Drives the dialogs that a device's requests open, in a real browser with a test store. Each test
 * renders `ModalManager` through `show`, plays the device with `ask`, acts as the user, and then
 * compares `getAnswers` with what should have been sent back. The tests for an address and a
 * public key open their dialog by an action of the app instead.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { AppAction } from '../../actions/AppAction.ts';
import { openModal } from '../../actions/modal/modalActions.ts';
import { showAddress } from '../../actions/receive/showAddress.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { createAccount, createDevice, createFeatures } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { selecting } from '../../testing/sendState.ts';
import { SEND_FORM_DEFAULTS } from '../../utils/send/SEND_FORM_DEFAULTS.ts';
import { ModalManager } from './ModalManager.tsx';

const ilvar = { features: createFeatures({ major_version: 1 }) };
const ADDRESS = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';

/**
 * The same device object is put in the list and made the selected one, so that a prompt finds its
 * device either way. `changes` overrides single fields of it.
 */
const show = async (changes: Partial<AppDevice> = {}, background = true) => {
  const device = createDevice(changes);
  const screen = await renderScreen(<ModalManager background={background} />, {
    devices: [device],
    orvel: { device },
    wallet: { selectedAccount: { status: 'loaded', account: createAccount() } },
  });
  return {
    ...screen,
    device,
    // Dispatches the event as if the device had sent it. A `device` in `payload` would replace the
    // default one, as it is spread last.
    ask: (type: string, payload = {}) =>
      screen.store.dispatch({ type, payload: { device, ...payload } } as AppAction),
    // Keeps the payloads of `uiResponse` calls in order and drops every other call, so an expected
    // list also proves that nothing else was answered.
    getAnswers: () =>
      screen.store.calls.flatMap(({ method, params }) =>
        method === 'uiResponse' ? [(params as { payload: unknown }).payload] : [],
      ),
  };
};

test('a PIN has nine digits at most, and Enter sends one PIN for each request', async () => {
  const { ask, getAnswers, picture } = await show(ilvar);
  await ask('ui-request_pin', { type: 'PinMatrixRequestType_Current' });
  await page.getByTestId('@pin/input/7').click();
  // After the clicked 7, the 0 and the letter are ignored, 1 and 2 are added, Backspace takes the
  // 2 away, and the held 3 counts once despite its repeats. That leaves 713.
  await userEvent.keyboard('0a12{Backspace}{3>4/}');
  await picture('pin');
  await expect.element(page.getByText('More about your PIN')).not.toBeInTheDocument();
  // The second Enter comes while the first PIN is being verified and must not send it again.
  await userEvent.keyboard('{Enter}{Enter}');
  await expect.element(page.getByTestId('@pin/submit-button')).toHaveTextContent('Verifying');

  await ask('ui-invalid_pin');
  await expect.element(page.getByText('Incorrect PIN for "Mine"')).toBeVisible();
  await picture('pin-invalid');
  // Not every firmware tells which PIN it wants.
  await ask('ui-request_pin');
  // The request has no type, but it follows an invalid PIN and so is shown as a retry.
  await expect.element(page.getByText('Entered wrong PIN')).toBeVisible();
  await picture('pin-wrong');
  // Eleven digits are typed and the last two are dropped, which gives 123456789.
  await userEvent.keyboard('12345678912{Enter}');
  await ask('ui-request_pin', { type: 'PinMatrixRequestType_NewFirst' });
  await expect.element(page.getByTestId('@pin/submit-button')).toBeEnabled();
  // An Enter still held down from the last PIN arrives as a repeat. It must not submit the new,
  // empty request, although the button is enabled.
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat: true }));
  expect(getAnswers()).toEqual(['713', '123456789']);
});

// The limit is 50 bytes in UTF-8, not 50 characters: 17 signs of three bytes make 51 and are too
// long. The accented letter is decomposed into a letter and a combining mark, 1 + 2 bytes, so 16
// of them take 48 and 17 take 51.
test.each([
  ['a'.repeat(50), true],
  ['a'.repeat(51), false],
  ['語'.repeat(17), false],
  // Two bytes as typed, three as the device gets it.
  ['é'.repeat(16), true],
  ['é'.repeat(17), false],
])('the passphrase %s fits: %s', async (value, fits) => {
  const { ask, getAnswers, picture } = await show();
  await ask('ui-request_passphrase');
  await page.getByTestId('@passphrase/input').fill(value);
  if (!fits) await expect.element(page.getByText('This passphrase is too long')).toBeVisible();
  if (!fits) await picture('passphrase-long');
  // Enter has to respect the limit as well: a passphrase that is too long gets no answer at all.
  await userEvent.keyboard('{Enter}');
  expect(getAnswers()).toEqual(fits ? [{ value, save: true, passphraseOnDevice: false }] : []);
});

// Both cards are on screen together, so text left in the passphrase field could slip into the
// answer for the standard wallet. The test fills that field first and then confirms the other
// card.
test('Enter on the standard card opens the standard wallet, whatever the other card holds', async () => {
  const features = createFeatures({
    passphrase_protection: true,
    capabilities: ['Capability_PassphraseEntry'],
  });
  const { ask, getAnswers, store, picture } = await show({
    useEmptyPassphrase: false,
    instance: 1,
    features,
  });
  await ask('ui-request_passphrase');
  await expect.element(page.getByText('Select wallet type')).toBeVisible();
  await picture('passphrase-choice');
  await page.getByText('Passphrase is required').click();
  await userEvent.keyboard('p(c)ss--word->1 <3 Il1 0O');
  // Counts the strength bars that have a colour in their inline style. It is polled below, since
  // the rating may come later than the typing.
  const getFilledBars = () =>
    page.getByTestId('@passphrase/strength').element().querySelectorAll('[style*=color]').length;
  await expect.poll(getFilledBars).toBe(5);
  await page.getByTestId('@passphrase/show-toggle').click();
  // Toggling the visibility must give the focus back, so that typing can go on.
  await expect.element(page.getByTestId('@passphrase/input')).toHaveFocus();
  await picture('passphrase-shown');

  page.getByTestId('@passphrase-type/standard').element().focus();
  await userEvent.keyboard('{Enter}');
  // The answer is the empty passphrase, not the text typed into the other card.
  expect(getAnswers()).toEqual([{ value: '', save: true, passphraseOnDevice: false }]);
  expect(store.getState().devices[0]?.useEmptyPassphrase).toBe(true);
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await ask('ui-request_passphrase');
  // A new request starts with an empty field; the text from the earlier dialog isn't carried over.
  await expect.element(page.getByTestId('@passphrase/input')).toHaveValue('');
});

test('a word is chosen from the list, of which only the rows in view are there', async () => {
  const { ask, getAnswers, picture } = await show(ilvar);
  await ask('ui-request_word', { type: 'WordRequestType_Plain' });
  await expect.element(page.getByRole('combobox')).toHaveFocus();
  // Down and then up wraps from the top of the list to its end, where "zone" stands next to the
  // last word.
  await userEvent.keyboard('{ArrowDown}{ArrowUp}');
  await expect.element(page.getByRole('option', { name: 'zone' })).toBeInViewport();
  // The full word list has 2048 entries, so fewer than twelve options means that rows out of view
  // aren't rendered.
  expect(page.getByRole('option').elements().length).toBeLessThan(12);
  // The leading space and the capitals don't matter to the search: "about" is still found.
  await userEvent.keyboard(' AB');
  await expect.element(page.getByRole('option', { name: 'about' })).toBeInViewport();
  await picture('word');
  // The added A makes "aba", which only "abandon" begins with, so Enter sends that. The field is
  // then empty for "xyz", which matches no word and sends nothing.
  await userEvent.keyboard('A{Enter}xyz{Enter}');
  await expect.element(page.getByText('Word "xyz" does not exist')).toBeVisible();
  await page.getByRole('combobox').fill('zo');
  await page.getByRole('option', { name: 'zoo' }).click();
  await expect.element(page.getByRole('combobox')).toHaveValue('');
  expect(getAnswers()).toEqual(['abandon', 'zoo']);
});

test('six keys are the outer columns, and each press is sent at once', async () => {
  const { ask, getAnswers, picture } = await show(ilvar);
  await ask('ui-request_word', { type: 'WordRequestType_Matrix6' });
  // Matches buttons named by a single digit, which leaves out Backspace and the dialog's other
  // buttons.
  const keys = page.getByRole('button', { name: /^\d$/ });
  // In keypad order the outer columns read 7, 9, 4, 6, 1, 3, so the buttons at index 1 and 2 send
  // 9 and 4.
  await keys.nth(1).click();
  await keys.nth(2).click();
  await page.getByText('Backspace').click();
  // The typed 5 and Backspace are sent like clicks, while 0 and Enter add nothing. Backspace
  // itself is an answer, '\b', as the device keeps the input.
  await userEvent.keyboard('5{Backspace}0{Enter}');
  await picture('word-advanced');
  expect(getAnswers()).toEqual(['9', '4', '\b', '5', '\b']);
});

test.each([true, false])(
  'with background %s, a prompt has backdrop and pill or neither',
  async (background) => {
    const { ask, picture } = await show({}, background);
    await ask('ui-button', { code: 'ButtonRequest_ProtectCall' });
    await expect.element(page.getByText('Follow the instructions')).toBeVisible();
    if (background) await picture('confirm-action');
    // Backdrop and pill have to appear or stay away together, so both are compared with the same
    // flag. `query` gives null for a missing element instead of throwing.
    for (const part of [page.getByTestId('@modal'), page.getByText('Confirm on Vexlon')])
      expect(!!part.query()).toBe(background);
    // `DEVICE_PROMPTS` has no entry for this code, so the dialog that was open has to go.
    await ask('ui-button', { code: 'ButtonRequest_PublicKey' });
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  },
);

test("the review of a payment stays when the device warns of the fee, or doesn't say what it asks about", async () => {
  const { ask, store } = await show();
  await store.dispatch({ type: '@account/update-selected-account', payload: selecting(createAccount()) });
  // The numbers fit together: 100 bytes at 9000 each make a fee of 900000, and with the output of
  // 1000 the total is 901000.
  const outputs = [{ address: ADDRESS, amount: '1000', script_type: 'PAYTOADDRESS' as const }];
  await store.dispatch({
    type: '@send/request-sign-transaction',
    payload: {
      formValues: SEND_FORM_DEFAULTS,
      transactionInfo: {
        type: 'final',
        totalSpent: '901000',
        fee: '900000',
        feePerByte: '9000',
        bytes: 100,
        transaction: { inputs: [], outputs, outputsPermutation: [0] },
      },
    },
  });
  // Asked in turn in one session, so each later request has to leave the review in place. The
  // undefined code is a request that doesn't name its subject.
  for (const code of ['ButtonRequest_ConfirmOutput', 'ButtonRequest_FeeOverThreshold', undefined]) {
    await ask('ui-button', { code });
    await expect.element(page.getByTestId('@send/review')).toHaveTextContent(ADDRESS);
  }
});

// The device is neither connected nor available, so the address can't be confirmed. It stays
// hidden until the user asks for it in spite of the warning.
test('without its device an address is shown on request only, and can not be copied', async () => {
  const { store, picture } = await show({ connected: false, available: false });
  await store.dispatch(showAddress('m/0', ADDRESS));
  await expect.element(page.getByRole('button', { name: 'Try again' })).toBeDisabled();
  await picture('address-unverified');
  await page.getByText('Show unverified address').click();
  await expect.element(page.getByText(ADDRESS)).toBeVisible();
  await picture('address-disconnected');
  // Compares the complete list of buttons: with "Close" as the only one left, there is no button
  // for copying.
  expect(page.getByRole('button').elements()).toEqual([
    page.getByRole('button', { name: 'Close' }).element(),
  ]);
  // The address is remembered as unverified, and no call was made to the absent device.
  expect(store.getState().wallet.receive).toEqual([{ path: 'm/0', address: ADDRESS, isVerified: false }]);
  expect(store.calls).toEqual([]);
});

test('a public key is shown and copied', async () => {
  const { store, picture } = await show();
  const xpub = `zpub${'6rFR7y4Q2AijBEqTUquh'.repeat(5)}Vz398ht`;
  await store.dispatch(
    openModal({ type: 'xpub', xpub, accountPath: '', accountIndex: 0, accountType: 'normal', symbol: 'btc' }),
  );
  // `accountIndex` counts from zero, so index 0 appears as account #1.
  await expect.element(page.getByRole('heading')).toHaveTextContent('BTC Account #1');
  await picture('xpub');
  await page.getByText('Copy public key').click();
  expect(store.toasts).toMatchObject([{ entry: { type: 'copy-to-clipboard' } }]);
});

// The answer picks the whole case: an unfinished backup with its first button clicked should give
// true, and a backup not marked as unfinished with its second button should give false.
test.each([true, false])('the warning of a missing backup is answered with %s', async (answer) => {
  const { ask, getAnswers, picture } = await show({
    features: createFeatures({ unfinished_backup: answer }),
  });
  await ask('ui-request_confirmation', { view: 'no-backup' });
  const text = answer ? 'Your backup failed' : 'your funds will be irreversibly lost';
  await expect.element(page.getByText(text)).toBeVisible();
  await picture(`no-backup-${answer}`);
  await page
    .getByRole('button')
    .nth(answer ? 0 : 1)
    .click();
  expect(getAnswers()).toEqual([answer]);
});
