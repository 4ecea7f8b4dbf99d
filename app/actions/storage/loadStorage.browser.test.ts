/*
 * Runs loadStorage on a real database record and checks whether the choice about usage data counts
 * as made. A record without the confirmed field counts as confirmed, while no record or an
 * explicit false doesn't.
 */
import { expect, test } from 'vitest';
import { createStoredApp } from '../../testing/createStoredApp.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { removeAfterTest } from '../../testing/removeAfterTest.ts';
import type { AppAction } from '../AppAction.ts';
import type { Dispatch } from '../Thunk.ts';
import { loadStorage } from './loadStorage.ts';

test.each([
  [undefined, false],
  [{ enabled: false }, true],
  [{ enabled: true, confirmed: false }, false],
])('the stored choice %j about usage data counts as made: %s', async (record, confirmed) => {
  const { db, getState } = createStoredApp(crypto.randomUUID());
  removeAfterTest(db);
  if (record) await db.addItem('analytics', record, 'orvel');
  const actions: AppAction[] = [];
  const services = createTestStore({}, { services: { db } }).dispatch((_, __, all) => all);
  // The dispatch only collects actions, so the state stays as it was and a single action is
  // expected.
  await loadStorage()(
    ((action: AppAction) => actions.push(action)) as unknown as Dispatch,
    getState,
    services,
  );
  expect(actions).toMatchObject([{ payload: { analytics: { ...record, confirmed } } }]);
});
