/*
 * Renders the seed check at a chosen status and looks at what it shows and what it asks of the
 * device. The store's recorded calls show whether a step has started anything.
 */
import { expect, test } from 'vitest';
import type { RecoveryState } from '../../state/RecoveryState.ts';
import { createDevice, createFeatures } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { Recovery } from './Recovery.tsx';

test('a double click on the number of words chooses nothing else', async () => {
  const screen = await renderScreen(
    <Recovery cancelable onCancel={() => {}} closeModalApp={() => {}} getBackgroundRoute={() => undefined} />,
    {
      orvel: { device: createDevice({ features: createFeatures({ major_version: 1 }) }) },
      recovery: { status: 'select-word-count' },
    },
  );
  // The second click falls where the next step has already taken the place of the word counts, and
  // must not pick a recovery type there.
  await screen.getByRole('button', { name: '12 words' }).dblClick();
  await expect.element(screen.getByText('Standard recovery')).toBeVisible();
  expect(screen.store.calls).toEqual([]);
});

// An empty error text is still a failure, since `Recovery` compares the error with undefined
// instead of testing its truth.
test.each<[Partial<RecoveryState>, string]>([
  [{}, 'Your backup is correct'],
  [{ error: 'The seed does not match' }, 'Backup check failed'],
  [{ error: '' }, 'Backup check failed'],
])('a seed check that has ended with %j says "%s"', async (outcome, heading) => {
  const screen = await renderScreen(
    <Recovery cancelable onCancel={() => {}} closeModalApp={() => {}} getBackgroundRoute={() => undefined} />,
    { orvel: { device: createDevice() }, recovery: { status: 'finished', ...outcome } },
  );
  await expect.element(screen.getByRole('heading', { name: heading })).toBeVisible();
  // One heading is the dialog's own, the other the outcome's.
  expect(screen.getByRole('heading', { name: /backup/i }).elements()).toHaveLength(2);
  await screen.picture(`seed-check-${heading}`);
});
