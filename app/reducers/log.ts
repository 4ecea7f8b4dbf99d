import type { LogEntry, LogState } from '../state/LogState.ts';
import { createReducer } from './createReducer.ts';

/**
 * At the limit the oldest entry goes first: adding to 200 makes 201, and slice(-200) drops the one
 * at the front.
 */
const MAX_ENTRIES = 200;

/** The payloads that name a wallet do so in one of these ways. */
interface Naming {
  deviceState?: string;
  state?: string;
  account?: Naming;
  discovery?: Naming;
}

/**
 * Follows account and discovery as deep as they nest; a missing payload ends the search with
 * false.
 */
const isAbout = (payload: Naming | undefined, deviceState: string): boolean =>
  !!payload &&
  (payload.deviceState === deviceState ||
    payload.state === deviceState ||
    isAbout(payload.account, deviceState) ||
    isAbout(payload.discovery, deviceState));

/** That something happened may still be told, but no longer with which wallet. */
const forgetWallet = (entry: LogEntry, deviceState: string): LogEntry =>
  isAbout(entry.action.payload as Naming | undefined, deviceState)
    ? { ...entry, custom: true, action: { type: entry.action.type } }
    : entry;

export const log = createReducer<LogState>(
  { excludeBalanceRelated: false, entries: [] },
  {
    '@log/add': (state, { payload }) => ({
      ...state,
      entries: [...state.entries, payload].slice(-MAX_ENTRIES),
    }),
    '@orvel/forget-device': (state, { payload: { state: deviceState } }) =>
      deviceState
        ? { ...state, entries: state.entries.map((entry) => forgetWallet(entry, deviceState)) }
        : state,
    '@log/toggle-exclude-balance-related': (state) => ({
      ...state,
      excludeBalanceRelated: !state.excludeBalanceRelated,
    }),
  },
);
