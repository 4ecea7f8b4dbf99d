/*
 * Feeds actions to the reducers and compares the state that comes out, without a store, services
 * or middleware. Most tests hand a whole sequence of actions to `reduce` and look at one slice of
 * its result. `rootReducer` is called directly where the test needs a particular state to start
 * from or checks that the very same object comes back. The shared fixtures are constants, so they
 * rely on reducers that copy and don't mutate.
 */
import { expect, test, vi } from 'vitest';
import type { AppAction } from '../actions/AppAction.ts';
import { createDevice, createReport } from '../testing/records.ts';
import { reduce } from '../testing/reduce.ts';
import { rootReducer } from './rootReducer.ts';

test('what the database holds comes back, and what runs goes on', () => {
  // This state has a lock and a transport, which belong to the running session and must outlive
  // the loading.
  const running = reduce(
    { type: 'transport-start', payload: { type: 'BridgeTransport', version: '2.0.0' } },
    { type: '@orvel/lock-device', payload: true },
  );
  // Built apart from the running state, so the flag and the currency can reach the result through
  // the payload only.
  const stored = reduce(
    { type: '@orvel/set-flag', key: 'initialRun', value: false },
    { type: '@wallet-settings/set-local-currency', localCurrency: 'eur' },
  );
  // The payload carries a whole `orvel` slice that has neither the lock nor the transport. If
  // loading replaced the slice instead of merging it, both would be lost.
  const payload = { ...stored, orvel: { ...stored.orvel, storageLoaded: true }, devices: [createDevice()] };
  const state = rootReducer(running, { type: '@storage/loaded', payload });
  expect(state.orvel).toMatchObject({
    storageLoaded: true,
    flags: { initialRun: false },
    locks: [2],
    transport: { version: '2.0.0' },
  });
  expect(state.wallet.settings.localCurrency).toBe('eur');
  expect(state.devices).toHaveLength(1);
});

test('an unknown action changes nothing', () => {
  const state = reduce();
  // Every object inherits "toString", so a plain lookup in a table of handlers would find a
  // function and call it; `Object.hasOwn` in createReducer prevents that. `toBe` compares
  // references, so an equal copy of the state would fail too.
  expect(rootReducer(state, { type: 'toString' } as unknown as AppAction)).toBe(state);
});

// The widths stand on both sides of the limits: 259 and 260, 576 and 577, 1200 and 1201. An
// unknown width, null, counts as NORMAL.
test.each([
  [null, 'NORMAL'],
  [259, 'UNAVAILABLE'],
  [260, 'TINY'],
  [576, 'TINY'],
  [577, 'SMALL'],
  [992, 'NORMAL'],
  [1200, 'LARGE'],
  [1201, 'XLARGE'],
])('a window %s wide is %s', (screenWidth, size) => {
  const { resize } = reduce({ type: '@resize/update-window-size', screenWidth, screenHeight: 800 });
  expect(resize.size).toBe(size);
});

const device = createReport();
/**
 * Differs from `device` in both id and path, so that neither can make the two look like one
 * device.
 */
const other = createReport({ id: 'B', path: '2' });
const pin: AppAction = { type: 'ui-request_pin', payload: { device } };
const confirmation: AppAction = { type: 'ui-request_confirmation', payload: { view: 'no-backup' } };
const log: AppAction = { type: '@modal/open-user-context', payload: { type: 'log' } };

// Each row ends with the context that must be left. Unplugging closes a request of that same
// device but not one of another device. It closes the log whichever device goes, and leaves a
// confirmation open. A new request takes the place of an open log.
test.each<[string, AppAction[], string]>([
  ['a request of the unplugged device', [pin, { type: 'device-disconnect', payload: device }], 'none'],
  ['a request of another device', [pin, { type: 'device-disconnect', payload: other }], 'device'],
  ['a modal of our own', [log, { type: 'device-disconnect', payload: other }], 'none'],
  ['a confirmation', [confirmation, { type: 'device-disconnect', payload: device }], 'device-confirmation'],
  ['the next request', [log, pin], 'device'],
])('%s, then an event of a device', (_, actions, context) => {
  expect(reduce(...actions).modal.context).toBe(`@modal/context-${context}`);
});

test('the log holds the last 200 entries', () => {
  // The times run from 0 to 200, which is one entry too many. The oldest, with time 0, has to go,
  // so the first one kept has time 1.
  const entries = Array.from({ length: 201 }, (_, time): AppAction => {
    return { type: '@log/add', payload: { time, custom: true, action: { type: 'x' } } };
  });
  const { log } = reduce(...entries);
  expect([log.entries.length, log.entries[0]!.time]).toEqual([200, 1]);
});

test('a location is parted at its first "#"', () => {
  expect(reduce({ type: '@router/location-change', url: '/accounts#/btc/0#x' }).router).toMatchObject({
    pathname: '/accounts',
    hash: '/btc/0',
  });
});

test('a message is dismissed in one place only', () => {
  const { messageSystem } = reduce({
    type: '@message-system/dismiss-message',
    id: 'm',
    category: 'banner',
  });
  // The categories that weren't named are filled in as false.
  expect(messageSystem.dismissedMessages).toEqual({ m: { banner: true, context: false, modal: false } });
});

