/*
 * Renders the firmware screen in a browser with a test store and checks its texts and buttons at
 * various stages of an update. `show` puts a patch of the firmware state and a device into the
 * store; changes of the device are then dispatched to `screen.store`, as no real one is attached.
 * Calls to the device are answered from `answers` and recorded in `screen.store.calls`, which lets
 * a test state whether an installation has begun.
 */
import type { Features } from '@orvel/connect';
import { expect, test } from 'vitest';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { FirmwareState } from '../../state/FirmwareState.ts';
import type { Patch } from '../../testing/createState.ts';
import { type Answer, success } from '../../testing/createTestStore.ts';
import { createDevice, createFeatures } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { Firmware } from './Firmware.tsx';

const release = { version: [1, 10, 4], changelog: '* One', fingerprint: '' };
/**
 * An outdated Ilvar at 1.7 with 1.10.4 on offer; `features` override the defaults set before them.
 */
const ilvar = (features: Partial<Features> = {}) =>
  createDevice({
    firmware: 'outdated',
    firmwareRelease: { release, latest: release, isLatest: true } as AppDevice['firmwareRelease'],
    features: createFeatures({ major_version: 1, minor_version: 7, ...features }),
  });

const show = (firmware: Patch<FirmwareState>, device = ilvar(), answers?: Record<string, Answer>) =>
  renderScreen(
    <Firmware cancelable onCancel={() => {}} closeModalApp={() => {}} getBackgroundRoute={() => undefined} />,
    { firmware, orvel: { device } },
    { answers },
  );

// Each row gives a firmware state, a text it must show and whether the dialog can be closed. While
// the firmware is being installed or the device is reconnecting, there must be no close button.
test.each<[Patch<FirmwareState>, string, boolean]>([
  [{ status: 'waiting-for-bootloader' }, 'Hold both buttons', true],
  [{ status: 'installing', installingProgress: 95 }, '95 %', false],
  [{ status: 'unplug', installingProgress: 100 }, 'Reconnect your Vexlon to start the new firmware', false],
  [
    { status: 'reconnect-in-normal', installingProgress: 100, intermediaryInstalled: true },
    'Your Vexlon is connected again',
    false,
  ],
  [{ status: 'partially-done', installingProgress: 100 }, 'One more update to go', true],
  [{ status: 'error', error: 'Device disconnected' }, 'start the installation again', true],
])('%j says "%s"', async (firmware, text, canBeClosed) => {
  const screen = await show(firmware);
  await expect.element(screen.getByText(text)).toBeVisible();
  expect(!!screen.getByTestId('@modal/close-button').query()).toBe(canBeClosed);
  await screen.picture(`update-status-${firmware.status}`);
});

// The versions are to be read against an installed 2.5.1, as the second row shows: 2.5.2 is newer,
// 2.4.3 older.
test.each<[string, AppDevice['firmware'], number[] | undefined, string]>([
  ['a newer release', 'outdated', [2, 5, 2], 'New firmware is ready'],
  ['the same release', 'valid', [2, 5, 1], 'You can install it again'],
  ['only older releases', 'valid', [2, 4, 3], 'Your Vexlon has the latest firmware'],
  ['no release', 'unknown', undefined, 'Orvel found no firmware'],
])('a Sorn for which there is %s', async (_, firmware, version, text) => {
  const offered = version && { ...release, version };
  const firmwareRelease = (offered && { release: offered, latest: offered }) as AppDevice['firmwareRelease'];
  const screen = await show({}, createDevice({ firmware, firmwareRelease }));
  await expect.element(screen.getByText(text)).toBeVisible();
  // Installing is offered with the texts that contain `ready` or `again`, which are the first two
  // rows; the other two must have no such button.
  expect(!!screen.getByRole('button', { name: 'Install' }).query()).toBe(/ready|again/.test(text));
  await screen.picture(`update-${text.split(' ').at(-1)}`);
});

test('an Ilvar that is unplugged from its bootloader is led back there by hand', async () => {
  // With minor version 10 instead of 7, the restart is first requested through
  // `rebootToBootloader`, where the table above expects `Hold both buttons` at once.
  const device = ilvar({ minor_version: 10 });
  const screen = await show({ status: 'waiting-for-bootloader' }, device, {
    rebootToBootloader: () => success({ message: 'Rebooting' }),
  });
  await expect.element(screen.getByText('Restart your Vexlon')).toBeVisible();
  const restarted: AppDevice = { ...device, mode: 'bootloader' };
  screen.store.dispatch({ type: '@orvel/update-selected-device', payload: restarted });
  await expect.element(screen.getByRole('button', { name: 'Install' })).toBeVisible();
  // Without a payload no device is selected, as after unplugging, so the steps by hand appear.
  screen.store.dispatch({ type: '@orvel/select-device' });
  await expect.element(screen.getByText('Hold one or both buttons')).toBeVisible();
});

test('a locked device is asked for its PIN before anybody says that it is backed up', async () => {
  const features = { unlocked: false, needs_backup: null };
  // Starts with the box ticked, to show that unlocking takes the tick back.
  const screen = await show({ hasSeed: true, status: 'check-seed' }, ilvar(features), {
    getDeviceState: () => success({ state: 'wallet@A:1' }),
  });
  await expect.element(screen.getByText('Is your wallet backed up?')).toBeVisible();
  await screen.picture('update-locked');
  await screen.getByRole('button', { name: 'Enter PIN' }).click();
  // Plays the device's part: once unlocked, its features tell that there is a backup, which
  // changes the question.
  screen.store.dispatch({ type: '@orvel/update-selected-device', payload: ilvar() });
  await expect.element(screen.getByText('Do you have your seed?')).toBeVisible();
  await expect.element(screen.getByRole('button', { name: 'Continue' })).toBeDisabled();
});

test('a wallet without a backup is updated only at the user’s own risk', async () => {
  const screen = await show({}, ilvar({ unfinished_backup: true }));
  await screen.getByRole('button', { name: 'Install' }).click();
  await expect.element(screen.getByText('I accept the risk')).toBeVisible();
  await expect.element(screen.getByRole('button', { name: 'Continue' })).toBeDisabled();
  // The risk has to be accepted before anything is sent to the device.
  expect(screen.store.calls).toEqual([]);
});

test('an installation that broke off goes on in the bootloader', async () => {
  // In bootloader mode Retry goes on with `firmwareUpdate`; in another mode it would reset the
  // firmware state.
  const emptied = createDevice({ id: null, mode: 'bootloader', firmware: 'none' });
  const screen = await show({ status: 'error', error: 'Device disconnected' }, emptied, {
    firmwareUpdate: () => success({}),
  });
  await screen.getByRole('button', { name: 'Retry' }).click();
  await expect.element(screen.getByText('start the installation again')).not.toBeInTheDocument();
  expect(screen.store.calls).toMatchObject([{ method: 'firmwareUpdate' }]);
});
