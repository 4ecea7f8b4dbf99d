/*
 * Checks what the log and the crash reports give away, by planting marked strings in a device, an
 * account and a discovery and searching the serialized output for them. The useWallet helper puts
 * the device and the discovery into the initial state and dispatches actions that carry all three,
 * so the marks can get out through logged actions and, in a crash report, through the state as
 * well.
 */
import { expect, test, vi } from 'vitest';
import type { CrashReporter } from '../../services/createCrashReporter.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { createAccount, createDevice, createReport, createTransaction } from '../../testing/records.ts';
import { reportToCrashService } from '../analytics/crashReportActions.ts';
import { getLog } from './getLog.ts';

// What starts with "secret" never leaves; what starts with "private" only when the user wants it to.
const deviceState = 'private state';
const report = createReport({
  id: 'private id',
  label: 'private label',
  state: deviceState,
  features: { device_id: 'private id', label: 'private label', session_id: 'secret session' },
});
const device = createDevice({
  ...report,
  remember: true,
  buttonRequests: [{ code: 'ButtonRequest_Address', data: { address: 'secret address' } }],
  metadata: { status: 'enabled', key: 'secret', aesKey: 'secret', fileName: 'secret', walletLabel: 'secret' },
});
/**
 * The secrets in here must be missing even from the fuller log, for which getLog has no redaction
 * of account actions, so they have to be gone from the payload that the log keeps.
 */
const account = createAccount({
  deviceState,
  descriptor: 'private xpub',
  balance: 'private',
  availableBalance: 'private',
  formattedBalance: 'private',
  tokens: [{ type: 'ERC20', address: '0x1', decimals: 0, balance: 'private' }],
  metadata: { ...createAccount().metadata, aesKey: 'secret', accountLabel: 'private' },
  recent: [{ tx: { ...createTransaction(), type: 'sent' }, hex: 'secret', sentAt: 0 }],
});
/**
 * The mark sits inside an error text, so redacting the fields that hold identifiers isn't enough.
 */
const discovery = {
  deviceState,
  networks: ['btc'],
  failed: [{ error: 'Unknown account private0123456789abcdefghij' }],
} as DiscoveryRecord;

const useWallet = (crashReporter?: CrashReporter) => {
  const state = createState({ devices: [device], orvel: { device }, wallet: { discovery: [discovery] } });
  const store = createTestStore({}, { state, services: { crashReporter } });
  const { dispatch } = store;
  dispatch({ type: 'device-connect', payload: report });
  dispatch({ type: '@orvel/auth-device', payload: device, state: deviceState });
  dispatch({ type: '@account/create', payload: account });
  dispatch({ type: '@account/update', payload: account });
  dispatch({ type: '@transaction/add', account, transactions: [createTransaction({ deviceState })] });
  dispatch({ type: '@discovery/complete', payload: discovery });
  // This payload has a discovery but no account, so its redaction must cope with an undefined
  // account.
  dispatch({
    type: '@account/update-selected-account',
    payload: { status: 'loading', loader: 'account-loading', discovery },
  });
  return store;
};

test('the log never leaves with secrets, and on request with nothing that tells the user', () => {
  const { dispatch } = useWallet();
  dispatch({ type: 'device-disconnect', payload: report });
  const [whole, redacted] = [false, true].map((exclude) => JSON.stringify(dispatch(getLog(exclude))));
  expect(whole).not.toContain('secret');
  // An empty log would pass the check for secrets too; this shows that the account was logged.
  expect(whole).toContain('private xpub');
  expect(redacted).not.toMatch(/secret|private/);
  // A harmless feature must survive, so the device can't simply be dropped.
  expect(redacted).toContain('"major_version":2');
});

test('an action of which only the type was kept is a line without more', () => {
  const { dispatch } = createTestStore();
  dispatch({ type: '@guide/open' });
  // The time differs from run to run, so any number will do.
  expect(dispatch(getLog(true))).toEqual([{ type: '@guide/open', time: expect.any(Number) }]);
});

test('a crash report carries the redacted state and the end of the log', () => {
  const send = vi.fn<CrashReporter['report']>();
  const { dispatch } = useWallet({ report: send } as unknown as CrashReporter);
  dispatch(reportToCrashService(new Error('first')));
  expect(JSON.stringify(send.mock.lastCall)).not.toMatch(/secret|private/);

  // More than the 30 entries that a report carries, so the wallet's own actions are pushed out of
  // the tail.
  for (let i = 0; i < 40; i++) dispatch({ type: '@guide/open' });
  dispatch(reportToCrashService(new Error('second')));
  // Extra fields such as the time are ignored, but the array must have exactly 30 entries.
  expect(send.mock.lastCall?.[1]).toMatchObject({
    device: { id: '[redacted]', mode: 'normal' },
    orvelLog: Array(30).fill({ type: '@guide/open' }),
  });
});
