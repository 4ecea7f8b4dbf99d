/*
 * Runs actions against a device that refuses without giving a reason, and checks that each failure
 * is still told as one, mostly with a text. Each test starts its own wallet in the shared
 * `wallet`, which `refuse` reads and `afterEach` stops, so that assignment has to come first.
 */
import { afterEach, expect, test } from 'vitest';
import { personWith } from '../../testing/person.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { getBackupPhase } from '../../utils/backup/backupProgress.ts';
import { backupDevice } from '../backup/backupActions.ts';
import { firmwareCustom } from '../firmware/installFirmware.ts';
import { checkSeed, recoverDevice } from '../recovery/recoveryActions.ts';
import { signMessageAction, verifyMessageAction } from '../signMessage/signMessageActions.ts';
import type { Thunk } from '../Thunk.ts';
import { applySettings } from './applySettings.ts';
import { changePin } from './changePin.ts';
import { resetDevice } from './resetDevice.ts';
import { wipeDevice } from './wipeDevice.ts';

let wallet: StartedWallet;
afterEach(() => wallet.stop());

/**
 * Needs at least one character, so an empty error doesn't match.
 */
const TEXT = expect.stringMatching(/./);

/** Has a device that gives no reasons refuse this, and tells what the user hears. */
const refuse = async (thunk: Thunk<Promise<unknown>>) => {
  // Toasts add up over a test, so the count from before marks where those of this action begin.
  const { length } = wallet.toasts;
  // The action settles only after the refusal, so both have to run side by side.
  await Promise.all([wallet.dispatch(thunk), personWith(wallet.host.device).refuse()]);
  return wallet.toasts.slice(length).map(({ entry }) => entry);
};

test('nothing that a wallet refuses without a word is told as a success', async () => {
  wallet = await startWallet({ device: { auto: false, terse: true } });
  await wallet.discover();
  const { path, address } = wallet.account('btc').addresses!.unused[0]!;

  for (const thunk of [applySettings({ label: 'New' }), changePin(), wipeDevice()])
    expect(await refuse(thunk)).toMatchObject([{ type: 'error', error: TEXT }]);
  expect(await refuse(signMessageAction(path, 'Mine'))).toMatchObject([
    { type: 'sign-message-error', error: TEXT },
  ]);
  // Nobody has to refuse here: the made-up signature, 65 bytes in base64, fails by itself.
  await wallet.dispatch(verifyMessageAction(address, 'Mine', btoa('a'.repeat(65))));
  expect(wallet.toasts.at(-1)?.entry).toMatchObject({ type: 'verify-message-error', error: TEXT });

  expect(await refuse(checkSeed())).toMatchObject([{ type: 'error', error: TEXT }]);
  // A refused check goes back to the start, whereas the refused recovery in the next test ends as
  // 'finished' and keeps its error in the state without a toast.
  expect(wallet.getState().recovery.status).toBe('initial');
});

test('nothing that a new device refuses without a word is told as a success', async () => {
  wallet = await startWallet({ device: { seed: undefined, auto: false, terse: true } });
  expect(await refuse(recoverDevice())).toEqual([]);
  expect(wallet.getState().recovery).toMatchObject({ status: 'finished', error: TEXT });

  expect(await refuse(resetDevice())).toMatchObject([{ type: 'error', error: TEXT }]);
  // This reset is approved, as the backup that follows needs a seed to show.
  await Promise.all([wallet.dispatch(resetDevice()), personWith(wallet.host.device).press()]);
  // `backupDevice` puts the reason in the backup state, not in its toast, so no text is expected
  // here.
  expect(await refuse(backupDevice())).toMatchObject([{ type: 'backup-failed' }]);
  const { backup, orvel } = wallet.getState();
  expect(getBackupPhase(backup, orvel.device!.features!)).toBe('failed');
});

test('firmware that the bootloader refuses without a word is an error', async () => {
  wallet = await startWallet({ device: { terse: true } });
  const { device } = wallet.host;
  await device.control('unplug');
  // Without this wait the next one for features could be met by the record from before the
  // bootloader.
  await wallet.until(({ orvel }) => !orvel.device);
  await device.control('plug', 'bootloader');
  await wallet.until(({ orvel }) => orvel.device?.features);

  await device.control('refuseImage');
  // The padding fills the image up to 2048 characters, which are as many bytes since all of them
  // are ASCII.
  await wallet.dispatch(
    firmwareCustom(new TextEncoder().encode('QVXV\u0002\u0005\u0001'.padEnd(2048)).buffer),
  );
  expect(wallet.getState().firmware).toMatchObject({ status: 'error', error: TEXT });
});
