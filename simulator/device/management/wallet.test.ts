/*
 * Takes two simulated devices of different models through the life of a wallet: creation, backup,
 * recovery, settings, PIN change and wiping. Each test scripts the person and the host as a list
 * of steps, and then reads the features to see what the device kept. The devices are started once
 * and wiped before each test, so a test can count on an empty device but not on a particular
 * device id.
 */
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { type Step, startHost, words } from '../testHost.ts';

type Host = Awaited<ReturnType<typeof startHost>>;

let ilvar: Host;
let sorn: Host;
beforeAll(async () => {
  [ilvar, sorn] = await Promise.all([startHost({ model: 'ilvar' }), startHost({ model: 'sorn' })]);
});
afterAll(() => Promise.all([ilvar.stop(), sorn.stop()]));
beforeEach(async () => {
  // Also proves that wiping works from whatever state the last test left, such as a set PIN.
  for (const host of [ilvar, sorn]) expect((await host.run('WipeDevice', {}, press)).type).toBe('Success');
});

const press: Step = { press: true };
const keys = (pin: string): Step => ({
  send: 'PinMatrixAck',
  // Turns each digit into its place in the shown matrix, counted from 1.
  message: ({ matrix }) => ({ pin: [...pin].map((digit) => matrix!.indexOf(digit) + 1).join('') }),
});
const features = async (host: Host) => (await host.call('GetFeatures')).message;
/**
 * Puts the known words of the test host on a device, for tests that need a wallet but not its
 * creation.
 */
const load = (host: Host) => host.run('LoadDevice', { mnemonics: [words] }, press);

test('makes a wallet with the host, then shows its words once', async () => {
  const { device_id } = await features(ilvar);
  const entropy: Step = { send: 'EntropyAck', message: { entropy: new Uint8Array(32) } };
  const request = { strength: 128, pin_protection: true, skip_backup: true, label: 'Mine' };
  // The two PIN entries differ. The failure must leave the device empty, or the same request could
  // not succeed next.
  expect((await ilvar.run('ResetDevice', request, press, keys('12'), keys('13'))).message.code).toBe(
    'Failure_PinMismatch',
  );
  expect((await ilvar.run('ResetDevice', request, press, keys('12'), keys('12'), entropy)).type).toBe(
    'Success',
  );
  // The id read before the reset is expected again: making a wallet does not change it, while
  // wiping does.
  expect(await features(ilvar)).toMatchObject({
    device_id,
    label: 'Mine',
    initialized: true,
    pin_protection: true,
    needs_backup: true,
  });

  // Collects the words as the device shows them; a strength of 128 bits gives 12 words, hence 12
  // presses.
  const written: (string | null)[] = [];
  const write: Step = { press: true, see: ({ reset_word }) => written.push(reset_word) };
  expect((await ilvar.run('BackupDevice', {}, ...Array<Step>(12).fill(write))).type).toBe('Success');
  expect(await features(ilvar)).toMatchObject({ needs_backup: false, unfinished_backup: false });
  // The words can be shown once only; a second request is refused outright.
  expect((await ilvar.call('BackupDevice')).message.code).toBe('Failure_UnexpectedMessage');

  const check = { dry_run: true, word_count: 12 };
  // Feeds the collected words back in a dry run, which proves that the shown words are those of
  // the stored seed.
  const result = await ilvar.run('RecoveryDevice', check, press, ...mixed(written as string[]), press);
  expect(result.message.message).toBe('The seed is valid and matches the one in the device');
});

test('refuses a second wallet, and keeps an unfinished backup in mind', async () => {
  await load(sorn);
  // A device that already holds a seed refuses to make another until it is wiped.
  expect((await sorn.call('ResetDevice')).message.code).toBe('Failure_UnexpectedMessage');
  await sorn.run('WipeDevice', {}, press);
  const entropy: Step = { send: 'EntropyAck', message: { entropy: new Uint8Array(32) } };
  await sorn.run('ResetDevice', { strength: 128, skip_backup: true }, press, entropy);
  // The first word is accepted and the second refused. The backup then counts as begun: it is no
  // longer needed, but stays marked as unfinished.
  expect((await sorn.run('BackupDevice', {}, press, { refuse: true })).message.code).toBe(
    'Failure_ActionCancelled',
  );
  expect(await features(sorn)).toMatchObject({ needs_backup: false, unfinished_backup: true });
});

/** Answers to the words that the device asks for in its own order, decoys included. */
const mixed = (seed: string[]): Step[] =>
  Array<Step>(24).fill({
    send: 'WordAck',
    // Positions count from 1, so position 3 takes seed[2]. A decoy comes with its own text, which
    // is sent back unchanged. The count of 24 steps is fixed and not taken from the seed; the
    // seeds used here have 12 words.
    message: ({ recovery_fake_word, recovery_word_pos }) => ({
      word: recovery_fake_word ?? seed[recovery_word_pos! - 1],
    }),
  });

