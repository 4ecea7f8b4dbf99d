/*
 * Checks which phase `getBackupPhase` gives once `backupDevice` has ended. The first test takes a
 * new device through its reset and a backup that ends in three ways. The second uses a test store
 * whose answer also changes the device record.
 */
import { expect, onTestFinished, test } from 'vitest';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { personWith } from '../../testing/person.ts';
import { createReport } from '../../testing/records.ts';
import { startWallet } from '../../testing/startWallet.ts';
import { getBackupPhase } from '../../utils/backup/backupProgress.ts';
import { resetDevice } from '../device/resetDevice.ts';
import { backupDevice } from './backupActions.ts';

test.each([
  ['written down', 'done'],
  ['refused', 'failed'],
  ['broken off', 'failed'],
])('a backup that is %s has %s', async (ending, phase) => {
  const wallet = await startWallet({ device: { seed: undefined, auto: false } });
  onTestFinished(wallet.stop);
  const { device } = wallet.host;
  const person = personWith(device);
  // The reset waits for the press, so neither can be awaited before the other has started.
  await Promise.all([wallet.dispatch(resetDevice()), person.press()]);

  const call = wallet.dispatch(backupDevice());
  // Eleven presses leave the twelfth request open, and the next lines decide how that one ends.
  for (let word = 1; word < 12; word++) await person.press();
  await person.asked();
  // 'broken off' has no entry here and so falls back to 'unplug'.
  await device.control({ 'written down': 'press', refused: 'refuse' }[ending] ?? 'unplug');
  await call;
  if (ending === 'broken off') {
    // Waiting for the device to vanish first keeps the second wait from being met by the old
    // record.
    await wallet.until(({ orvel }) => !orvel.device);
    await device.control('plug');
    await wallet.until(({ orvel }) => orvel.device?.features);
  }

  const state = wallet.getState();
  const { features } = state.orvel.device!;
  expect(getBackupPhase(state.backup, features!)).toBe(phase);
  // The device's own word is enough.
  expect(getBackupPhase({ ...state.backup, error: undefined }, features!)).toBe(phase);
});

test('a device that locks itself right after its backup stays backed up', async () => {
  const { dispatch, getState } = createTestStore({
    backupDevice: () => {
      // The locked report arrives before the answer and tells nothing about the backup, so 'done'
      // has to come from the answer.
      const features = { unlocked: false, needs_backup: undefined, unfinished_backup: undefined };
      dispatch({ type: 'device-changed', payload: createReport({ features: features as never }) });
      return success({});
    },
  });
  dispatch({ type: 'device-connect', payload: createReport({ features: { needs_backup: true } }) });
  await dispatch(backupDevice());
  const { backup, orvel } = getState();
  expect(getBackupPhase(backup, orvel.device!.features!)).toBe('done');
});
