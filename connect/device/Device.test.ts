import type { DeviceTransport } from '@orvel/transport';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Device } from './Device.ts';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

test('a device that never says what it is is given up, and given back', async () => {
  const transport = {
    acquire: vi.fn(async () => '1'),
    call: vi.fn((_session: string, _name: string) => new Promise(() => undefined)),
    release: vi.fn(async () => undefined),
  };
  const descriptor = { path: '1', session: null, debugSession: null, debug: false };
  const device = Device.fromDescriptor(transport as unknown as DeviceTransport, descriptor);
  const outcome = expect(device.run()).rejects.toMatchObject({ code: 'Device_InitializeFailed' });
  await vi.advanceTimersByTimeAsync(13_000);
  await outcome;
  expect(transport.call.mock.calls.map(([, name]) => name)).toEqual(['GetFeatures', 'Initialize']);

  const end = device.cleanup();
  await vi.advanceTimersByTimeAsync(6000);
  await end;
  expect(transport.release).toHaveBeenCalledOnce();
  expect(device.isRunning()).toBe(false);
});
