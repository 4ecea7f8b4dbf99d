import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import type { BackupStatus } from '../../state/BackupState.ts';
import type { FirmwareUpdateStatus } from '../../state/FirmwareState.ts';
import type { OnboardingPath, OnboardingStepId } from '../../state/OnboardingState.ts';
import type { RecoveryState, RecoveryStatus } from '../../state/RecoveryState.ts';
import type { NoFields } from './NoFields.ts';

/** The steps of setting up, updating, backing up and recovering a device. */
export interface FlowActions {
  '@onboarding/go-to-substep': { subStepId: string };
  '@onboarding/set-step-active': { stepId: OnboardingStepId };
  '@onboarding/add-path': { payload: OnboardingPath };
  '@onboarding/remove-path': { payload: OnboardingPath[] };
  '@onboarding/reset-onboarding': NoFields;
  '@onboarding/enable-onboarding-reducer': { payload: boolean };

  '@firmware/set-update-status': { payload: FirmwareUpdateStatus };
  '@firmware/set-target-release': { payload: DeviceReport['firmwareRelease'] };
  '@firmware/remember-previous-device': { payload: AppDevice };
  '@firmware/set-error': { payload?: string };
  '@firmware/toggle-has-seed': NoFields;
  '@firmware/set-intermediary-installed': { payload: boolean };
  '@firmware/reset-reducer': NoFields;

  '@recovery/recovery-set-words-count': { payload: RecoveryState['wordsCount'] };
  '@recovery/recovery-set-advanced-recovery': { payload: boolean };
  '@recovery/set-error': { payload?: string };
  '@recovery/set-status': { payload: RecoveryStatus };
  '@recovery/reset-reducer': NoFields;

  '@backup/toggle-checkbox-by-key': { payload: string };
  '@backup/set-status': { payload: BackupStatus };
  '@backup/set-error': { payload?: string };
  '@backup/reset-reducer': NoFields;
  '@backup/done': { payload: AppDevice };
}
