/*
 * Sends updater reports to a test store that starts in a chosen update state, then checks the
 * resulting state and the toasts. The cases centre on which reports a busy updater ignores.
 */
import { expect, test } from 'vitest';
import type { DesktopUpdateState } from '../../state/DesktopUpdateState.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { available, checking, error } from './desktopUpdateActions.ts';

const latest = { version: '23.0.0', releaseDate: '' };
const open = (desktopUpdate: Partial<DesktopUpdateState>) =>
  createTestStore({}, { state: createState({ desktopUpdate }) });

// The last two rows differ only in the window: once the dialog is hidden it no longer holds back
// an unprompted check.
test.each([
  ['downloading', 'hidden', 'downloading'],
  ['ready', 'hidden', 'ready'],
  ['early-access-enable', 'maximized', 'early-access-enable'],
  ['early-access-enable', 'hidden', 'available'],
] as const)('the hourly check turns "%s" with a %s window into "%s"', (state, window, after) => {
  const store = open({ state, window, latest });
  store.dispatch(checking({ isManualCheck: false }));
  store.dispatch(available({ ...latest, isManualCheck: false }));
  expect(store.getState().desktopUpdate.state).toBe(after);
});

test('a failed installation is told in its own words', () => {
  const store = open({ state: 'not-available' });
  store.dispatch(error({ message: 'No', isInstallation: true }));
  expect(store.toasts).toMatchObject([{ entry: { type: 'auto-updater-not-installed' } }]);
});

// In the last row the flag is missing, not false, so the error gets through although a `ready`
// update ignores unprompted checks.
test.each([
  ['checking', false, 0],
  ['checking', true, 1],
  ['ready', undefined, 1],
] as const)('an error while %s (manual: %s) gives %i toasts', (state, isManualCheck, toasts) => {
  const store = open({ state, latest });
  store.dispatch(error({ message: 'No', isManualCheck }));
  expect(store.toasts).toHaveLength(toasts);
  // The state is reset even in the row where no toast appears.
  expect(store.getState().desktopUpdate).toMatchObject({ state: 'not-available', latest: undefined });
});
