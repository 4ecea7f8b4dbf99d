/*
 * Follows an update of the desktop application from the check to the finished download, along with
 * the window that shows it. Actions set `state` without looking at the previous one, so the order
 * of the steps is up to whoever dispatches them.
 */
import type { DesktopUpdateState } from '../state/DesktopUpdateState.ts';
import { createReducer } from './createReducer.ts';

/**
 * Starting a download sets the state, while "downloading" only brings new progress. `latest`
 * outlives a check and a download. Both early access screens also maximize the window, so they
 * show even if it was minimized before.
 */
export const desktopUpdate = createReducer<DesktopUpdateState>(
  { enabled: false, state: 'not-available', window: 'maximized', allowPrerelease: false },
  {
    '@desktop-update/enable': (state) => ({ ...state, enabled: true }),
    '@desktop-update/checking': (state) => ({ ...state, state: 'checking' }),
    '@desktop-update/available': (state, { payload: latest }) => ({ ...state, state: 'available', latest }),
    '@desktop-update/not-available': (state, { payload: latest }) => ({
      ...state,
      state: 'not-available',
      latest,
    }),
    '@desktop-update/download': (state) => ({ ...state, state: 'downloading' }),
    '@desktop-update/downloading': (state, { payload: progress }) => ({ ...state, progress }),
    '@desktop-update/ready': (state, { payload: latest }) => ({ ...state, state: 'ready', latest }),
    '@desktop-update/window': (state, { payload: window }) => ({ ...state, window }),
    '@desktop-update/open-early-access-enable': (state) => ({
      ...state,
      state: 'early-access-enable',
      window: 'maximized',
    }),
    '@desktop-update/open-early-access-disable': (state) => ({
      ...state,
      state: 'early-access-disable',
      window: 'maximized',
    }),
    '@desktop-update/allow-prerelease': (state, { payload: allowPrerelease }) => ({
      ...state,
      allowPrerelease,
    }),
  },
);
