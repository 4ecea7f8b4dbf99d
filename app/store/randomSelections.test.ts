/*
 * Plays 150 short seeded runs in which a user selects, adds, ejects and navigates without waiting,
 * while two mocked devices answer late and lose their cables. The mocks share a map of current
 * paths and a set of pending calls, through which a pulled cable or a cancellation fails what is
 * under way. Faults are noted when a device is called at a wrong moment. At the end the store has
 * to come to rest with a connected device selected.
 */
import { expect, test } from 'vitest';
import { forgetDevice, toggleRememberDevice } from '../actions/device/deviceActions.ts';
import { selectDevice } from '../actions/device/selectDevice.ts';
import { addWalletAndClose, selectAndClose } from '../actions/device/switchDeviceActions.ts';
import { goto } from '../actions/router/goto.ts';
import { createTestStore, failure, success } from '../testing/createTestStore.ts';
import { createRandom } from '../testing/random.ts';
import { createReport } from '../testing/records.ts';
import { showsAccounts } from '../utils/discovery/showsAccounts.ts';

const RUNS = 150;
const STEPS = 8;
const IDS = ['A', 'B'];

/** Two devices that answer a little late, and a user who doesn't wait for them. Gives what went wrong. */
const run = async (seed: number) => {
  const { random, pick } = createRandom(seed);
  const log: string[] = [];
  const faults: string[] = [];
  // When `random(3)` is 0 there is no timer, and awaiting the result takes only a microtask, so
  // some steps follow each other almost at once.
  const pause = () => (random(3) ? new Promise((resolve) => setTimeout(resolve, random(4))) : undefined);

  /** By id, where each device is plugged in. */
  const paths = new Map<string, string>();
  // A call is in this set until its outcome is settled. The timer and `failCalls` both delete it
  // first and go on only if that succeeded, so just one of them decides.
  const pending = new Set<{ path: string; fail(error: string): void }>();
  const answer = async (path: string, payload: object) => {
    if (![...paths.values()].includes(path)) return failure('Device not found');
    const failed = new Promise<string>((resolve) => {
      const call = { path, fail: resolve };
      pending.add(call);
      setTimeout(() => pending.delete(call) && resolve(''), random(6));
    });
    const error = await failed;
    // The outcome is known but the reply is still on its way, so a device can vanish between the
    // two.
    await pause();
    return error ? failure(error) : success(payload);
  };
  const failCalls = (error: string, isMeant = (_path: string) => true) => {
    for (const call of pending) if (isMeant(call.path) && pending.delete(call)) call.fail(error);
  };

  let opened = 0;
  const store = createTestStore({
    getDeviceState: ({ device }) => {
      const { app } = getState().router;
      if (!showsAccounts(app)) faults.push(`a passphrase is asked for in ${app}`);
      if (![...paths.values()].includes(device.path)) faults.push('a device that has gone is asked');
      // A wallet that is already open keeps its state. A new one gets the next number, so two
      // can't be confused: the first opened on path 1 is '1@1:0'.
      return answer(device.path, { state: device.state ?? `${++opened}@${device.path}:0` });
    },
    getAccountInfo: ({ device }) => answer(device.path, []),
    getFeatures: ({ device }) => answer(device.path, {}),
    // Fails the pending calls of both devices, as no filter is given.
    cancel: (reason) => failCalls(reason) as never,
  });
  const { dispatch, getState } = store;

  const report = (id: string) =>
    createReport({ id, path: paths.get(id)!, features: { passphrase_protection: true } });
  // Each plugging gives a new path. A starts at '1' and B at '2'; the first to be plugged in again
  // gets '3', so calls to its old path can be told apart.
  let port = 0;
  const plug = (id: string) => {
    paths.set(id, `${++port}`);
    dispatch({ type: 'device-connect', payload: report(id) });
  };
  // May give nothing while the list is empty. The acts therefore pick once to see whether there is
  // a device and once more to choose one.
  const pickWallet = () => pick(getState().devices);
  /** Others have no buttons. */
  const pickOpenWallet = () => pick(getState().devices.filter(({ state }) => state));
  const ACTS = {
    async pullCable() {
      const id = pick(IDS);
      if (!paths.has(id)) return;
      // Made before the path is deleted, because `report` reads it from the map.
      const device = report(id);
      paths.delete(id);
      // Pending calls to this path fail before the store hears of the disconnection; those to the
      // other device go on.
      failCalls('Device disconnected', (path) => path === device.path);
      dispatch({ type: 'device-disconnect', payload: device });
      await pause();
      plug(id);
    },
    select: () => pickWallet() && dispatch(selectDevice(pickWallet())),
    selectAndClose: () => pickWallet() && dispatch(selectAndClose(pickWallet())),
    // Adding is left out while any lock is held, unlike selecting, which may interrupt work.
    add: () => !getState().orvel.locks.length && pickWallet() && dispatch(addWalletAndClose(pickWallet())),
    remember: () => pickOpenWallet() && dispatch(toggleRememberDevice(pickOpenWallet())),
    eject: () => pickOpenWallet() && dispatch(forgetDevice(pickOpenWallet())),
    openSettings: () => dispatch(goto('settings-index')),
    openDashboard: () => dispatch(goto('orvel-index')),
    openWallet: () => dispatch(goto('wallet-index')),
  };

  await dispatch(goto('wallet-index'));
  for (const id of IDS) plug(id);
  const running: unknown[] = [];
  for (let step = 0; step < STEPS; step++) {
    const [name, act] = pick(Object.entries(ACTS));
    log.push(name);
    // Kept instead of awaited, so that acts overlap. They are all awaited after the last step.
    running.push(act());
    await pause();
  }
  await Promise.all(running);

  // Acts may leave work behind that their promises don't cover, so the final state is polled. An
  // unopened wallet is accepted after a failed authorization, or on a page that shows no accounts.
  await expect
    .poll(
      () => {
        const { orvel, router } = getState();
        const { device } = orvel;
        // The confirmation of an empty wallet may have been refused by a device that had gone.
        const isOpen = !!device?.state || !!device?.authFailed;
        return !!device?.connected && !orvel.locks.length && (isOpen || !showsAccounts(router.app));
      },
      { timeout: 20_000, interval: 5, message: `run ${seed}: ${log.join(', ')}` },
    )
    .toBe(true);
  return faults.map((fault) => `run ${seed}: ${fault} after ${log.join(', ')}`);
};

test('whatever is plugged, selected and opened while a device works, one is selected and its wallet opened', async () => {
  const faults = [];
  // The runs follow one another, and the run number is the seed, which each fault and timeout
  // message names.
  for (let seed = 1; seed <= RUNS; seed++) faults.push(...(await run(seed)));
  expect(faults).toEqual([]);
}, 120_000);
