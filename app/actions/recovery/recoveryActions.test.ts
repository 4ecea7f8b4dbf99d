/*
 * Plays recoveries and seed checks through a started wallet and a device that the tests drive, and
 * judges them by the store, the toasts and the calls made. The tests share `wallet`, which has to
 * be assigned before `answerOnComputer` or `expectRecovered` reads it. Words reach the device
 * either from `answerOnComputer`, which dispatches them on request, or from `personWith`, which
 * types on the device itself.
 */
import { waitFor } from '@orvel/connect/testing';
import { afterEach, expect, test } from 'vitest';
import { LOCK_DEVICE } from '../../tables/LOCKS.ts';
import { personWith } from '../../testing/person.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { toggleRememberDevice } from '../device/deviceActions.ts';
import { onWordSubmit } from '../modal/modalActions.ts';
import { checkSeed, recoverDevice, rerun, setAdvancedRecovery } from './recoveryActions.ts';

const WORDS = `${'abandon '.repeat(11)}about`.split(' ');
/**
 * These words have a valid checksum too, so a check turns them down for being another seed and not
 * for a typing mistake.
 */
const OTHER_WORDS = `${'zoo '.repeat(11)}wrong`.split(' ');
/** The first address of these words, as BIP 84 publishes it. */
const ADDRESS = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';

let wallet: StartedWallet;
afterEach(() => wallet.stop());

const start = async (model: 'ilvar' | 'sorn', seed?: string, terse = false) => {
  wallet = await startWallet({
    device: { model, seed, terse, auto: model === 'ilvar' },
    state: { analytics: { confirmed: true } },
  });
};

/** Answers the first model's requests as its screen tells. */
const answerOnComputer = (words: string[]) =>
  wallet.host.connect.on('ui-request_word', async () => {
    const { keys, recovery_fake_word, recovery_word_pos } = await wallet.host.device.state();
    // Positions count from 1: for position 12 the word is `words[11]`, 'about'. A fake word, if
    // asked for, goes first.
    const word = recovery_fake_word ?? words[recovery_word_pos! - 1]!;
    // The right key is the one with the greatest entry that doesn't come after the word. With the
    // entries 'a', 'abo' and 'b', 'about' leaves the first two and takes the key of 'abo'. Without
    // keys, the word itself is sent.
    const [key] =
      Object.entries(keys ?? {})
        .filter(([, first]) => first <= word)
        .sort(([, a], [, b]) => (a < b ? 1 : -1))[0] ?? [];
    wallet.dispatch(onWordSubmit(key ?? word));
  });

const expectRecovered = async () => {
  await wallet.until(({ recovery }) => recovery.status === 'finished' && !recovery.error);
  expect(wallet.getState().orvel.device?.mode).toBe('normal');
  const response = await wallet.host.connect.getAddress({
    path: "m/84'/0'/0'/0/0",
    coin: 'btc',
    useEmptyPassphrase: true,
    showOnBrenik: false,
  });
  expect(response.payload).toMatchObject({ address: ADDRESS });
};

test.each([false, true])(
  'an Ilvar is recovered from the computer, by the key matrix: %s',
  async (isAdvanced) => {
    await start('ilvar');
    answerOnComputer(WORDS);
    // Has to come first: `recoverDevice` reads the flag from the state when it starts, and sends
    // type 1 for it instead of 0.
    wallet.dispatch(setAdvancedRecovery(isAdvanced));
    await wallet.dispatch(recoverDevice());
    await expectRecovered();
  },
);

test('a Sorn that is replugged in the middle of its recovery goes on', async () => {
  await start('sorn');
  const { device } = wallet.host;
  const person = personWith(device);
  // Not awaited yet: the call stays open while the person types, and ends once the cable is
  // pulled.
  const first = wallet.dispatch(recoverDevice());
  await person.press();
  await person.type('12');
  await person.asked();
  await device.control('unplug');
  await first;
  await wallet.until(({ orvel }) => !orvel.device);
  await device.control('plug');

  // Nothing is dispatched here, as the wallet goes on by itself. The count and all the words are
  // typed from the start.
  for (const text of ['12', ...WORDS]) await person.type(text);
  await expectRecovered();
  expect(wallet.getState().onboarding).toMatchObject({ activeStepId: 'recovery', path: ['recovery'] });
});

test.each([
  [WORDS, undefined, false],
  [OTHER_WORDS, expect.stringContaining('does not match'), false],
  [OTHER_WORDS, expect.stringMatching(/./), true],
])('the seed check tells the device’s seed from another: %#', async (words, error, isTerse) => {
  await start('ilvar', WORDS.join(' '), isTerse);
  answerOnComputer(words);
  await wallet.dispatch(checkSeed());
  expect(wallet.getState().recovery).toMatchObject({ status: 'finished', error });
});

test('a seed check says nothing of the backup for a wrong PIN, and goes on after a pulled cable', async () => {
  wallet = await startWallet({
    device: { seed: WORDS.join(' '), pin: '1234' },
    state: { analytics: { confirmed: true } },
  });
  const { host, dispatch, getState, until, calls } = wallet;
  const person = personWith(host.device);
  const opening = wallet.discover();
  await person.type('1234');
  await opening;
  // A remembered device stays in the state when it is unplugged, so the test waits below for
  // `connected` to fall, not for the device to go.
  dispatch(toggleRememberDevice(getState().orvel.device!));

  await host.device.control('lock');
  const mistyped = dispatch(checkSeed());
  await person.type('1235');
  await mistyped;
  expect(getState().recovery).toMatchObject({ status: 'initial' });
  expect(wallet.toasts.at(-1)).toMatchObject({ entry: { type: 'error', error: 'PIN invalid' } });

  const cut = dispatch(checkSeed());
  await person.type('1234');
  await person.press();
  await person.type('12');
  await person.asked();
  await host.device.control('unplug');
  await cut;
  await until(({ orvel }) => !orvel.device?.connected);
  expect(getState().recovery).toMatchObject({ status: 'initial' });

  // Leaves only the calls after the replug to compare: `getFeatures` comes from `rerun`,
  // `recoveryDevice` from the check that it starts again.
  calls.length = 0;
  await host.device.control('plug');
  for (const text of ['1234', '12', ...WORDS]) await person.type(text);
  await person.press();
  await until(({ recovery }) => recovery.status === 'finished');
  expect(getState().recovery.error).toBeUndefined();
  expect(getState().router.app).toBe('recovery');
  expect(calls.map(({ method }) => method)).toEqual(['getFeatures', 'recoveryDevice']);
});

test('a recovery that is refused on the device stays refused, and there is nothing to go on with', async () => {
  await start('sorn');
  const person = personWith(wallet.host.device);
  const call = wallet.dispatch(recoverDevice());
  await person.press();
  await person.refuse();
  await call;
  await waitFor(() => !wallet.getState().orvel.locks.includes(LOCK_DEVICE));
  expect(wallet.getState().recovery).toMatchObject({ status: 'finished', error: expect.stringMatching(/./) });

  // For an empty device 'initial' means that it answered and is no longer in recovery mode; a
  // failed call would end as 'finished'.
  await wallet.dispatch(rerun());
  expect(wallet.getState().recovery.status).toBe('initial');
});
