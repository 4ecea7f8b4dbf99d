/*
 * Holds the state of the application as a whole: its loading progress, selected device, transport,
 * connectivity, locks, flags and settings. Stored flags and settings replace the defaults once
 * storage is loaded, and later actions change them singly. Locks are taken and released both by
 * explicit lock actions and by the course of a discovery, which holds the device lock from start
 * until it stops or completes.
 */
import type { OrvelSettings, OrvelState } from '../state/OrvelState.ts';
import { LOCK_DEVICE, LOCK_ROUTER, LOCK_UI, type LockId } from '../tables/LOCKS.ts';
import { SCREEN_WIDTHS } from '../tables/SCREEN_WIDTHS.ts';
import { getWindowWidth } from '../utils/env/environment.ts';
import { createReducer } from './createReducer.ts';

/**
 * The grid mode is worked out from the window width once, when this module loads. Later resizes
 * don't touch it here, and stored flags replace the whole flags object.
 */
const initialState: OrvelState = {
  online: true,
  tor: false,
  loading: false,
  loaded: false,
  storageLoaded: false,
  messages: {},
  locks: [],
  flags: {
    initialRun: true,
    discreetModeCompleted: false,
    bech32BannerClosed: false,
    taprootBannerClosed: false,
    securityStepsHidden: false,
    dashboardGraphHidden: false,
    dashboardAssetsGridMode: getWindowWidth() < SCREEN_WIDTHS.SM,
  },
  settings: {
    theme: { variant: 'light' },
    language: 'en',
    torOnionLinks: false,
    debug: { showDebugMenu: false, bridgeDevMode: false },
    autodetect: { language: true, theme: true },
  },
};

/**
 * Locks are counted by repetition, so nested holders can share one id. Locking the device twice
 * stores its id twice, and one release leaves the other in place; the lock is gone only after as
 * many releases as locks.
 */
const setLock = (state: OrvelState, id: LockId, isLocked: boolean): OrvelState => {
  if (isLocked) return { ...state, locks: [...state.locks, id] };
  const index = state.locks.lastIndexOf(id);
  // A release without a matching lock must change nothing. Passing -1 to toSpliced would remove
  // the last lock in the list, whichever it was.
  return index < 0 ? state : { ...state, locks: state.locks.toSpliced(index, 1) };
};

/**
 * Merges one level deep only. Callers that change part of a nested setting, such as debug or
 * autodetect, have to spread the old value in themselves or its other fields are lost.
 */
const setSetting = (state: OrvelState, settings: Partial<OrvelSettings>): OrvelState => ({
  ...state,
  settings: { ...state.settings, ...settings },
});

/**
 * Returns the same object when no device is remembered, so app changes don't produce a new state
 * for nothing.
 */
const forgetLostDevice = (state: OrvelState): OrvelState =>
  state.lostDevice ? { ...state, lostDevice: undefined } : state;

/**
 * A database error keeps loading false, while clearing it sets loading to true again; loaded is
 * false either way. On 'device-connect' the id must be present, because a missing id would
 * otherwise equal a missing unconfirmedWipe and yield a needless new state. Setting a theme
 * replaces the old one whole, so colors left out don't survive from the previous theme. A
 * transport error keeps just bridge and udev and drops the other transport fields.
 */
export const orvel = createReducer<OrvelState>(initialState, {
  '@orvel/init': (state) => ({ ...state, loading: true }),
  '@storage/loaded': (state, { payload: { orvel: stored } }) => ({
    ...state,
    flags: stored.flags,
    settings: stored.settings,
    storageLoaded: stored.storageLoaded,
  }),
  '@orvel/ready': (state) => ({ ...state, loading: false, loaded: true }),
  '@orvel/error': (state, { error }) => ({ ...state, loading: false, loaded: false, error }),
  '@orvel/set-db-error': (state, { payload: dbError }) => ({
    ...state,
    loading: !dbError,
    loaded: false,
    dbError,
  }),
  '@orvel/select-device': (state, { payload: device }) => ({ ...state, device }),
  '@orvel/update-selected-device': (state, { payload: device }) => ({ ...state, device }),
  '@orvel/remember-lost-device': (state, { payload: lostDevice }) => ({ ...state, lostDevice }),
  '@orvel/set-unconfirmed-wipe': (state, { payload: unconfirmedWipe }) => ({ ...state, unconfirmedWipe }),
  'device-connect': (state, { payload: { id } }) =>
    id && id === state.unconfirmedWipe ? { ...state, unconfirmedWipe: undefined } : state,
  '@orvel/app-changed': forgetLostDevice,
  '@onboarding/reset-onboarding': forgetLostDevice,
  '@orvel/set-language': (state, { locale: language, messages }) => ({
    ...setSetting(state, { language }),
    messages,
  }),
  '@orvel/set-debug-mode': (state, { payload }) =>
    setSetting(state, { debug: { ...state.settings.debug, ...payload } }),
  '@orvel/set-flag': (state, { key, value }) => ({ ...state, flags: { ...state.flags, [key]: value } }),
  '@orvel/set-theme': (state, { variant, colors }) => setSetting(state, { theme: { variant, colors } }),
  '@orvel/set-autodetect': (state, { payload }) =>
    setSetting(state, { autodetect: { ...state.settings.autodetect, ...payload } }),
  'transport-start': (state, { payload: transport }) => ({ ...state, transport }),
  'transport-error': (state, { payload: { bridge, udev } }) => ({ ...state, transport: { bridge, udev } }),
  '@orvel/online-status': (state, { payload: online }) => ({ ...state, online }),
  '@orvel/tor-status': (state, { payload: tor }) => ({ ...state, tor }),
  '@orvel/onion-links': (state, { payload: torOnionLinks }) => setSetting(state, { torOnionLinks }),
  '@orvel/lock-router': (state, { payload }) => setLock(state, LOCK_ROUTER, payload),
  '@orvel/lock-device': (state, { payload }) => setLock(state, LOCK_DEVICE, payload),
  '@orvel/lock-ui': (state, { payload }) => setLock(state, LOCK_UI, payload),
  '@discovery/start': (state) => setLock(state, LOCK_DEVICE, true),
  '@discovery/stop': (state) => setLock(state, LOCK_DEVICE, false),
  '@discovery/complete': (state) => setLock(state, LOCK_DEVICE, false),
});
