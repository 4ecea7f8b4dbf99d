/*
 * Renders single settings screens and dialogs on a store seeded for the case, and checks what they
 * show, store and ask of the device. A test seeds the device, and where needed the wallet
 * settings, acts as a user would, then reads `store.getState()` or `store.calls`. The `answers`
 * stand in for replies of the device; a promise that never settles keeps a call open, so that the
 * state during the call can be checked.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { success } from '../../testing/createTestStore.ts';
import { createDevice, createFeatures } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { SettingsCoins } from './coins/SettingsCoins.tsx';
import { SafetyChecks } from './SafetyChecks.tsx';
import { SettingsDebug } from './SettingsDebug.tsx';
import { SettingsDevice } from './SettingsDevice.tsx';
import { WipeDeviceModal } from './WipeDeviceModal.tsx';

/**
 * Seeds a store with a device that differs from the default one in the given features alone.
 */
const withFeatures = (features: Parameters<typeof createFeatures>[0]) => ({
  orvel: { device: createDevice({ features: createFeatures(features) }) },
});

test('"Enable all" leaves out what the device lacks, and "Disable all" keeps the other group', async () => {
  // One coin of each group is missing, which is why "Not supported" is expected twice.
  const device = createDevice({ unavailableCapabilities: { xrp: 'no-support', txrp: 'no-support' } });
  const screen = await renderScreen(<SettingsCoins />, {
    orvel: { device },
    wallet: { settings: { enabledNetworks: ['btc', 'test', 'txrp'] } },
  });
  // A function, since the state has to be read anew after each click.
  const enabled = () => screen.store.getState().wallet.settings.enabledNetworks;
  await screen.getByText('Disable all').first().click();
  // The first button belongs to the group of btc, so test and txrp stay, txrp even though the
  // device lacks it.
  expect(enabled()).toEqual(['test', 'txrp']);
  await screen.getByText('Enable all').first().click();
  // The order is part of the check: test was enabled before, and the coins of the first group
  // follow it. Both xrp and txrp are absent, so enabling a group also drops an unsupported coin
  // that was enabled earlier.
  expect(enabled().join(' ')).toBe('test btc ltc eth etc bch btg dash dgb doge nmc vtc zec');
  expect(screen.getByText('Not supported').all()).toHaveLength(2);
});

test('a device without a backup is offered one, and no check of it', async () => {
  const device = createDevice({ firmware: 'unknown', features: createFeatures({ needs_backup: true }) });
  const screen = await renderScreen(<SettingsDevice />, { orvel: { device } });
  await expect.element(screen.getByRole('button', { name: 'Check backup' })).toBeDisabled();
  await expect.element(screen.getByRole('button', { name: 'See details' })).toBeEnabled();
  await screen.getByRole('button', { name: 'Create backup' }).click();
  // The button leads to another application of the router, so the route is checked and not a call
  // to the device.
  await expect.poll(() => screen.store.getState().router.app).toBe('backup');
});

test('a locked device counts neither as backed up nor as not', async () => {
  // `null` is neither true nor false: a screen that only tested for truth would take this device
  // for one that is backed up.
  const state = withFeatures({ unlocked: false, needs_backup: null });
  // Never settles, so the device stays locked while the call is looked at.
  const answers = { getDeviceState: () => new Promise<never>(() => {}) };
  const settings = await renderScreen(<SettingsDevice />, state, { answers });
  await expect.element(settings.getByText('Is your wallet backed up?')).toBeVisible();
  // `query()` gives null for a missing element, where `element()` would throw.
  expect(settings.getByRole('button', { name: 'Check backup' }).query()).toBeNull();
  await settings.picture('device-locked');
  await settings.getByRole('button', { name: 'Enter PIN' }).click();
  await expect.poll(() => settings.store.calls).toMatchObject([{ method: 'getDeviceState' }]);
  // Screen and dialog ask the same question, so with both on the page the locator would find two.
  await settings.unmount();

  const dialog = await renderScreen(<WipeDeviceModal type="wipe-device" onCancel={() => {}} />, state);
  await expect.element(dialog.getByText('Is your wallet backed up?')).toBeVisible();
  // With the backup unknown, the dialog must not promise that the funds are unaffected.
  expect(dialog.getByText('does not affect my funds').query()).toBeNull();
  await dialog.picture('wipe-locked');
});

