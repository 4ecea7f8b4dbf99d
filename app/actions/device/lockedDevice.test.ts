/*
 * Plays a person at a locked device who first refuses the PIN and then enters it. The wallet
 * learns of the backup only after the PIN, and the refusal resolves to false instead of throwing.
 */
import { afterEach, expect, test } from 'vitest';
import { personWith } from '../../testing/person.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { isFeatureKnown } from '../../utils/device/deviceTraits.ts';
import { createDeviceInstance } from './createDeviceInstance.ts';
import { unlockDevice } from './unlockDevice.ts';

/**
 * Kept outside the test so that afterEach can stop the wallet even when an expectation fails.
 */
let wallet: StartedWallet;
afterEach(() => wallet.stop());

test('a locked device tells of its backup and its passphrases once its PIN is entered', async () => {
  wallet = await startWallet({ device: { pin: '1234', passphrase: true } });
  const { host, dispatch, getState, until, calls } = wallet;
  const person = personWith(host.device);
  const { features } = getState().orvel.device!;
  expect(isFeatureKnown(features!, 'needs_backup')).toBe(false);

  // Held as a promise and awaited after the person's answer, since unlockDevice settles only once
  // the device has its reply.
  const refused = dispatch(unlockDevice(getState().orvel.device!));
  await person.refuse();
  expect(await refused).toBe(false);

  // Another wallet needs passphrases to be on, and they are.
  const added = dispatch(createDeviceInstance(getState().orvel.device!));
  await person.type('1234');
  expect(await added).toBe(true);
  expect(calls.map(({ method }) => method)).not.toContain('applySettings');
  const device = await until(({ orvel }) => orvel.device);
  expect(device).toMatchObject({ features: { unlocked: true, needs_backup: false } });
});
