import type { MethodParams } from '@orvel/connect';
import type { RecoveryState, RecoveryStatus } from '../../state/RecoveryState.ts';
import { DEFAULT_PASSPHRASE_PROTECTION } from '../../tables/RENDERER_CONSTANTS.ts';
import { isMajorVersionOne } from '../../utils/device/deviceTraits.ts';
import type { ActionOf } from '../AppAction.ts';
import { updatePassphraseMode } from '../device/deviceActions.ts';
import { showFailure } from '../device/walletCalls.ts';
import { addPath, goToStep } from '../onboarding/onboardingActions.ts';
import { goto } from '../router/goto.ts';
import type { Thunk } from '../Thunk.ts';

export const setWordsCount = (
  payload: RecoveryState['wordsCount'],
): ActionOf<'@recovery/recovery-set-words-count'> => ({
  type: '@recovery/recovery-set-words-count',
  payload,
});

export const setAdvancedRecovery = (
  payload: boolean,
): ActionOf<'@recovery/recovery-set-advanced-recovery'> => ({
  type: '@recovery/recovery-set-advanced-recovery',
  payload,
});

export const setRecoveryError = (payload?: string): ActionOf<'@recovery/set-error'> => ({
  type: '@recovery/set-error',
  payload,
});

export const setRecoveryStatus = (payload: RecoveryStatus): ActionOf<'@recovery/set-status'> => ({
  type: '@recovery/set-status',
  payload,
});

export const resetRecoveryReducer = (): ActionOf<'@recovery/reset-reducer'> => ({
  type: '@recovery/reset-reducer',
});

/** By these codes the device says that it has compared the words. */
const SEED_VERDICTS = ['Failure_DataError', 'Failure_ProcessError'];

/** Has the selected device ask for a seed. */
const enterSeed =
  (params: MethodParams<'recoveryDevice'>): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const {
      orvel: { device },
      recovery,
    } = getState();
    if (!device?.features) return;
    dispatch(setRecoveryError());
    dispatch(
      setRecoveryStatus(isMajorVersionOne(device.features) ? 'waiting-for-confirmation' : 'in-progress'),
    );
    const response = await connect.recoveryDevice({
      device: { path: device.path },
      type: recovery.advancedRecovery ? 1 : 0,
      word_count: recovery.wordsCount,
      enforce_wordlist: true,
      ...params,
    });
    if (!response.success && params.dry_run && !SEED_VERDICTS.includes(response.payload.code ?? '')) {
      // A wrong PIN, a refusal or a pulled cable says nothing of the backup.
      dispatch(showFailure(response.payload.error));
      dispatch(setRecoveryStatus('initial'));
      return;
    }
    if (!response.success) dispatch(setRecoveryError(response.payload.error));
    else if (!params.dry_run) dispatch(updatePassphraseMode(device, DEFAULT_PASSPHRASE_PROTECTION));
    dispatch(setRecoveryStatus('finished'));
  };

/** Compares a written seed with the device's own, and changes nothing. */
export const checkSeed = () => enterSeed({ dry_run: true });

/** Brings a wallet into an empty device. */
export const recoverDevice = (): Thunk<Promise<void>> => (dispatch, getState) => {
  const hasU2f = getState().orvel.device?.features?.capabilities.includes('Capability_U2F');
  return dispatch(
    enterSeed({
      passphrase_protection: DEFAULT_PASSPHRASE_PROTECTION,
      // The time is higher than any count that the lost device has reached.
      ...(hasU2f && { u2f_counter: Math.floor(Date.now() / 1000) }),
    }),
  );
};

/** Goes on with the recovery or the seed check in the middle of which the device lost its power. */
export const rerun =
  (): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const { device } = getState().orvel;
    if (!device?.features) return;
    dispatch(setRecoveryStatus('in-progress'));
    const response = await connect.getFeatures({ device: { path: device.path } });
    if (!response.success) {
      // Of a wallet that is there, this would read as a failed check of its backup.
      if (device.features.initialized) return void dispatch(setRecoveryStatus('initial'));
      dispatch(setRecoveryError('failed to rerun recovery'));
      dispatch(setRecoveryStatus('finished'));
      return;
    }

    const { app } = getState().router;
    // A locked device doesn't tell, but has been seen at it.
    if (!(response.payload.recovery_mode ?? device.features.recovery_mode)) {
      dispatch(setRecoveryStatus('initial'));
    } else if (response.payload.initialized) {
      if (app !== 'recovery') await dispatch(goto('recovery-index'));
      await dispatch(checkSeed());
    } else {
      if (app !== 'onboarding') await dispatch(goto('onboarding-index'));
      dispatch(goToStep('recovery'));
      dispatch({ type: '@onboarding/remove-path', payload: ['create'] });
      dispatch(addPath('recovery'));
      await dispatch(recoverDevice());
    }
  };
