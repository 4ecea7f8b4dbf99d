/*
 * Checks the firmware installation thunk in two settings. The first group starts a wallet against
 * a simulated device, answers firmware downloads from disk, and pulls the cable or presses buttons
 * at chosen moments. Its helpers share `wallet` and `id`, so prepare has to run first in each
 * test. The second group uses a bare store whose firmwareUpdate call succeeds at once, and looks
 * at status transitions, error texts and the parameters that are sent.
 */
import { readFile } from 'node:fs/promises';
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { FirmwareUpdateStatus } from '../../state/FirmwareState.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { personWith } from '../../testing/person.ts';
import { createDevice, createFeatures } from '../../testing/records.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { getFirmwareVersion } from '../../utils/device/deviceTraits.ts';
import { getShownStatus } from '../../utils/firmware/firmwareStatus.ts';
import { goto } from '../router/goto.ts';
import { setFirmwareStatus } from './firmwareActions.ts';
import { firmwareUpdate } from './installFirmware.ts';

vi.spyOn(console, 'warn').mockImplementation(() => {});

describe('on the software device', () => {
  let wallet: StartedWallet;
  beforeAll(() => {
    const ask = globalThis.fetch;
    // Only firmware paths on the data host are read from the simulator's folder. Everything else
    // goes on to the fetch kept in `ask`, which has to be saved before the stub takes its place.
    vi.stubGlobal('fetch', async (input: string, options?: RequestInit) => {
      const { hostname, pathname } = new URL(input);
      if (hostname !== 'data.vexlon.example' || !pathname.startsWith('/firmware')) return ask(input, options);
      return new Response(await readFile(new URL(`../../../simulator/services${pathname}`, import.meta.url)));
    });
  });
  afterEach(() => wallet.stop());
  afterAll(() => {
    vi.unstubAllGlobals();
  });

  const reach = (status: FirmwareUpdateStatus) => wallet.until(({ firmware }) => firmware.status === status);
  let id: string | null | undefined;
  // Waits until the device is gone before it is plugged in again, and then for its features, so
  // that no test goes on with the state from before the cable was pulled.
  const replug = async (mode?: 'bootloader') => {
    await wallet.host.device.control('unplug');
    await wallet.until(({ orvel }) => !orvel.device);
    await wallet.host.device.control('plug', mode);
    await wallet.until(({ orvel }) => orvel.device?.features);
  };
  const prepare = async (device: NonNullable<Parameters<typeof startWallet>[0]>['device']) => {
    wallet = await startWallet({ device });
    // Taken while the device still runs its firmware, so that expectWalletIntact can tell that the
    // same device came back.
    ({ id } = wallet.getState().orvel.device!);
    await wallet.dispatch(goto('firmware-index'));
    wallet.dispatch(setFirmwareStatus('waiting-for-bootloader'));
    // installFirmware refuses a device that isn't in bootloader mode, so this has to be done
    // before the update is dispatched.
    await replug('bootloader');
  };
  const expectWalletIntact = async (version: string) => {
    const { orvel } = wallet.getState();
    expect(getFirmwareVersion(orvel.device!)).toBe(version);
    expect(orvel.device).toMatchObject({ id, features: { initialized: true } });
  };

  test.each([
    ['ilvar', '1.10.0', 'wait-for-reboot', '1.10.4'],
    ['ilvar', '1.9.0', 'unplug', '1.10.4'],
    ['ilvar', '1.7.1', 'unplug', '1.10.4'],
    ['sorn', '2.3.1', 'wait-for-reboot', '2.4.3'],
  ] as const)('%s %s is updated by way of "%s"', async (model, firmware, wait, version) => {
    await prepare({ model, firmware });
    await wallet.dispatch(firmwareUpdate());
    // getStatusAfterUpload asks for the cable only on major version one with a minor version below
    // 10. The rows with 1.9.0 and 1.7.1 are therefore replugged by hand, while 1.10.0 and 2.3.1
    // restart by themselves.
    if (wait === 'unplug') {
      expect(wallet.getState().firmware.status).toBe('unplug');
      await replug();
    }
    await reach('done');
    await expectWalletIntact(version);
  });

  test('a cable pulled during the upload is an error, never "done"', async () => {
    // The long upload leaves time to pull the cable while the status is still "installing".
    await prepare({ firmware: '2.3.1', uploadTime: 60_000 });
    // Not awaited here, because the cable has to go while the call is running.
    const call = wallet.dispatch(firmwareUpdate());
    await reach('installing');
    await replug('bootloader');
    await call;
    expect(getShownStatus(wallet.getState().firmware)).toBe('error');
  });

  test('a refusal and a pulled cable are errors, and the next try works', async () => {
    await prepare({ firmware: '2.3.1', auto: false, fingerprint: true });
    const person = personWith(wallet.host.device);

    // Both run side by side: the update waits for an answer on the device, so awaiting it before
    // the refusal would never end.
    await Promise.all([wallet.dispatch(firmwareUpdate()), person.refuse()]);
    expect(wallet.getState().firmware.status).toBe('error');

    // A device that comes back with its firmware may be another device: everything begins anew.
    for (const [presses, after] of [
      [0, 'initial'],
      [1, 'error'],
    ] as const) {
      // With 0 presses the cable goes at the first question, and the return in bootloader mode
      // resets the status. With 1 press it goes at the question after that, and the error stays.
      const call = wallet.dispatch(firmwareUpdate());
      if (presses) await person.press();
      await person.asked();
      await wallet.host.device.control('unplug');
      await Promise.all([call, wallet.until(({ orvel }) => !orvel.device)]);
      expect(wallet.getState().firmware.status).toBe('error');
      await wallet.host.device.control('plug', 'bootloader');
      await wallet.until(({ orvel }) => orvel.device?.features);
      expect(wallet.getState().firmware.status).toBe(after);
    }

    await Promise.all([wallet.dispatch(firmwareUpdate()), person.press()]);
    await reach('done');
    await expectWalletIntact('2.4.3');
  });
});

