/*
 * Follows an installation of firmware, which may take two rounds when an intermediary firmware has
 * to go first. The status comes from explicit actions and also from the device: its button request
 * means waiting, its progress means installing.
 */
import type { FirmwareState } from '../state/FirmwareState.ts';
import { createReducer } from './createReducer.ts';

const initialState: FirmwareState = {
  status: 'initial',
  hasSeed: false,
  intermediaryInstalled: false,
  subsequentInstalling: false,
};

export const firmware = createReducer<FirmwareState>(initialState, {
  '@firmware/set-update-status': (state, { payload: status }) => {
    // Only a start clears what the last attempt left; other statuses keep the error and the
    // progress.
    if (status !== 'started') return { ...state, status };
    const next = { ...state, status, error: undefined, installingProgress: undefined };
    // The second round starts at 0 instead of undefined, so progress is there before the device
    // reports any.
    return state.intermediaryInstalled
      ? { ...next, installingProgress: 0, subsequentInstalling: true }
      : next;
  },
  '@firmware/set-error': (state, { payload: error }) => ({
    ...state,
    error,
    status: error === undefined ? state.status : 'error',
  }),
  '@firmware/set-target-release': (state, { payload: targetRelease }) => ({ ...state, targetRelease }),
  '@firmware/remember-previous-device': (state, { payload: prevDevice }) => ({ ...state, prevDevice }),
  '@firmware/toggle-has-seed': (state) => ({ ...state, hasSeed: !state.hasSeed }),
  '@firmware/set-intermediary-installed': (state, { payload: intermediaryInstalled }) => {
    // May still be unset, in which case it stays undefined.
    const { targetRelease } = state;
    return {
      ...state,
      intermediaryInstalled,
      // The next installation goes to the latest release.
      targetRelease: targetRelease && { ...targetRelease, release: targetRelease.latest, isLatest: true },
    };
  },
  '@orvel/add-button-request': (state, { payload }) =>
    payload?.code === 'ButtonRequest_FirmwareUpdate'
      ? { ...state, status: 'waiting-for-confirmation' }
      : state,
  'ui-firmware-progress': (state, { payload }) => ({
    ...state,
    installingProgress: payload.progress,
    status: 'installing',
  }),
  '@firmware/reset-reducer': () => initialState,
});
