import { expect, test } from 'vitest';
import { setFirmwareStatus } from '../actions/firmware/firmwareActions.ts';
import { goto } from '../actions/router/goto.ts';
import { createState } from '../testing/createState.ts';
import { createTestStore } from '../testing/createTestStore.ts';
import { createDevice, createFeatures, createReport } from '../testing/records.ts';

const ilvar = createFeatures({ major_version: 1 });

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
    { state: createState({ firmware: { status, hasSeed: true }, orvel: { prevDevice } }) },
  );
  store.dispatch({
    type: '@orvel/update-selected-device',
    payload: createDevice({ connected: true, ...next }),
  });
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
  dispatch(setFirmwareStatus('waiting-for-bootloader'));
  if (!isHere) dispatch({ type: 'device-disconnect', payload: checked });
  dispatch({ type: 'device-connect', payload: createReport({ id: null, path: '2', mode: 'bootloader' }) });
  expect(getState().orvel.device).toMatchObject({ id });
  expect(getState().firmware.status).toBe('waiting-for-bootloader');
});
