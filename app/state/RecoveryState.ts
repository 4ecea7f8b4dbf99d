export type RecoveryStatus =
  | 'initial'
  | 'select-word-count'
  | 'select-recovery-type'
  | 'waiting-for-confirmation'
  | 'in-progress'
  | 'finished';

export interface RecoveryState {
  /** The words are entered on a matrix. */
  advancedRecovery: boolean;
  wordsCount: 12 | 18 | 24;
  error?: string;
  status: RecoveryStatus;
}