/** Answers by the keys under which the device shows the beginnings of the words. */
const spelled = (seed: string[]): Step[] =>
  Array<Step>(4 * seed.length).fill({
    send: 'WordAck',
    // Each key shows the first word of its range, so the right key is the one with the latest word
    // not after the wanted one. With 'abandon', 'gap' and 'pig' shown and 'pond' wanted, all three
    // qualify and 'pig' wins. Four such choices are scripted per word.
    message: ({ keys: shown, recovery_word_pos }) => {
      const wanted = wordlist.indexOf(seed[recovery_word_pos! - 1]!);
      const [word] = Object.entries(shown!)
        .filter(([, first]) => wordlist.indexOf(first) <= wanted)
        .sort(([, a], [, b]) => wordlist.indexOf(b) - wordlist.indexOf(a))[0]!;
      return { word };
    },
  });

/**
 * The device asks for the word count first, so 12 words make 13 entries.
 */
const typed = (seed: string[]): Step[] => [String(seed.length), ...seed].map((text) => ({ type: text }));

/**
 * Eleven times 'zoo' and a closing 'wrong' satisfy the BIP-39 checksum.
 */
const zoo = 'zoo zoo zoo zoo zoo zoo zoo zoo zoo zoo zoo wrong'.split(' ');

// The hosts are wrapped in functions because this table is built before beforeAll has assigned
// them.
test.each([
  ['mixed words', () => ilvar, 'RecoveryDeviceType_ScrambledWords', mixed],
  ['a blank keypad', () => ilvar, 'RecoveryDeviceType_Matrix', spelled],
  ['its own screen', () => sorn, undefined, typed],
])('takes a wallet back by %s', async (_name, host, type, answers) => {
  const request = { word_count: 12, label: 'Back', type };
  expect((await host().run('RecoveryDevice', request, press, ...answers(zoo))).type).toBe('Success');
  expect(await features(host())).toMatchObject({ initialized: true, label: 'Back', recovery_mode: false });

  const check = { dry_run: true, word_count: 12, type };
  // The other seed is valid too, so only the comparison fails. The wallet must survive this, as
  // the next dry run matches it.
  const other = await host().run('RecoveryDevice', check, press, ...answers(words.split(' ')), press);
  expect(other.message).toEqual({
    code: 'Failure_DataError',
    message: 'The seed is valid but does not match the one in the device',
  });
  const same = await host().run('RecoveryDevice', check, press, ...answers(zoo), press);
  expect(same.message.message).toContain('matches');
});

test('goes on with a recovery that lost its power', async () => {
  // Stops after the word count and one word, so that the power is lost in the middle of the
  // recovery.
  await sorn.run('RecoveryDevice', {}, press, { type: '12' }, { type: 'zoo' });
  await sorn.device.control('unplug');
  await sorn.device.control('plug');
  await sorn.acquire();
  expect(await features(sorn)).toMatchObject({ recovery_mode: true });
  // No press comes first this time: the resumed recovery is not confirmed again. The count and all
  // the words are typed anew.
  expect((await sorn.run('RecoveryDevice', {}, ...typed(zoo))).type).toBe('Success');
});

test('gives its cable to another device, and has it back', async () => {
  const { device } = sorn;
  const seen: unknown[] = [];
  // Acquires before reading, because the device on the cable may have changed since the last look.
  const look = async () => {
    await sorn.acquire();
    seen.push((await features(sorn)).device_id);
  };
  await look();
  await device.control('swap', { seed: words, label: 'Other' });
  await look();
  expect((await device.state()).screen).toEqual(['Other', 'Ready']);
  // Without a description, the swap brings back the first device, with its old id.
  await device.control('swap');
  await look();
  expect(seen[1]).not.toBe(seen[0]);
  expect(seen[2]).toBe(seen[0]);
});

test('keeps what its person agrees to', async () => {
  await load(sorn);
  const { device_id } = await features(sorn);
  const settings = {
    label: 'New',
    use_passphrase: true,
    display_rotation: 90,
    safety_checks: 'PromptAlways',
  };
  // Four settings, four presses: each change is agreed to on its own.
  expect((await sorn.run('ApplySettings', settings, press, press, press, press)).type).toBe('Success');
  // A refused change must leave the label at 'New', which is checked below.
  expect((await sorn.run('ApplySettings', { label: 'Other' }, { refuse: true })).message.code).toBe(
    'Failure_ActionCancelled',
  );
  await sorn.call('ApplyFlags', { flags: 4 });
  // Flags are only added, never cleared by a later call: 4 and then 1 give 5.
  await sorn.call('ApplyFlags', { flags: 1 });
  expect((await sorn.run('ChangePin', {}, press, { type: '12' }, { type: '12' })).type).toBe('Success');
  expect(await features(sorn)).toMatchObject({
    device_id,
    label: 'New',
    passphrase_protection: true,
    display_rotation: 90,
    safety_checks: 'PromptAlways',
    flags: 5,
    pin_protection: true,
  });
  // Removing the PIN asks for the current one, and a wrong entry must not remove it.
  expect((await sorn.run('ChangePin', { remove: true }, press, { type: '21' })).message.code).toBe(
    'Failure_PinInvalid',
  );
  expect((await sorn.run('ChangePin', { remove: true }, press, { type: '12' })).type).toBe('Success');
  await sorn.run('WipeDevice', {}, press);
  expect((await features(sorn)).device_id).not.toBe(device_id);
});