test('a failed backup is told, with the way out of it', async () => {
  const screen = await renderScreen(<SettingsDevice />, withFeatures({ unfinished_backup: true }));
  await expect.element(screen.getByText('Then wipe your Vexlon and set it up again')).toBeVisible();
  await screen.picture('device-backup-failed');
});

test('nobody is told that the coins of a wallet without a backup are safe from a wipe', async () => {
  const screen = await renderScreen(
    <WipeDeviceModal type="wipe-device" onCancel={() => {}} />,
    withFeatures({ unfinished_backup: true }),
  );
  await expect.element(screen.getByRole('alert')).toHaveTextContent('Device Mine is not backed up');
  // This one tick is enough here, as the point about unaffected funds is not offered without a
  // backup.
  await screen.getByText('I understand this action deletes').click();
  await expect.element(screen.getByRole('button', { name: 'Wipe memory' })).toBeEnabled();
  expect(screen.getByText('does not affect my funds').query()).toBeNull();
  await screen.picture('wipe-lost');
});

test('wiping needs both points', async () => {
  const screen = await renderScreen(
    <WipeDeviceModal type="wipe-device" onCancel={() => {}} />,
    withFeatures({ unfinished_backup: false }),
    { answers: { wipeDevice: () => new Promise(() => {}) } },
  );
  // The seeded `wipeDevice` never answers, so the dialog is still busy when the second half of the
  // double click arrives.
  const wipe = screen.getByRole('button', { name: 'Wipe memory' });
  await screen.getByText('I understand this action deletes').click();
  await expect.element(wipe).toBeDisabled();
  await screen.getByText('I understand this action does not').click();
  await expect.element(wipe).toBeEnabled();
  await screen.picture('wipe');
  // Two clicks in a row must lead to one call; the exact list below would show a second.
  await wipe.dblClick();
  expect(screen.store.calls.map(({ method }) => method)).toEqual(['wipeDevice']);
});

test('only another level of safety checks is sent to the device', async () => {
  const screen = await renderScreen(
    <SafetyChecks type="safety-checks" onCancel={() => {}} />,
    withFeatures({ safety_checks: 'PromptAlways' }),
    {
      answers: { applySettings: () => success({}) },
    },
  );
  const confirm = screen.getByRole('button', { name: 'Confirm' });
  // Nothing differs yet from the level the device already has.
  await expect.element(confirm).toBeDisabled();
  await screen.getByText('Strict', { exact: true }).click();
  await screen.picture('safety-checks');
  await confirm.click();
  // `toMatchObject` also compares the length of an array, so this allows no further call.
  expect(screen.store.calls).toMatchObject([
    { method: 'applySettings', params: { safety_checks: 'Strict' } },
  ]);
});

test('the debug page recolours the page until it is reset, and reports a bug without the device’s name', async () => {
  const screen = await renderScreen(<SettingsDebug />, withFeatures({}));
  await screen.picture('debug');
  // Reads the value in force on the root element, wherever it was set.
  const readColor = () => getComputedStyle(document.documentElement).getPropertyValue('--BG_WHITE');
  await screen.getByLabelText('BG_WHITE', { exact: true }).fill('#123456');
  await expect.poll(readColor).toBe('#123456');
  await screen.getByRole('button', { name: 'Reset' }).click();
  // Compares with the typed colour only, so the test does not depend on the colour of the theme.
  await expect.poll(readColor).not.toBe('#123456');

  // The mock keeps a real window from opening and records the address it was called with.
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  onTestFinished(() => open.mockRestore());
  await screen.getByRole('button', { name: 'Open issue' }).click();
  // `searchParams` decodes the text, so it can be compared as plain words and line breaks.
  const body = new URL(open.mock.calls[0]![0]!).searchParams.get('body');
  expect(body).toContain(' - Device: model S 2.5.1 regular\n');
  // "Mine" is the name of the test device, as the warning "Device Mine is not backed up" shows.
  expect(body).not.toContain('Mine');
});
