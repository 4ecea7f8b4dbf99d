/*
 * Connects the store with the desktop updater in both directions. `listenToUpdater` turns the
 * updater's reports into actions, and the thunks after it pass the user's wishes on to `desktop`.
 * Reports on the course of a check first go through `ofCheck`, which may drop them; download
 * progress and a finished download are dispatched directly. `desktop` may be undefined: the calls
 * to it then do nothing, but `downloadUpdate` and `openEarlyAccessSetup` still change the state.
 */
import type { UpdateError, UpdateInfo, UpdateWindow } from '../../state/DesktopUpdateState.ts';
import { selectIsUpdaterBusy } from '../../utils/updates/updateSelectors.ts';
import type { ActionOf } from '../AppAction.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/** A check that nobody asked for leaves a download and an open dialog as they are. */
const ofCheck =
  <Report extends { isManualCheck?: boolean }>(respond: (report: Report) => Thunk<unknown>) =>
  (report: Report): Thunk =>
  (dispatch, getState) => {
    // Only an explicit `false` counts as unprompted; a report without the flag passes. During a
    // download, `{ isManualCheck: false }` is dropped, while `true` or `undefined` goes through.
    // The state is read anew for each report.
    if (report.isManualCheck !== false || !selectIsUpdaterBusy(getState())) dispatch(respond(report));
  };

export const checking = ofCheck(() => (dispatch) => dispatch({ type: '@desktop-update/checking' }));

export const available = ofCheck(
  (payload: UpdateInfo) => (dispatch) => dispatch({ type: '@desktop-update/available', payload }),
);

export const notAvailable = ofCheck((payload: UpdateInfo) => (dispatch) => {
  // A missing flag gives no toast here, whereas in `error` it does.
  if (payload.isManualCheck) dispatch(addToast({ type: 'auto-updater-no-new' }));
  dispatch({ type: '@desktop-update/not-available', payload });
});

export const error = ofCheck(
  ({ message, isManualCheck, isInstallation }: UpdateError) =>
    (dispatch, getState) => {
      console.error('auto-updater', message);
      // An installation failure is tested first, so it gets its own toast and never the general
      // one as well.
      if (isInstallation) dispatch(addToast({ type: 'auto-updater-not-installed' }));
      else if (isManualCheck !== false)
        dispatch(addToast({ type: 'auto-updater-error', state: getState().desktopUpdate.state }));
      // This must follow the toast, which reads the state that is reset here. Without a payload,
      // `latest` is cleared too.
      dispatch({ type: '@desktop-update/not-available' });
    },
);

/** Turns what the main process tells of updates into actions, for the page's life. */
export const listenToUpdater =
  (): Thunk =>
  (dispatch, _getState, { desktop }) => {
    desktop?.on(
      'update/allow-prerelease',
      (payload) => void dispatch({ type: '@desktop-update/allow-prerelease', payload }),
    );
    desktop?.on('update/enable', () => void dispatch({ type: '@desktop-update/enable' }));
    desktop?.on('update/checking', (report) => dispatch(checking(report)));
    desktop?.on('update/available', (info) => dispatch(available(info)));
    desktop?.on('update/not-available', (info) => dispatch(notAvailable(info)));
    desktop?.on('update/error', (report) => dispatch(error(report)));
    desktop?.on(
      'update/downloading',
      (payload) => void dispatch({ type: '@desktop-update/downloading', payload }),
    );
    desktop?.on('update/downloaded', (payload) => void dispatch({ type: '@desktop-update/ready', payload }));
    desktop?.on(
      'update/new-version-first-run',
      (version) => void dispatch(addToast({ type: 'auto-updater-new-version-first-run', version })),
    );
  };

export const setUpdateWindow = (payload: UpdateWindow): ActionOf<'@desktop-update/window'> => ({
  type: '@desktop-update/window',
  payload,
});

/**
 * The result arrives through the reports that `listenToUpdater` handles.
 */
export const checkForUpdates =
  (isManual = false): Thunk =>
  (_dispatch, _getState, { desktop }) =>
    desktop?.checkForUpdates(isManual);

export const downloadUpdate =
  (): Thunk =>
  (dispatch, _getState, { desktop }) => {
    // The state and the window change before the desktop side is told to start.
    dispatch({ type: '@desktop-update/download' });
    dispatch(setUpdateWindow('maximized'));
    desktop?.downloadUpdate();
  };

export const installUpdate =
  (): Thunk =>
  (_dispatch, _getState, { desktop }) =>
    desktop?.installUpdate();

/** A running download may be of the kind that the user is about to leave. */
export const openEarlyAccessSetup =
  (isOn: boolean): Thunk =>
  (dispatch, _getState, { desktop }) => {
    // `isOn` is the present setting, so `true` opens the dialog for turning early access off.
    dispatch(
      isOn
        ? { type: '@desktop-update/open-early-access-disable' }
        : { type: '@desktop-update/open-early-access-enable' },
    );
    desktop?.cancelUpdate();
  };

export const allowPrerelease =
  (value: boolean): Thunk =>
  (_dispatch, _getState, { desktop }) =>
    desktop?.allowPrerelease(value);
