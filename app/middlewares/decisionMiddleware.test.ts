/*
 * Checks in a full test store that a deferred dialog which goes away unanswered still settles its
 * promise, with the value that fits its type.
 */
import { expect, test } from 'vitest';
import type { AppAction } from '../actions/AppAction.ts';
import { onCancel, openDeferredModal, openModal } from '../actions/modal/modalActions.ts';
import { createTestStore } from '../testing/createTestStore.ts';
import { createReport } from '../testing/records.ts';

test.each([
  onCancel(),
  openModal({ type: 'log' }),
  { type: 'device-disconnect', payload: createReport() },
  { type: 'ui-request_pin', payload: { device: createReport() } },
  { type: 'ui-close_window' },
] as AppAction[])('$type declines the open question', async (action) => {
  const { dispatch } = createTestStore();
  for (const [type, answer] of [
    ['metadata-provider', false],
    ['qr-reader', undefined],
    ['import-transaction', undefined],
  ] as const) {
    const decision = dispatch(openDeferredModal({ type }));
    await dispatch(action);
    expect(await decision).toBe(answer);
  }
});

test('a question waits through other actions, and its answer counts right after it has closed', async () => {
  const { dispatch, getState } = createTestStore();
  const replaced = dispatch(openDeferredModal({ type: 'metadata-provider' }));
  // Both questions have the same type, so only the comparison of their decision objects tells that
  // the first has been replaced and must be declined.
  const decision = dispatch(openDeferredModal({ type: 'metadata-provider' }));
  expect(await replaced).toBe(false);
  await dispatch({ type: '@guide/open' });

  // The state is read before the cancel, since the decision is gone from the modal afterwards.
  // Resolving with true then runs ahead of the queued microtask, whose later false changes nothing
  // because a promise settles once.
  const { modal } = getState();
  dispatch(onCancel());
  if (modal.context === '@modal/context-user' && modal.payload.type === 'metadata-provider')
    modal.payload.decision.resolve(true);
  expect(await decision).toBe(true);
});
