/*
 * Checks messages, blocked actions and toasts through a test store: each test dispatches actions
 * and then reads the state they lead to. The middlewares are not called directly, so a result also
 * depends on the reducers and the other middlewares of that store.
 */
import { expect, test } from 'vitest';
import { checkMessageSystemConfig } from '../actions/messageSystem/messageSystemActions.ts';
import { openModal } from '../actions/modal/modalActions.ts';
import { addToast } from '../actions/notifications/addNotification.ts';
import { setProcessMode, updateTorStatus } from '../actions/orvel/orvelActions.ts';
import { saveCoinProtocol } from '../actions/protocol/protocolActions.ts';
import type { MessageSystemConfig } from '../state/MessageSystemState.ts';
import { createState } from '../testing/createState.ts';
import { createTestStore } from '../testing/createTestStore.ts';
import { createDevice } from '../testing/records.ts';

test('messages are sorted by category, and follow what they depend on', () => {
  const { dispatch, getState } = createTestStore();
  const look = { priority: 1, variant: 'info', content: { en: 'Hello' } } as const;
  // The first message has no conditions and applies at once. The second waits for Tor, so it is
  // missing from the first result.
  const actions: MessageSystemConfig['actions'] = [
    { conditions: [], message: { id: 'both', category: ['banner', 'modal'], ...look } },
    { conditions: [{ settings: [{ tor: true }] }], message: { id: 'tor', category: 'banner', ...look } },
  ];
  dispatch({
    type: '@message-system/fetch-config-success-update',
    payload: { sequence: 1, actions },
    isRemote: true,
  });
  expect(getState().messageSystem.validMessages).toEqual({ banner: ['both'], modal: ['both'], context: [] });
  // No new configuration is sent here: the change of the Tor status alone has to bring the second
  // message in.
  dispatch(updateTorStatus(true));
  expect(getState().messageSystem.validMessages.banner).toEqual(['both', 'tor']);
});

test.each([
  [5.9, false],
  [6, true],
])('a configuration that is %d hours old is renewed: %s', (hours, isRenewed) => {
  // An hour is 3,600,000 ms, so 5.9 hours are 21,240,000 ms and leave six minutes to the limit.
  // Exactly 6 hours already count as too old.
  const timestamp = Date.now() - hours * 3_600_000;
  const { dispatch, getState } = createTestStore(
    {},
    { state: createState({ messageSystem: { timestamp } }) },
  );
  dispatch(checkMessageSystemConfig());
  // The state is read without waiting, so the timestamp has to move during the dispatch itself.
  expect(getState().messageSystem.timestamp > timestamp).toBe(isRenewed);
});

test.each(['sign-tx', 'confirm-addr'] as const)('in the mode %s the core closes no dialog', (mode) => {
  const device = createDevice({ state: 'wallet@A:1' });
  const { dispatch, getState } = createTestStore(
    {},
    { state: createState({ devices: [device], orvel: { device } }) },
  );
  // While the mode is set, 'ui-close_window' must leave the dialog alone. The later call without a
  // mode clears it, and the same action then closes the dialog.
  dispatch(setProcessMode(device, mode));
  dispatch(openModal({ type: 'log' }));
  dispatch({ type: 'ui-close_window' });
  expect(getState().modal.context).toBe('@modal/context-user');
  dispatch(setProcessMode(device));
  dispatch({ type: 'ui-close_window' });
  expect(getState().modal.context).toBe('@modal/context-none');
});

test('a second payment link closes the toast of the first, and no other', () => {
  const { dispatch, getState } = createTestStore();
  dispatch(addToast({ type: 'clear-storage' }));
  for (const address of ['first', 'second']) {
    dispatch(saveCoinProtocol('bitcoin', address));
    dispatch(addToast({ type: 'coin-scheme-protocol', scheme: 'bitcoin', address, autoClose: false }));
  }
  // The closed entry of the first link is still in the list, so it is filtered out here. The
  // newest entry comes first.
  expect(getState().notifications.filter(({ closed }) => !closed)).toMatchObject([
    { address: 'second' },
    { type: 'clear-storage' },
  ]);
});
