export type BackupStatus = 'initial' | 'in-progress' | 'finished';

export interface BackupState {
  /** The keys of the points that the user has ticked. */
  userConfirmed: string[];
  status: BackupStatus;
  error?: string;
}
