/*
 * Decides from ticked checkboxes, held locks and the device's own features whether a backup may
 * start or go on, and how far it is. The two gates share one check and differ in their list of
 * checkboxes. The phase trusts the features over the outcome of the call.
 */
import type { Features } from '@orvel/connect';
import type { BackupState } from '../../state/BackupState.ts';
import {
  AFTER_BACKUP_CHECKBOXES,
  type BackupCheckbox,
  PRE_BACKUP_CHECKBOXES,
} from '../../tables/BACKUP_CHECKBOXES.ts';
import { LOCK_DEVICE, type LockId } from '../../tables/LOCKS.ts';

const isReady = (checkboxes: BackupCheckbox[], userConfirmed: string[], locks: LockId[]) =>
  checkboxes.every(({ key }) => userConfirmed.includes(key)) && !locks.includes(LOCK_DEVICE);

export const canStartBackup = (userConfirmed: string[], locks: LockId[]): boolean =>
  isReady(PRE_BACKUP_CHECKBOXES, userConfirmed, locks);

export const canContinueBackup = (userConfirmed: string[], locks: LockId[] = []): boolean =>
  isReady(AFTER_BACKUP_CHECKBOXES, userConfirmed, locks);

export const isBackedUp = ({ needs_backup, unfinished_backup }: Features): boolean =>
  !needs_backup && !unfinished_backup;

/** How far the backup of this device is. A call that went well may have been another device's. */
export const getBackupPhase = (
  { status, error }: BackupState,
  features: Features,
): 'initial' | 'in-progress' | 'done' | 'failed' => {
  if (status !== 'finished') return status;
  // An unfinished backup on the device counts as failed even when the call gave no error.
  if (error !== undefined || features.unfinished_backup) return 'failed';
  // No error, but needs_backup still set: this device hasn't been backed up, so it is back at
  // "initial".
  return isBackedUp(features) ? 'done' : 'initial';
};
