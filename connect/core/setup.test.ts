/*
 * Takes blank simulated devices through setup, backup, wipe, recovery, PIN and new firmware by the
 * public calls. Each test starts its own host in the shared variable, and afterEach stops it. With
 * auto off the device waits for its owner, whose part is played by handlers that run in the
 * background or, in the last test, by single acts. Those handlers must be in place before the call
 * that raises the question.
 */
import { afterEach, expect, test } from 'vitest';
import { handleDevice, typePin, typeWords } from '../test/person.ts';
import { SEED, startHost, waitFor } from '../test/startHost.ts';

let host: Awaited<ReturnType<typeof startHost>>;
afterEach(() => host.stop());

const read = async () => {
  const response = await host.connect.getFeatures();
  if (!response.success) throw new Error(response.payload.error);
  return response.payload;
};
const SUCCESS = expect.objectContaining({ success: true });

test('a blank device is set up, backed up, wiped and recovered, gets a PIN and new firmware', async () => {
  host = await startHost({ model: 'ilvar', firmware: '1.10.4', seed: undefined, auto: false });
  const { connect } = host;
  // Still empty when typeWords gets it: the backup fills this same array, and the recoveries take
  // their words from it.
  const words = handleDevice(host);
  typeWords(host, words);
  expect(await host.connected()).toMatchObject({ mode: 'initialize' });

  expect(await connect.resetDevice({ label: 'New', skip_backup: true, strength: 128 })).toEqual(SUCCESS);
  expect(await read()).toMatchObject({ initialized: true, needs_backup: true, label: 'New' });
  expect(await connect.backupDevice()).toEqual(SUCCESS);
  // A strength of 128 bits makes a seed of 12 words.
  expect(words).toHaveLength(12);
  expect(await read()).toMatchObject({ needs_backup: false });
  const first = await connect.getDeviceState();
  // Only the part before the @ stands for the wallet; the rest names the device, whose id changes
  // when it is wiped.
  const address = (response: typeof first) => response.success && response.payload.state?.split('@')[0];

  // Each kind of recovery starts from a wiped device, so the same address can come only from the
  // words.
  for (const type of [0, 1]) {
    expect(await connect.wipeDevice()).toEqual(SUCCESS);
    expect(await read()).toMatchObject({ initialized: false });
    const params = { type, word_count: 12, enforce_wordlist: true, label: 'Back' };
    expect(await connect.recoveryDevice(params)).toEqual(SUCCESS);
    expect(address(await connect.getDeviceState())).toBe(address(first));
  }

  typePin(host, '2589');
  expect(await connect.changePin()).toEqual(SUCCESS);
  expect(await read()).toMatchObject({ pin_protection: true });

  expect(await connect.rebootToBootloader()).toEqual(SUCCESS);
  expect(await read()).toMatchObject({ bootloader_mode: true, firmware_present: true });

  // Marks where the update begins, so that earlier events don't count as its progress.
  const from = host.events.length;
  const back = host.next('device-connect');
  // The characters 1, 11 and 2 after the first four letters are the version that the device
  // reports below as 1.11.2; spaces fill the binary up to 1024 bytes.
  const binary = new TextEncoder().encode('QVXF\u0001\u000b\u0002'.padEnd(1024));
  expect(await connect.firmwareUpdate({ binary, keepSession: false })).toEqual(SUCCESS);
  const progress = host.events.slice(from).filter(({ type }) => type === 'ui-firmware-progress');
  expect(progress.map(({ payload }) => payload.progress)).toEqual([0, 100, 100]);
  expect(await back).toMatchObject({ features: { major_version: 1, minor_version: 11, patch_version: 2 } });
  expect(address(await connect.getDeviceState())).toBe(address(first));
});

test('the words of a seed are entered on a device that has a keyboard', async () => {
  host = await startHost({ seed: undefined, auto: false });
  const seed = SEED.split(' ');
  // Here the words are given from the start, since this blank device has never shown any.
  handleDevice(host, seed);
  await host.connected();
  expect(await host.connect.recoveryDevice({ passphrase_protection: false })).toEqual(SUCCESS);
  expect(await host.connect.getDeviceState()).toMatchObject({
    payload: { state: expect.stringMatching(/^mkpZhYtJu2r87Js3pDiWJDmPte2NRZ8bJV@/) },
  });
});

test('a device that may have no backup opens no wallet, also when it tells so only after its PIN', async () => {
  host = await startHost({ model: 'ilvar', seed: undefined, auto: false });
  const { connect, device } = host;
  handleDevice(host);
  typePin(host, '12');
  await host.connected();
  expect(await connect.resetDevice({ pin_protection: true, no_backup: true, strength: 128 })).toEqual(
    SUCCESS,
  );
  const back = host.next('device-connect');
  // Being plugged in anew locks the device, so it can't tell about the missing backup until the
  // PIN is entered.
  await device.control('unplug');
  await device.control('plug');
  expect(await back).toMatchObject({ mode: 'normal', features: { unlocked: false } });
  const refused = { payload: { code: 'Device_ModeException', error: 'ui-device_seedless' } };
  expect(await connect.getDeviceState()).toMatchObject(refused);
  await device.control('lock');
  // What became known after the PIN still holds although the device is locked again.
  expect(await read()).toMatchObject({ unlocked: false, no_backup: true });
});

test('after a backup that was broken off the host is warned before each address, also by a locked device', async () => {
  host = await startHost({ model: 'ilvar', seed: undefined, auto: false });
  const { connect, device } = host;
  const answer = async (act: string) => {
    // An act sent before the device asks would have no question to answer.
    await waitFor(async () => (await device.state()).waits, 'the question');
    await device.control(act);
  };
  await host.connected();
  // Left open, because the test itself has to press before the call can end.
  const reset = connect.resetDevice({ skip_backup: true, strength: 128 });
  await answer('press');
  expect(await reset).toEqual(SUCCESS);

  const backup = connect.backupDevice();
  await answer('refuse');
  expect(await backup).toMatchObject({ payload: { code: 'Failure_ActionCancelled' } });
  // A broken-off backup counts as no longer needed but unfinished, so needs_backup alone doesn't
  // show that the words are missing.
  expect(host.events.findLast(({ type }) => type === 'device-changed')).toMatchObject({
    payload: { features: { needs_backup: false, unfinished_backup: true } },
  });

  const questions: unknown[] = [];
  host.answer('ui-request_confirmation', 'ui-receive_confirmation', ({ view }) => {
    // The host tells by it whether a backup can still be made.
    const { payload } = host.events.findLast(({ type }) => type === 'device-changed')!;
    // Notes the warning together with what the host knew at that moment, to be compared at the
    // end.
    questions.push([view, payload.features.unfinished_backup]);
    return false;
  });
  const address = { path: "m/84'/1'/0'/0/0", coin: 'regtest', showOnBrenik: false };
  const refused = { payload: { code: 'Method_PermissionsNotGranted' } };
  expect(await connect.getAddress(address)).toMatchObject(refused);

  typePin(host, '12');
  const changed = connect.changePin();
  await answer('press');
  expect(await changed).toEqual(SUCCESS);
  const back = host.next('device-connect');
  await device.control('unplug');
  await device.control('plug');
  // A locked device reports null, which means unknown and not that the backup is complete.
  expect(await back).toMatchObject({ features: { unlocked: false, unfinished_backup: null } });
  expect(await connect.getAddress(address)).toMatchObject(refused);
  // One warning for each address. The second also carries true, so the PIN was entered and the
  // features were read again before the question.
  expect(questions).toEqual([
    ['no-backup', true],
    ['no-backup', true],
  ]);
});
