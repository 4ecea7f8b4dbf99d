import { expect, test } from 'vitest';
import { selectDevice } from '../actions/device/selectDevice.ts';
import { openModal } from '../actions/modal/modalActions.ts';
import { goto } from '../actions/router/goto.ts';
import { createDeferred } from '../state/createDeferred.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { createState } from '../testing/createState.ts';
import { createTestStore, failure, success } from '../testing/createTestStore.ts';
import { createDevice } from '../testing/records.ts';

const { RUNNING, STOPPED } = DiscoveryStatus;
const first = createDevice({ state: 'first@A:0' });
const second = createDevice({ id: 'B', path: '2', state: 'second@B:0' });

/** The first wallet's discovery runs, and each of its calls waits until it is ended. */
const start = async () => {
  let call = createDeferred<string>();
  const store = createTestStore(
    {
      getAccountInfo: () => {
        call = createDeferred();
        return call.promise.then(failure);
      },
      cancel: (reason) => success(call.resolve(reason)),
    },
    { state: createState({ orvel: { device: first }, devices: [first, second] }) },
  );
  await store.dispatch(goto('wallet-index'));
  return { ...store, fail: (error: string) => call.resolve(error) };
};

test("a discovery answers the core's confirmations itself, and leaves the user's dialog open", async () => {
  const { dispatch, getState, calls } = await start();
  dispatch(openModal({ type: 'log' }));
  dispatch({ type: 'ui-request_confirmation', payload: { view: 'no-backup' } });
  dispatch({ type: 'ui-close_window' });
  expect(calls.at(-1)).toEqual({
    method: 'uiResponse',
    params: { type: 'ui-receive_confirmation', payload: true },
  });
  expect(getState().modal).toMatchObject({ payload: { type: 'log' } });
});

test('another wallet is selected once the discovery has stopped, and gets its own', async () => {
  const { dispatch, getState, toasts } = await start();
  const selection = dispatch(selectDevice(second));
  expect(getState().orvel.device?.id).toBe('A');
  await selection;
  expect(getState().orvel.device?.id).toBe('B');
  expect(getState().orvel.locks).toHaveLength(1);
  expect(getState().wallet.discovery.map(({ status }) => status)).toEqual([STOPPED, RUNNING]);
  expect(toasts).toEqual([]);
});

test('a selection that fails leaves the way free for what waits behind it', async () => {
  const { dispatch, getState, subscribe } = await start();
  const stop = subscribe(() => {
    if (getState().orvel.device?.id !== 'B') return;
    stop();
    throw new Error('A listener fails');
  });
  const selection = dispatch(selectDevice(second));
  void dispatch(goto('settings-index'));
  await expect(selection).rejects.toThrow('A listener fails');
  await expect.poll(() => getState().router.app).toBe('settings');
});

test('a call that fails stops the discovery, says why and frees the device', async () => {
  const { getState, toasts, calls, fail } = await start();
  fail('The device is busy');
  await expect.poll(() => getState().wallet.selectedAccount).toMatchObject({ loader: 'discovery-error' });
  expect(toasts).toMatchObject([{ entry: { type: 'discovery-error', error: 'The device is busy' } }]);
  expect(calls.at(-1)).toMatchObject({ method: 'getFeatures', params: { keepSession: false } });
  expect(getState().orvel.locks).toEqual([]);
});
