/*
 * Mounts the whole onboarding at a chosen step with a made-up device and state, then checks the
 * screen, the calls sent to the device and the step that follows. The prerequisite is worked out
 * from the store as it stands, so a test changes what is shown through the state alone. Stages
 * that would need a real device to get there, such as a recovery in progress, are set up as
 * separate renders.
 */
import type { Features } from '@orvel/connect';
import { expect, test } from 'vitest';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { AppState } from '../../state/AppState.ts';
import type { OnboardingStepId } from '../../state/OnboardingState.ts';
import type { Patch } from '../../testing/createState.ts';
import { success } from '../../testing/createTestStore.ts';
import { createDevice, createFeatures, createReport } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { getPrerequisite } from '../../utils/device/getPrerequisite.ts';
import { ONBOARDING_STEPS } from '../../utils/onboarding/ONBOARDING_STEPS.ts';
import { Onboarding } from './Onboarding.tsx';

const App = () => <Onboarding prerequisite={useSelector(getPrerequisite)} />;

/**
 * The connected device is held against lostDevice, and one with another id is reported as
 * different. Entries in the given state replace whole top-level keys. Only resetDevice has an
 * answer prepared here.
 */
const show = (activeStepId: OnboardingStepId, device: AppDevice | undefined, state: Patch<AppState> = {}) =>
  renderScreen(
    <App />,
    {
      router: { app: 'onboarding' },
      onboarding: { reducerEnabled: true, activeStepId },
      orvel: { device, lostDevice: createDevice(), transport: { type: 'bridge' } },
      ...state,
    } as Patch<AppState>,
    { answers: { resetDevice: () => success({}) } },
  );

/**
 * A device without a wallet; the given features come last and can override even initialized.
 */
const empty = (features: Partial<Features> = {}) =>
  createDevice({ mode: 'initialize', features: createFeatures({ initialized: false, ...features }) });
/**
 * Questions from the device reach the steps through the modal state.
 */
const asks = (windowType: string): Patch<AppState> => ({
  modal: { context: '@modal/context-device', device: createReport(), windowType },
});

test.each(ONBOARDING_STEPS.map(({ id }) => id))(
  'step "%s" with no device, another one and a request for the PIN',
  async (step) => {
    // Each case is unmounted before the next, or the queries would find two screens at once.
    const unplugged = await show(step, undefined);
    await expect.element(unplugged.getByTestId('@connect-device-prompt')).toBeVisible();
    await unplugged.unmount();

    const other = await show(step, { ...empty(), id: 'B' });
    // These two steps go on with whichever device is plugged in; the others expect exactly one
    // warning.
    const isTakenAsItIs = step === 'welcome' || step === 'recovery';
    expect(other.getByText('You are using a different Vexlon').elements()).toHaveLength(
      isTakenAsItIs ? 0 : 1,
    );
    if (step === 'backup') await other.picture('steps-different');
    await other.unmount();

    const locked = await show(
      step,
      createDevice({ features: createFeatures({ major_version: 1 }) }),
      asks('ui-request_pin'),
    );
    await expect.element(locked.getByTestId('@pin')).toBeVisible();
    if (step === 'final') await locked.picture('steps-pin');
  },
);

test('a device that can make Shamir shares offers them', async () => {
  const screen = await show('reset-device', empty({ capabilities: ['Capability_Shamir'] }));
  await screen.picture('steps-shamir');
  await screen.getByText('Shamir share backup').click();
  await expect.poll(() => screen.store.getState().onboarding.activeStepId).toBe('security');
  // Picking Shamir has to reach the device as backup type 1, in a single call and with no further
  // question in between.
  expect(screen.store.calls).toMatchObject([{ method: 'resetDevice', params: { backup_type: 1 } }]);
});

