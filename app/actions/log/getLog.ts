/*
 * Turns the kept log entries into lines that may leave the application. The type of each action
 * picks a function that rewrites its payload, from one of two tables: the narrow one deals with
 * device secrets, the wide one also with what tells about the user and the balances. The state is
 * only read, and a redacted action is a copy.
 */
import type { LogEntry } from '../../state/LogState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import {
  type LoggedDevice,
  REDACTED,
  redactAccount,
  redactDevice,
  redactDeviceSecrets,
  redactDiscovery,
} from '../../utils/log/redact.ts';
import type { ActionType } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';

export interface LogLine {
  type: string;
  time: number;
  /** Absent when the type is all that was kept. */
  action?: LogEntry['action'];
}

/** By the action's type, what becomes of the payload that the log has kept. */
type Redactions = Partial<Record<ActionType, (payload: never) => unknown>>;

const SECRETS: Redactions = {
  '@orvel/auth-device': redactDeviceSecrets,
  'device-connect': redactDeviceSecrets,
  'device-disconnect': redactDeviceSecrets,
};

/**
 * Used instead of SECRETS, not after it, so the device entries here must remove the secrets as
 * well.
 */
const BALANCE_RELATED: Redactions = {
  '@orvel/auth-device': (device: LoggedDevice) => ({ state: REDACTED, payload: redactDevice(device) }),
  'device-connect': redactDevice,
  'device-disconnect': redactDevice,
  '@account/create': redactAccount,
  '@account/update': redactAccount,
  '@account/update-selected-account': (selection: { account?: Account; discovery?: DiscoveryRecord }) => ({
    ...selection,
    account: redactAccount(selection.account),
    discovery: redactDiscovery(selection.discovery),
  }),
  '@transaction/add': (account: object) => ({ ...account, deviceState: REDACTED, descriptor: REDACTED }),
  '@discovery/complete': redactDiscovery,
};

/** The log as it may leave the application, oldest first. */
export const getLog =
  (excludeBalanceRelated = false): Thunk<LogLine[]> =>
  (_dispatch, getState) =>
    getState().log.entries.map(({ time, action }) => {
      const { type } = action;
      // A type without an entry gives undefined, and its action then passes as the log kept it.
      const redact = (excludeBalanceRelated ? BALANCE_RELATED : SECRETS)[type as ActionType];
      if (redact && 'payload' in action)
        return { type, time, action: { ...action, payload: redact(action.payload as never) } };
      return Object.keys(action).length > 1 ? { type, time, action } : { type, time };
    });
