import { expect, test } from 'vitest';
import { createState } from '../testing/createState.ts';
import { createTestStore } from '../testing/createTestStore.ts';
import { createDevice } from '../testing/records.ts';

test.each([
  ['check-seed', { id: 'other' }, 'initial'],
  ['waiting-for-bootloader', { id: 'other' }, 'initial'],
  ['waiting-for-bootloader', { id: 'checked' }, 'waiting-for-bootloader'],
  ['waiting-for-bootloader', { id: 'other', connected: false }, 'waiting-for-bootloader'],
  ['waiting-for-bootloader', { id: null, mode: 'bootloader' }, 'waiting-for-bootloader'],
] as const)('the seed check holds for one device: %s and %j lead to %s', (status, next, expected) => {
  const prevDevice = createDevice({ id: 'checked' });
  const store = createTestStore(
    {},
    { state: createState({ firmware: { status, hasSeed: true, prevDevice } }) },
  );
  store.dispatch({
    type: '@orvel/update-selected-device',
    payload: createDevice({ connected: true, ...next }),
  });
  expect(store.getState().firmware).toMatchObject({ status: expected, hasSeed: expected !== 'initial' });
});
