/*
 * Builds the actions for the application's settings, locks, connection status and a device's
 * passing state. Apart from the restart they are plain objects that change nothing until they are
 * dispatched. The restart is a thunk, because it acts on the desktop program and not on the state.
 */
import { restartProgram } from '../../services/DesktopApi.ts';
import type { AppDevice, ButtonRequest, ProcessMode } from '../../state/AppDevice.ts';
import type { DebugSettings, OrvelFlags, OrvelSettings, OrvelState } from '../../state/OrvelState.ts';
import type { ActionOf } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';

// The application's own switches and settings.

export const setFlag = (key: keyof OrvelFlags, value: boolean): ActionOf<'@orvel/set-flag'> => ({
  type: '@orvel/set-flag',
  key,
  value,
});

/**
 * Left out, `colors` is still a key of the action, with the value undefined.
 */
export const setTheme = (
  variant: OrvelSettings['theme']['variant'],
  colors?: OrvelSettings['theme']['colors'],
): ActionOf<'@orvel/set-theme'> => ({ type: '@orvel/set-theme', variant, colors });

/**
 * Takes part of the settings, so a caller names just the ones it means to change.
 */
export const setAutodetect = (
  payload: Partial<OrvelSettings['autodetect']>,
): ActionOf<'@orvel/set-autodetect'> => ({ type: '@orvel/set-autodetect', payload });

export const setDebugMode = (payload: Partial<DebugSettings>): ActionOf<'@orvel/set-debug-mode'> => ({
  type: '@orvel/set-debug-mode',
  payload,
});

export const setOnionLinks = (payload: boolean): ActionOf<'@orvel/onion-links'> => ({
  type: '@orvel/onion-links',
  payload,
});

/**
 * Locking and unlocking share one action type and differ in the payload alone.
 */
export const lockRouter = (payload: boolean): ActionOf<'@orvel/lock-router'> => ({
  type: '@orvel/lock-router',
  payload,
});

export const lockDevice = (payload: boolean): ActionOf<'@orvel/lock-device'> => ({
  type: '@orvel/lock-device',
  payload,
});

/** The error holds the start until it is taken back. */
export const setDbError = (payload?: OrvelState['dbError']): ActionOf<'@orvel/set-db-error'> => ({
  type: '@orvel/set-db-error',
  payload,
});

export const updateOnlineStatus = (payload: boolean): ActionOf<'@orvel/online-status'> => ({
  type: '@orvel/online-status',
  payload,
});

export const updateTorStatus = (payload: boolean): ActionOf<'@orvel/tor-status'> => ({
  type: '@orvel/tor-status',
  payload,
});

/**
 * Without a mode, the device's current one is cleared. `displayAddress` relies on this: it sets
 * 'confirm-addr' when the device asks for its button and calls again without a mode once the
 * device has answered or failed.
 */
export const setProcessMode = (
  device: AppDevice,
  payload?: ProcessMode,
): ActionOf<'@orvel/set-process-mode'> => ({ type: '@orvel/set-process-mode', device, payload });

/** Without a request, empties the device's list. */
export const addButtonRequest = (
  device: AppDevice | undefined,
  payload?: ButtonRequest,
): ActionOf<'@orvel/add-button-request'> => ({ type: '@orvel/add-button-request', device, payload });

export const orvelInit = (): ActionOf<'@orvel/init'> => ({ type: '@orvel/init' });

/**
 * The sizes lie directly on the action, not in a payload as with most of its neighbours.
 */
export const updateWindowSize = (
  screenWidth: number,
  screenHeight: number,
): ActionOf<'@resize/update-window-size'> => ({
  type: '@resize/update-window-size',
  screenWidth,
  screenHeight,
});

/**
 * The desktop interface comes from the thunk's third argument, so callers needn't pass it.
 */
export const restartApp =
  (): Thunk =>
  (_dispatch, _getState, { desktop }) =>
    restartProgram(desktop);