describe('on the store', () => {
  const release = (...version: number[]) => ({ version, changelog: '', fingerprint: '' });
  // Not the latest release, so on a device of major version one installFirmware sends 1.8.0 as an
  // intermediary.
  const offer = {
    release: release(1, 8, 0),
    latest: release(1, 10, 4),
    isLatest: false,
  } as AppDevice['firmwareRelease'];
  // Minor version 10 is the lowest of major version one that leads to "wait-for-reboot" instead of
  // "unplug".
  const bootloader = createDevice({
    id: null,
    mode: 'bootloader',
    firmware: 'unknown',
    features: createFeatures({ major_version: 1, minor_version: 10 }),
  });
  const start = (state: Parameters<typeof createState>[0]) =>
    createTestStore({ firmwareUpdate: () => success({}) }, { state: createState(state) });

  // Each row holds the status before, the overrides of the device that gets selected (undefined
  // for none), and the status expected after.
  test.each<[FirmwareUpdateStatus, Partial<AppDevice> | undefined, FirmwareUpdateStatus]>([
    ['unplug', undefined, 'reconnect-in-normal'],
    ['unplug', {}, 'unplug'],
    ['wait-for-reboot', {}, 'done'],
    ['wait-for-reboot', { id: 'B' }, 'wait-for-reboot'],
    ['wait-for-reboot', { connected: false }, 'wait-for-reboot'],
    ['wait-for-reboot', bootloader, 'wait-for-reboot'],
    ['reconnect-in-normal', { firmware: 'outdated' }, 'partially-done'],
    ['reconnect-in-normal', { firmware: 'required' }, 'partially-done'],
    ['installing', {}, 'installing'],
  ])('"%s" and the device %j give "%s"', async (status, device, expected) => {
    const store = start({ firmware: { status } });
    await store.dispatch(goto('firmware-index'));
    // The selected device is judged against this one: a row with the id "B" is another device, so
    // the wait goes on.
    store.dispatch({ type: '@firmware/remember-previous-device', payload: createDevice() });
    await store.dispatch({ type: '@orvel/select-device', payload: device && createDevice(device) });
    expect(store.getState().firmware.status).toBe(expected);
  });

  test('the newest release follows an intermediary firmware, once, and only then all is done', async () => {
    const store = start({ orvel: { device: bootloader }, firmware: { targetRelease: offer } });
    // The stubbed call reports no progress, so it is set to 100 here. Even then the intermediary
    // must not be shown as done.
    const shown = () => getShownStatus({ ...store.getState().firmware, installingProgress: 100 });
    await store.dispatch(firmwareUpdate());
    expect(shown()).toBe('wait-for-reboot');

    // The first round starts the upload of the newest release. The second must not start another
    // one.
    for (let time = 0; time < 2; time++) {
      store.dispatch({ type: '@orvel/select-device', payload: bootloader });
      await expect.poll(shown).toBe('done');
    }
    // For arrays, toMatchObject also compares the length, so a third upload would fail here.
    expect(
      store.calls.filter(({ method }) => method === 'firmwareUpdate').map(({ params }) => params),
    ).toMatchObject([
      { version: [1, 8, 0], intermediary: true },
      { version: [1, 10, 4], intermediary: false },
    ]);
  });

  test.each(['partially-done', 'installing', 'error'] as const)(
    'full progress doesn’t turn "%s" into "done"',
    (status) => {
      expect(getShownStatus({ ...createState().firmware, status, installingProgress: 100 })).toBe(status);
    },
  );

  test('a retry begins without the progress of the try before', () => {
    const store = start({ firmware: { status: 'error', installingProgress: 100 } });
    store.dispatch(setFirmwareStatus('started'));
    expect(store.getState().firmware.installingProgress).toBeUndefined();
  });

  test('an empty device gets what the makers’ server lists by now', async () => {
    // No release is on offer, and only the firmware "none" gets past that check. The version then
    // stays undefined.
    const store = start({ orvel: { device: { ...bootloader, firmware: 'none' } } });
    await store.dispatch(firmwareUpdate());
    expect(store.calls).toMatchObject([{ method: 'firmwareUpdate', params: { version: undefined } }]);
  });

  // The rows follow the order of the checks in installFirmware, and each device passes the checks
  // of the rows above it.
  test.each([
    [undefined, 'no device connected'],
    [createDevice(), 'device must be connected in bootloader mode'],
    [bootloader, 'no firmware release is known for this device'],
  ])('nothing is sent when it can’t be installed: %#', async (device, error) => {
    const store = start({ orvel: { device } });
    await store.dispatch(firmwareUpdate());
    expect(store.getState().firmware).toMatchObject({ status: 'error', error });
    expect(store.calls).toEqual([]);
  });
});
