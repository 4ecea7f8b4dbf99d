/*
 * Drives the update flow in a test store with device events, page changes and status changes, then
 * reads the firmware state, the selected device or the open app. An update has to follow its
 * device through restarts, and has to be dropped when another device takes its place or the user
 * leaves the page. A bootloader reports no id, so many cases turn on what else can tell two
 * devices apart: the features, the firmware, and whether the known device is still connected.
 */
import { expect, test } from 'vitest';
import { toggleRememberDevice } from '../actions/device/deviceActions.ts';
import { setFirmwareStatus } from '../actions/firmware/firmwareActions.ts';
import { closeModalApp } from '../actions/router/closeModalApp.ts';
import { goto } from '../actions/router/goto.ts';
import { createState } from '../testing/createState.ts';
import { createTestStore } from '../testing/createTestStore.ts';
import { createDevice, createFeatures, createReport } from '../testing/records.ts';
import { getPrerequisite } from '../utils/device/getPrerequisite.ts';

/**
 * With these features a bootloader without an id no longer passes for the checked device, as the
 * last row below shows.
 */
const ilvar = createFeatures({ major_version: 1 });

// Each row gives the status, what differs in the arriving device, and the status expected
// afterwards. An absent device is not judged at all, and a bootloader without an id gets the
// benefit of the doubt unless its features speak against it.
test.each([
  ['check-seed', { id: 'other' }, 'initial'],
  ['waiting-for-bootloader', { id: 'other' }, 'initial'],
  ['waiting-for-bootloader', { id: 'checked' }, 'waiting-for-bootloader'],
  ['waiting-for-bootloader', { id: 'other', connected: false }, 'waiting-for-bootloader'],
  ['waiting-for-bootloader', { id: null, mode: 'bootloader' }, 'waiting-for-bootloader'],
  ['waiting-for-bootloader', { id: null, mode: 'bootloader', features: ilvar }, 'initial'],
] as const)('the seed check holds for one device: %s and %j lead to %s', (status, next, expected) => {
  const prevDevice = createDevice({ id: 'checked' });
  const store = createTestStore(
    {},
    { state: createState({ firmware: { status, hasSeed: true, prevDevice } }) },
  );
  // The row is spread last, so that its own connected value can replace the default of true.
  store.dispatch({
    type: '@orvel/update-selected-device',
    payload: createDevice({ connected: true, ...next }),
  });
  // A reset drops hasSeed together with the status, so what was found out about one wallet is not
  // carried over to the next device.
  expect(store.getState().firmware).toMatchObject({ status: expected, hasSeed: expected !== 'initial' });
});

test.each([
  [true, 'checked'],
  [false, null],
])('a bootloader is taken for the updated device only while that one is away: %s', async (isHere, id) => {
  const { dispatch, getState } = createTestStore();
  const checked = createReport({ id: 'checked' });
  dispatch({ type: 'device-connect', payload: checked });
  await dispatch(goto('firmware-index'));
  // Setting this status remembers the selected device as the previous one. It has to happen while
  // that device is still connected, because the bootloader is compared with it later.
  dispatch(setFirmwareStatus('waiting-for-bootloader'));
  if (!isHere) dispatch({ type: 'device-disconnect', payload: checked });
  dispatch({ type: 'device-connect', payload: createReport({ id: null, path: '2', mode: 'bootloader' }) });
  expect(getState().orvel.device).toMatchObject({ id });
  // The status survives both ways: either the selection stays where it was, or the bootloader is
  // accepted as the device that restarted.
  expect(getState().firmware.status).toBe('waiting-for-bootloader');
});

test.each(['firmware-index', 'firmware-custom'] as const)(
  'an update that the user has left doesn’t go on in the next one: %s',
  async (name) => {
    const { dispatch, getState } = createTestStore();
    dispatch({ type: 'device-connect', payload: createReport() });
    await dispatch(goto(name));
    dispatch(setFirmwareStatus('waiting-for-bootloader'));
    // Makes sure that there is something to clear, as the check after leaving would otherwise
    // prove nothing.
    expect(getState().firmware.prevDevice?.id).toBe('A');
    await dispatch(goto('orvel-index'));
    const { status, prevDevice } = getState().firmware;
    expect([status, prevDevice]).toEqual(['initial', undefined]);
  },
);

test('a device that restarts once its update is closed is not set up anew', async () => {
  const { dispatch, getState } = createTestStore();
  // As it was when the upload began: a bootloader tells no id.
  const features = createFeatures({ bootloader_mode: true, firmware_present: false });
  const bootloader = createReport({ id: null, mode: 'bootloader', firmware: 'none', features });
  await dispatch(goto('firmware-index'));
  dispatch({ type: 'device-connect', payload: bootloader });
  await expect.poll(() => getState().orvel.device?.mode).toBe('bootloader');
  // The page is closed before the device restarts, so its return finds no update that could claim
  // it.
  await dispatch(closeModalApp());
  dispatch({ type: 'device-disconnect', payload: bootloader });
  dispatch({ type: 'device-connect', payload: createReport() });
  await expect.poll(() => getState().orvel.device?.mode).toBe('normal');
  expect(getState().router.app).toBe('dashboard');
});

test('a device without firmware is shown in place of a remembered wallet, but only if it may be its own', () => {
  const { dispatch, getState } = createTestStore();
  const plug = (type: 'connect' | 'disconnect', report: Parameters<typeof createReport>[0]) =>
    dispatch({ type: `device-${type}`, payload: createReport(report) });
  const empty = { id: null, path: '2', mode: 'bootloader', features: { firmware_present: false } } as const;
  plug('connect', {});
  // A remembered wallet stays selected after it is unplugged, which gives the later devices
  // something to replace.
  dispatch(toggleRememberDevice(getState().orvel.device!));
  // The wallet is still connected here, so an empty bootloader on another path must be a second
  // device and may not displace it.
  plug('connect', empty);
  expect(getState().orvel.device?.id).toBe('A');
  plug('disconnect', empty);
  plug('disconnect', {});
  // None of these can be the absent wallet's own device without firmware: the first has firmware,
  // the second has another major version, and the third has a different id.
  for (const other of [
    { ...empty, features: { firmware_present: true } },
    { ...empty, features: { firmware_present: false, major_version: 1 } },
    { id: 'B', path: '2', mode: 'initialize' },
  ] as const) {
    plug('connect', other);
    expect(getState().orvel.device?.id).toBe('A');
    // Unplugging each one lets the next arrive with only the remembered wallet in place.
    plug('disconnect', other);
  }
  plug('connect', empty);
  expect(getState().orvel.device?.id).toBeNull();
  // The app is set to the dashboard so that the result doesn't depend on the page that the store
  // is on.
  expect(getPrerequisite({ ...getState(), router: { ...getState().router, app: 'dashboard' } })).toBe(
    'firmware-missing',
  );
});

test.each([
  ['none', 'error'],
  ['unknown', 'initial'],
] as const)(
  'after a failure the installation goes on only in a device that it has emptied: %s',
  async (firmware, status) => {
    const { dispatch, getState } = createTestStore();
    await dispatch(goto('firmware-index'));
    // The failure is set with no device attached, so the device that follows arrives as a new
    // selection, the action for which the middleware asks whether it is a stranger. A bootloader
    // with "none" as its firmware keeps the error state, while "unknown" resets it.
    dispatch({ type: '@firmware/set-error', payload: 'Device disconnected' });
    dispatch({ type: 'device-connect', payload: createReport({ id: null, mode: 'bootloader', firmware }) });
    expect(getState().firmware.status).toBe(status);
  },
);
