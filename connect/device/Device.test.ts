/*
 * Runs a `Device` against small fake transports and checks how it gives the device back when a run
 * can't finish, and how it tells wallets apart. Where a fake has a `call`, it never settles, so
 * the run ends only through the fake clock or `dispose`.
 */
import type { DeviceTransport } from '@orvel/transport';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Device } from './Device.ts';
import type { DeviceCommands } from './DeviceCommands.ts';
import type { Features } from './messageTypes.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const descriptor = { path: '1', session: null, debugSession: null, debug: false };

// GetFeatures gets 3000 ms, then the session is taken anew and Initialize gets 10000, which makes
// the 13000 below.
test('a device that never says what it is is given up, and given back', async () => {
  const transport = {
    acquire: vi.fn(async () => '1'),
    call: vi.fn((_session: string, _name: string) => new Promise(() => undefined)),
    release: vi.fn(async () => undefined),
  };
  const device = Device.fromDescriptor(transport as unknown as DeviceTransport, descriptor);
  const outcome = expect(device.run()).rejects.toMatchObject({ code: 'Device_InitializeFailed' });
  await vi.advanceTimersByTimeAsync(13_000);
  await outcome;
  expect(transport.call.mock.calls.map(([, name]) => name)).toEqual(['GetFeatures', 'Initialize']);

  const end = device.cleanup();
  // Up to 3000 ms go to the unanswered call and 3000 more to waiting for the stream to show the
  // release, which no stream does here.
  await vi.advanceTimersByTimeAsync(6000);
  await end;
  expect(transport.release).toHaveBeenCalledOnce();
  expect(device.isRunning()).toBe(false);
});

test.each([
  ['BridgeTransport', 0],
  ['LowlevelTransport', 1],
])('a page that closes in the middle of a call over %s posts %i messages', async (activeName, count) => {
  const transport = {
    activeName,
    version: '2.1.0',
    acquire: async () => '1',
    call: () => new Promise(() => undefined),
    post: vi.fn(async () => undefined),
    release: vi.fn(async () => undefined),
  };
  const device = Device.fromDescriptor(transport as unknown as DeviceTransport, descriptor);
  const outcome = expect(device.run()).rejects.toMatchObject({ code: 'Device_Disconnected' });
  // Lets the acquire finish and the call begin: without a session `dispose` would neither post nor
  // release.
  await vi.advanceTimersByTimeAsync(0);
  device.dispose();
  await outcome;
  expect(transport.release).toHaveBeenCalledOnce();
  expect(transport.post).toHaveBeenCalledTimes(count);
});

test('a wallet that could not be read at first is not taken for a wrong one later', async () => {
  const device = Device.fromDescriptor({} as DeviceTransport, descriptor);
  device.features = { major_version: 2, minor_version: 4, patch_version: 3 } as Features;
  const getDeviceState = vi.fn();
  device.commands = { getDeviceState } as unknown as DeviceCommands;
  getDeviceState.mockResolvedValueOnce('bitcoin address');
  expect(await device.validateState()).toBeUndefined();

  // The failed read must leave no state behind for Cardano. The next address is therefore accepted
  // and remembered, and only a different one after it is returned as a mismatch.
  getDeviceState.mockRejectedValueOnce(new Error('PIN invalid'));
  await expect(device.validateState('Cardano')).rejects.toThrow('PIN invalid');
  getDeviceState.mockResolvedValue('cardano address');
  expect(await device.validateState('Cardano')).toBeUndefined();
  expect(device.getExternalState()).toBe('cardano address@device_id:0');
  getDeviceState.mockResolvedValue('another one');
  expect(await device.validateState('Cardano')).toBe('another one@device_id:0');
});
