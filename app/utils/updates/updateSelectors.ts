/*
 * Tells from the desktop updater's state whether its window shows and whether it is occupied.
 */
import type { AppState } from '../../state/AppState.ts';

const selectHasDownload = ({ desktopUpdate: { state, latest } }: AppState): boolean =>
  (state === 'downloading' || state === 'ready') && !!latest;

export const selectIsUpdateVisible = (appState: AppState): boolean => {
  const { state, window } = appState.desktopUpdate;
  return window === 'maximized' && (state.startsWith('early-access') || selectHasDownload(appState));
};

/**
 * A download counts even while the window isn't maximized.
 */
export const selectIsUpdaterBusy = (state: AppState): boolean =>
  selectHasDownload(state) || selectIsUpdateVisible(state);
