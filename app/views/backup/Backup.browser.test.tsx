/*
 * Tests which view Backup shows for a given mix of device features and backup state, and the way
 * from a finished backup to the PIN. Both tests render through show, which builds the device and
 * the store and replaces the leave callbacks with a mock.
 */
import type { Features } from '@orvel/connect';
import { expect, test, vi } from 'vitest';
import type { BackupState } from '../../state/BackupState.ts';
import { AFTER_BACKUP_CHECKBOXES } from '../../tables/BACKUP_CHECKBOXES.ts';
import type { Patch } from '../../testing/createState.ts';
import { success } from '../../testing/createTestStore.ts';
import { createDevice, createFeatures } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { Backup } from './Backup.tsx';

/**
 * The defaults describe a device whose backup is done and intact, so a test names only what
 * differs. The PIN change is answered with success.
 */
const show = async (features: Partial<Features>, backup: Patch<BackupState> = {}) => {
  // One mock serves as both onCancel and closeModalApp, so a test sees that the dialog was left
  // but not by which of the two.
  const leave = vi.fn();
  const screen = await renderScreen(
    <Backup cancelable={false} onCancel={leave} closeModalApp={leave} getBackgroundRoute={() => undefined} />,
    {
      orvel: {
        device: createDevice({
          features: createFeatures({ needs_backup: false, unfinished_backup: false, ...features }),
        }),
      },
      backup,
    },
    { answers: { changePin: () => success({ message: 'PIN changed' }) } },
  );
  return { ...screen, leave };
};

// The first two rows leave the backup state untouched and reach the "already" views. The third
// shows that a finished state doesn't count while the device still says it needs a backup. The
// fourth has an error and gets the failure of this visit instead.
test.each<[Partial<Features>, Patch<BackupState>, string]>([
  [{}, {}, 'Backup already finished'],
  [{ unfinished_backup: true }, {}, 'Backup failed'],
  [{ needs_backup: true }, { status: 'finished' }, 'Create backup'],
  [{ unfinished_backup: true }, { status: 'finished', error: 'Cancelled' }, 'Backup failed'],
])('a device with %j and the state %j show "%s"', async (features, backup, heading) => {
  const screen = await show(features, backup);
  await expect.element(screen.getByRole('heading')).toHaveTextContent(heading);
  // The status is part of the file name because two rows share the heading "Backup failed";
  // without it the second picture would take the name of the first.
  await screen.picture(`backup-${heading.split(' ').join('-')}-${backup.status}`);
});

test('the way on to the PIN opens with the three rules for the seed', async () => {
  // The finished status skips the "already finished" view, which needs the initial one, and so
  // leads to the checkboxes.
  const screen = await show({}, { status: 'finished' });
  const next = screen.getByRole('button', { name: 'Create PIN' });
  for (const { key } of AFTER_BACKUP_CHECKBOXES) {
    // Checked before each click, so the button is shown to stay disabled after none, one and two
    // of the three ticks.
    await expect.element(next).toBeDisabled();
    await screen.getByTestId(`@backup/check-item/${key}`).click();
  }
  await next.click();
  // Leaving comes only after the PIN change has been answered, hence the poll. The next line then
  // proves that this was the one call made to the device.
  await expect.poll(() => screen.leave.mock.calls.length).toBe(1);
  expect(screen.store.calls).toMatchObject([{ method: 'changePin' }]);
});
