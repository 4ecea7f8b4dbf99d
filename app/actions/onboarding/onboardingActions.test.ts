/*
 * Drives the onboarding actions through a test store and checks the active step and the state they
 * leave behind. Each test enters by the router, then sends actions as the interface and the device
 * would. Covered are the walk along both paths, a device swapped during the firmware step, telling
 * the first device from others, and starting again.
 */
import { expect, test } from 'vitest';
import type { AppDevice } from '../../state/AppDevice.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { createDevice, createReport } from '../../testing/records.ts';
import { isDeviceDifferent } from '../../utils/onboarding/onboardingSteps.ts';
import { setFirmwareStatus } from '../firmware/firmwareActions.ts';
import { setRecoveryStatus } from '../recovery/recoveryActions.ts';
import { goto } from '../router/goto.ts';
import { addPath, goToNextStep, goToPreviousStep, goToStep, restartOnboarding } from './onboardingActions.ts';

/**
 * `step` reads the store anew at each call, so it shows the step after the latest action.
 */
const open = async (device?: AppDevice) => {
  const store = createTestStore({}, { state: createState({ orvel: { device } }) });
  await store.dispatch(goto('onboarding-index'));
  return { ...store, step: () => store.getState().onboarding.activeStepId };
};

test.each([
  ['create', ['reset-device', 'security', 'backup', 'set-pin', 'coins', 'final']],
  ['recovery', ['recovery', 'security', 'set-pin', 'coins', 'final']],
] as const)('the path "%s" leads through its steps, also after a change of mind', async (path, steps) => {
  const { dispatch, step } = await open();
  dispatch(goToStep('create-or-recover'));
  dispatch(addPath(path === 'create' ? 'recovery' : 'create'));
  // The other path is taken first, with one step forward and one back. Going back lands on
  // `create-or-recover`, which drops both paths, so the steps that follow come from the second
  // choice alone.
  dispatch(goToNextStep());
  dispatch(goToPreviousStep());
  dispatch(addPath(path));
  for (const expected of steps) {
    dispatch(goToNextStep());
    expect(step()).toBe(expected);
  }
  // Past `final` there is no neighbour, and the action throws instead of staying where it is.
  expect(() => dispatch(goToNextStep())).toThrow('no next step exists');
});

test('a device that comes out of the firmware step with a wallet is led to the exit', async () => {
  const { dispatch, step } = await open(createDevice());
  dispatch(setFirmwareStatus('done'));
  dispatch(goToStep('firmware'));
  expect(step()).toBe('firmware');
  dispatch(goToNextStep());
  expect(step()).toBe('welcome');
});

test.each(['initial', 'waiting-for-bootloader'] as const)(
  'a wallet that takes the place of an empty device isn’t given firmware: %s',
  async (status) => {
    // An empty device has no id and no features yet, so the wallet that follows can't be matched
    // to it by id.
    const empty = createDevice({ id: null, mode: 'bootloader', firmware: 'none', features: undefined });
    const { dispatch, getState, step } = await open(empty);
    dispatch(goToStep('firmware'));
    dispatch(setFirmwareStatus(status));
    dispatch({ type: 'device-disconnect', payload: createReport({ id: null }) });
    dispatch({ type: '@orvel/select-device', payload: createDevice({ firmware: 'outdated' }) });
    expect(step()).toBe('welcome');
    // The status has to fall back along with the step, or an installation begun for the empty
    // device would carry over to the wallet.
    expect(getState().firmware.status).toBe('initial');
  },
);

test('the device of the beginning is told from another at its cable', async () => {
  const store = createTestStore();
  const { dispatch, getState } = store;
  // The path stands for the cable: A sits at '1', and B first comes and goes at '2'.
  const plug = (id: string, path = '1') =>
    dispatch({ type: 'device-connect', payload: createReport({ id, path }) });
  const unplug = (id: string, path = '1') =>
    dispatch({ type: 'device-disconnect', payload: createReport({ id, path }) });
  plug('A');
  await dispatch(goto('onboarding-index'));
  // A second device that leaves its own cable doesn't count as the loss of the first.
  plug('B', '2');
  unplug('B', '2');
  expect(getState().orvel.lostDevice).toBeUndefined();

  unplug('A');
  // Each takes the cable of A in turn. A comes last, to show that it is still recognised after two
  // others.
  for (const [id, isDifferent] of [
    ['B', true],
    ['C', true],
    ['A', false],
  ] as const) {
    plug(id);
    expect(isDeviceDifferent(getState())).toBe(isDifferent);
    unplug(id);
  }
  plug('B');
  // Restarting makes the connected device the new point of comparison, so B, different a moment
  // ago, no longer is.
  dispatch(restartOnboarding());
  expect(isDeviceDifferent(getState())).toBe(false);
});

test('starting again forgets what was done, and leaving ends the first run', async () => {
  const { dispatch, getState } = await open();
  dispatch({ type: '@backup/set-status', payload: 'finished' });
  dispatch(setFirmwareStatus('done'));
  dispatch(setRecoveryStatus('finished'));
  dispatch(restartOnboarding());
  const initial = { status: 'initial' };
  expect(getState()).toMatchObject({
    backup: initial,
    firmware: initial,
    recovery: initial,
    orvel: { flags: { initialRun: true } },
  });

  // The first run outlasts a restart and ends when the router leaves onboarding.
  await dispatch(goto('orvel-index'));
  expect(getState()).toMatchObject({
    onboarding: { reducerEnabled: false },
    orvel: { flags: { initialRun: false } },
  });
});
