/*
 * Runs the app's start from `orvelInit` until loading ends, with a fake core, and checks which
 * device, route, locks and errors it leaves in the state. `start` puts the devices and the address
 * in place first, since the start depends on them; the fake `init` can then report events or fail
 * before it resolves. Some tests go on from the finished start with further actions.
 */
import type { BrenikConnectClient } from '@orvel/connect';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { orvelInit, updateTorStatus } from '../actions/orvel/orvelActions.ts';
import { goto } from '../actions/router/goto.ts';
import { onLocationChange } from '../actions/router/onLocationChange.ts';
import type { AppDevice } from '../state/AppDevice.ts';
import { LOCK_ROUTER } from '../tables/LOCKS.ts';
import { createState } from '../testing/createState.ts';
import { createTestStore, failure, success } from '../testing/createTestStore.ts';
import { createDevice, createReport } from '../testing/records.ts';

vi.stubGlobal('localStorage', { getItem: () => null });
// Faked intervals never fire here, while real timeouts keep `expect.poll` going.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setInterval'] }));
afterEach(() => void vi.useRealTimers());

interface Start {
  url?: string;
  devices?: AppDevice[];
  init?(emit: (event: string, type: string, payload: unknown) => void): unknown;
}

const start = async ({ url = '/', devices = [], init }: Start = {}) => {
  // Holds one listener for each stream. An event without a listener is dropped silently, so a
  // start that subscribed only after `init` would lose what is emitted there.
  const listeners = new Map<string, (event: object) => void>();
  const connect = {
    on: (stream: string, listener: (event: object) => void) => listeners.set(stream, listener),
    init: vi.fn(async () =>
      init?.((event, type, payload) => listeners.get(event)?.({ event, type, payload })),
    ),
    // Stays pending for good, so a start that waited for the device's state would time out.
    getDeviceState: () => new Promise(() => {}),
    blockchainEstimateFee: async () => failure('not here'),
    blockchainSetCustomBackend: async () => failure('not here'),
    getCoinInfo: async ({ coin }: { coin: string }) =>
      success({ shortcut: coin, veskar: { type: 'tallymoor', url: [`https://${coin}1.tallymoor.example`] } }),
  };
  const store = createTestStore(
    {},
    {
      state: createState({ devices, orvel: { flags: { initialRun: false } } }),
      services: { connect: connect as unknown as BrenikConnectClient },
    },
  );
  store.history.push(url);
  store.dispatch(orvelInit());
  // Loading ends after a failure too, so this wait also serves the test of a core that fails.
  await expect.poll(() => store.getState().orvel.loading).toBe(false);
  return { ...store, connect };
};

test('what the core reports while it starts is not missed', async () => {
  const { getState, connect } = await start({
    url: '/accounts#/btc/1',
    init: (emit) => {
      emit('DEVICE_EVENT', 'device-connect', createReport());
      emit('TRANSPORT_EVENT', 'transport-start', { type: 'bridge' });
    },
  });
  expect(getState().orvel).toMatchObject({
    loaded: true,
    transport: { type: 'bridge' },
    device: { id: 'A' },
  });
  expect(getState().router.params).toMatchObject({ symbol: 'btc', accountIndex: 1 });
  expect(connect.init).toHaveBeenCalledWith(expect.objectContaining({ pendingTransportEvent: true }));
});

/**
 * An unplugged device: `remembered('A', 1)` has the state `A@A:1` and an empty path. The higher
 * `ts` counts as used last.
 */
const remembered = (id: string, ts: number, forceRemember?: true) =>
  createDevice({ id, ts, state: `${id}@${id}:1`, path: '', connected: false, remember: true, forceRemember });

test('the wallet that was used last is selected, without waiting for devices', async () => {
  const { getState, connect } = await start({ devices: [remembered('A', 1), remembered('B', 2)] });
  expect(getState().orvel.device?.id).toBe('B');
  expect(connect.init).toHaveBeenCalledWith(expect.objectContaining({ pendingTransportEvent: false }));
});

test('a wallet that was remembered for one run comes first, and is remembered no more', async () => {
  // With its `ts` of 1, A would lose to B's 2 were it not for `forceRemember`.
  const { getState } = await start({ devices: [remembered('A', 1, true), remembered('B', 2)] });
  expect(getState().orvel.device).toMatchObject({ id: 'A', remember: false });
});

test('a foreground application in the address opens with its lock', async () => {
  const { getState } = await start({ url: '/firmware' });
  expect(getState().router.app).toBe('firmware');
  expect(getState().orvel.locks).toEqual([LOCK_ROUTER]);
});

// A string is taken as it is, a code goes before its message, and an `Error` gives its message
// alone.
test.each([
  ['no frame', 'no frame'],
  [{ code: 'Init_IframeBlocked', message: 'Blocked' }, 'Init_IframeBlocked: Blocked'],
  [new Error('Broken'), 'Broken'],
])('a core that fails with %o ends the start', async (reason, error) => {
  const { getState } = await start({ init: () => Promise.reject(reason) });
  expect(getState().orvel).toMatchObject({ loaded: false, error });
});

test('the coins follow Tor onto their onion servers and back', async () => {
  const { dispatch, getState } = await start();
  const getUrls = () => getState().wallet.settings.tallymoorUrls.map(({ url }) => url);
  dispatch(updateTorStatus(true));
  // The server names come from the promise of `getCoinInfo`, so they are polled for; switching Tor
  // off clears the list at once.
  await expect.poll(getUrls).toContain('http://btc1.tallymoor.onion/');
  dispatch(updateTorStatus(false));
  expect(getUrls()).toEqual([]);
});

test('a step back to the first account is taken, though the path stays the same', async () => {
  const { dispatch, getState } = await start({ url: '/accounts' });
  await dispatch(goto('wallet-index', { symbol: 'btc', accountIndex: 1 }));
  // The account stands behind the `#`, so this address differs from the one before in that part
  // alone, and the params have to go.
  await dispatch(onLocationChange('/accounts'));
  expect(getState().router.params).toBeUndefined();
});
