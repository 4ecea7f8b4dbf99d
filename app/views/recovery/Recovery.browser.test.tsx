import { expect, test } from 'vitest';
import type { RecoveryState } from '../../state/RecoveryState.ts';
import { createDevice } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { Recovery } from './Recovery.tsx';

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
  expect(screen.getByRole('heading', { name: /backup/i }).elements()).toHaveLength(2);
  await screen.picture(`seed-check-${heading}`);
});