test('the onboarding rests until it is opened', () => {
  const step: AppAction = { type: '@onboarding/set-step-active', stepId: 'backup' };
  const enable: AppAction = { type: '@onboarding/enable-onboarding-reducer', payload: true };
  const path: AppAction = { type: '@onboarding/add-path', payload: 'recovery' };
  // Without the enabling action before it, the step is ignored and the first one stays.
  expect(reduce(step).onboarding.activeStepId).toBe('welcome');
  // The same path is added twice on purpose: it must be listed once.
  expect(reduce(enable, step, path, path).onboarding).toMatchObject({
    activeStepId: 'backup',
    path: ['recovery'],
  });
});

test('after an intermediary firmware the second installation begins at nothing', () => {
  const started: AppAction = { type: '@firmware/set-update-status', payload: 'started' };
  const progress: AppAction = { type: 'ui-firmware-progress', payload: { progress: 100 } };
  const error: AppAction = { type: '@firmware/set-error', payload: 'Lost' };
  // The 100 left by an earlier installation is cleared at the start, and without an intermediary
  // firmware it becomes undefined, not 0.
  expect(reduce(progress, started).firmware).toMatchObject({
    installingProgress: undefined,
    subsequentInstalling: false,
  });
  const intermediary: AppAction = { type: '@firmware/set-intermediary-installed', payload: true };
  // The same start after an intermediary firmware gives 0 and marks the installation as the
  // subsequent one. The earlier error is gone as well.
  expect(reduce(error, progress, intermediary, started).firmware).toMatchObject({
    status: 'started',
    error: undefined,
    installingProgress: 0,
    subsequentInstalling: true,
  });
  expect(reduce(progress, error).firmware.status).toBe('error');
  // An empty message is still an error, because the reducer compares with undefined and doesn't
  // test for truth.
  expect(reduce(progress, { type: '@firmware/set-error', payload: '' }).firmware.status).toBe('error');
});

test('ticking a point of the backup twice unticks it', () => {
  const toggle = (payload: string): AppAction => ({ type: '@backup/toggle-checkbox-by-key', payload });
  expect(reduce(toggle('a'), toggle('b'), toggle('a')).backup.userConfirmed).toEqual(['b']);
});

test('hidden wallets are numbered in the order in which they are opened', () => {
  // Holds the clock still, so that the numbers can't depend on time passing between the actions.
  vi.useFakeTimers();
  // All wallets come from the same report and so share an id; the instance tells them apart.
  const wallet = (instance: number) => createDevice({ instance, ...createReport() });
  const choose = (instance: number, hidden: boolean): AppAction => ({
    type: '@orvel/update-passphrase-mode',
    payload: wallet(instance),
    hidden,
  });
  const create = (instance: number): AppAction => ({
    type: '@orvel/create-device-instance',
    payload: wallet(instance),
  });
  const first = [create(1), create(2), create(3), choose(1, true), choose(2, true), choose(3, true)];
  const numbers = (...actions: AppAction[]) => reduce(...actions).devices.map((d) => d.walletNumber);
  // Each wallet takes the highest number in use plus one: with none in use the first gets 1, the
  // next 2, then 3.
  expect(numbers(...first)).toEqual([1, 2, 3]);
  // Turning wallet 2 into a standard one takes its number away, while choosing wallet 1 as hidden
  // again keeps the 1 that it has.
  expect(numbers(...first, choose(2, false), choose(1, true))).toEqual([1, undefined, 3]);
  vi.useRealTimers();
});

test('a device takes the place of the one that could not be read on its path', () => {
  const unacquired = { type: 'unacquired', path: '1', label: 'Unacquired device' } as const;
  const connect: AppAction = { type: 'device-connect_unacquired', payload: unacquired };
  // A second report of an unreadable device on a path that is already known adds nothing.
  expect(reduce(connect, connect).devices).toHaveLength(1);
  expect(reduce(connect, { type: 'device-connect', payload: device }).devices).toMatchObject([
    { type: 'acquired', instance: undefined, useEmptyPassphrase: true },
  ]);
});

test('a locked device keeps what it has told before, but for its firmware version', () => {
  // The null for `passphrase_protection` means that the locked device doesn't tell, so it must not
  // overwrite the stored true. The version is taken over even from a locked device.
  const locked = createReport({
    features: { unlocked: false, passphrase_protection: null, minor_version: 6 },
  });
  const { devices } = reduce(
    { type: 'device-connect', payload: createReport({ features: { passphrase_protection: true } }) },
    { type: 'device-changed', payload: locked },
  );
  expect(devices[0]!.features).toMatchObject({
    passphrase_protection: true,
    unlocked: false,
    minor_version: 6,
  });
});

test('two devices in their bootloader, which have no ids, stay apart', () => {
  // With a null id, only the path can tell which record a report belongs to. The change on path 2
  // must therefore leave the record on path 1 alone.
  const bootloader = (path: string, label: string) =>
    createReport({ id: null, path, label, mode: 'bootloader' });
  const { devices } = reduce(
    { type: 'device-connect', payload: bootloader('1', 'One') },
    { type: 'device-connect', payload: bootloader('2', 'Two') },
    { type: 'device-changed', payload: bootloader('2', 'New') },
  );
  expect(devices.map(({ path, label }) => [path, label])).toEqual([
    ['1', 'One'],
    ['2', 'New'],
  ]);
});
