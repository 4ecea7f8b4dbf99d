/*
 * Passes setup, the user's permission and errors on to the store's crash reporter, and does
 * nothing when the store has none. An error goes out with device and discovery records that were
 * redacted first.
 */
import { CRASH_REPORT_CONFIG } from '../../tables/CRASH_REPORT_CONFIG.ts';
import { redactDevice, redactDiscovery } from '../../utils/log/redact.ts';
import { getLog } from '../log/getLog.ts';
import type { Thunk } from '../Thunk.ts';

const REPORTED_LOG_LINES = 30;

export const initCrashReporting =
  (config = CRASH_REPORT_CONFIG): Thunk =>
  (_dispatch, _getState, { crashReporter }) =>
    crashReporter?.init(config);

export const setCrashReportAllowed =
  (isAllowed: boolean): Thunk =>
  (_dispatch, _getState, { crashReporter }) =>
    crashReporter?.setAllowed(isAllowed);

/** Reports an error with what has led to it, if the user allows that. */
export const reportToCrashService =
  (error: unknown): Thunk =>
  (dispatch, getState, { crashReporter }) => {
    const { orvel, wallet } = getState();
    // Without a reporter the optional call skips its arguments too, so no log is read.
    crashReporter?.report(error, {
      device: redactDevice(orvel.device) ?? null,
      discovery: wallet.discovery.map(redactDiscovery),
      enabledCoins: wallet.settings.enabledNetworks,
      orvelLog: dispatch(getLog(true)).slice(-REPORTED_LOG_LINES),
    });
  };