// No error isn't enough for success: the device's own flags are looked at too. With
// unfinished_backup the same finished status reads as failed, and with needs_backup it asks for a
// backup to be created.
test.each([
  [{}, undefined, 'Wallet backup complete'],
  [{}, 'Cancelled', 'Backup failed'],
  [{ unfinished_backup: true }, undefined, 'Backup failed'],
  [{ needs_backup: true }, undefined, 'Create backup'],
])('a finished backup with the device’s %j and the error %s says "%s"', async (features, error, heading) => {
  const screen = await show('backup', createDevice({ features: createFeatures(features) }), {
    backup: { status: 'finished', error },
  });
  await expect.element(screen.getByRole('heading', { level: 2 })).toHaveTextContent(heading);
  if (error) await screen.picture('steps-backup-failed');
});

test('a failed recovery isn’t called completed because a device with a wallet is there', async () => {
  const screen = await show('recovery', createDevice(), {
    recovery: { status: 'finished', error: 'Cancelled' },
  });
  await expect.element(screen.getByRole('heading', { level: 2 })).toHaveTextContent('Recovery failed');
  await screen.picture('steps-recovery-failed');
});

test('an Ilvar’s recovery passes on the choices and the keys', async () => {
  const device = empty({ major_version: 1 });
  const choices = await show('recovery', device);
  await choices.picture('steps-word-count');
  await choices.getByText('18 words').click();
  await choices.picture('steps-recovery-type');
  await choices.getByRole('button', { name: /Advanced recovery/ }).click();
  // The word count is kept until the type is chosen, and one call carries both: 18 words, and type
  // 1 for advanced.
  expect(choices.store.calls).toMatchObject([
    { method: 'recoveryDevice', params: { word_count: 18, type: 1 } },
  ]);
  await choices.unmount();

  const words = await show('recovery', device, {
    recovery: { status: 'in-progress' },
    ...asks('WordRequestType_Plain'),
  });
  // Typing narrows the list of words; the chosen word is sent, not the two letters typed.
  await words.getByRole('combobox').fill('ab');
  await words.picture('steps-words');
  await words.getByText('about').click();
  expect(words.store.calls).toMatchObject([{ method: 'uiResponse', params: { payload: 'about' } }]);
  await words.unmount();

  const keys = await show('recovery', device, {
    recovery: { status: 'in-progress' },
    ...asks('WordRequestType_Matrix9'),
  });
  await keys.picture('steps-matrix');
  // The key's number goes out as the text 8, not as a number.
  await keys.getByTestId('@recovery/word-input-advanced/8').click();
  expect(keys.store.calls).toMatchObject([{ method: 'uiResponse', params: { payload: '8' } }]);
});

test('an Ilvar with firmware isn’t flashed straight from its bootloader', async () => {
  const features = createFeatures({ major_version: 1, firmware_present: true });
  const screen = await show(
    'firmware',
    createDevice({ id: null, mode: 'bootloader', firmware: 'unknown', features }),
  );
  await expect.element(screen.getByText('Vexlon is in bootloader mode')).toBeVisible();
  // Looks once without waiting, which is enough because the check before it has waited for the
  // screen.
  expect(screen.getByRole('button', { name: 'Install' }).query()).toBeNull();
  await screen.picture('steps-bootloader');
});

test('a new device can’t be taken to the next step before it has started its firmware', async () => {
  const device = createDevice({ id: null, mode: 'bootloader', firmware: 'none' });
  const screen = await show('firmware', device, {
    firmware: { status: 'wait-for-reboot', installingProgress: 100 },
  });
  // Full progress isn't the end of the step: while the status still waits for the reboot, the
  // button stays disabled.
  await expect.element(screen.getByRole('button', { name: 'Continue' })).toBeDisabled();
});

test.each([
  ['valid', 'Firmware ready'],
  ['unknown', 'No update found'],
] as const)('firmware of which the makers’ list says "%s" is called "%s"', async (firmware, heading) => {
  // The empty device is spread first, so that the firmware state under test replaces its own.
  const screen = await show('firmware', { ...empty(), firmware });
  await expect.element(screen.getByRole('heading', { level: 2 })).toHaveTextContent(heading);
  await screen.picture(`steps-firmware-${firmware}`);
  await screen.getByRole('button', { name: 'Continue' }).click();
  await expect.poll(() => screen.store.getState().onboarding.activeStepId).toBe('create-or-recover');
});
