import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { DEFAULT_TOR_ADDRESS } from '../../tables/RENDERER_CONSTANTS.ts';
import { restartApp, setAutodetect, setTheme } from '../orvel/orvelActions.ts';
import { removeDatabase } from '../storage/removeDatabase.ts';
import type { Thunk } from '../Thunk.ts';

export type ColorScheme = 'system' | 'light' | 'dark';

export const chooseColorScheme =
  (scheme: ColorScheme): Thunk =>
  (dispatch, _getState, { desktop }) => {
    dispatch(setAutodetect({ theme: scheme === 'system' }));
    if (scheme === 'system') return desktop?.themeSystem();
    dispatch(setTheme(scheme));
    desktop?.themeChange(scheme);
  };

/** The state follows when the main process tells that it is done. */
export const toggleTor =
  (running: boolean): Thunk =>
  (_dispatch, _getState, { desktop }) =>
    desktop?.toggleTor(running);

export const getTorAddress =
  (): Thunk<Promise<string>> =>
  async (_dispatch, _getState, { desktop }) =>
    (await desktop?.getTorAddress()) ?? '';

/** Gives the address that holds afterwards: the main process refuses a malformed one. */
export const setTorAddress =
  (address: string): Thunk<Promise<string>> =>
  (dispatch, _getState, { desktop }) => {
    desktop?.setTorAddress(address.trim() || DEFAULT_TOR_ADDRESS);
    return dispatch(getTorAddress());
  };

export const resetApp =
  (): Thunk<Promise<void>> =>
  async (dispatch, _getState, { desktop }) => {
    if (!(await dispatch(removeDatabase()))) return;
    desktop?.clearStore();
    dispatch(restartApp());
  };

/** The servers that the core carries for a coin; nothing when it can't tell. */
export const getDefaultBackends =
  (coin: NetworkSymbol): Thunk<Promise<string[] | undefined>> =>
  async (_dispatch, _getState, { connect }) => {
    const response = await connect.getCoinInfo({ coin });
    return response.success ? (response.payload.veskar?.url ?? []) : undefined;
  };

export const saveLog =
  (text: string): Thunk =>
  (_dispatch, _getState, { saveFile }) =>
    saveFile('brenik-orvel-log.txt', new Blob([text], { type: 'text/plain;charset=utf-8' }));
