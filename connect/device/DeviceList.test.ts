import type { DeviceTransport } from '@orvel/transport';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ConnectSettings, DataManager } from '../data/index.ts';
import type { Device } from './Device.ts';
import { DeviceList } from './DeviceList.ts';

beforeAll(() => DataManager.load(ConnectSettings.parse({ popup: false, pendingTransportEvent: true })));
afterEach(() => {
  vi.useRealTimers();
});

test("a device that can't even be taken doesn't keep the host from starting", async () => {
  vi.useFakeTimers();
  const never = () => new Promise(() => undefined);
  const transport = {
    init: async () => undefined,
    configure: async () => undefined,
    setBridgeLatestVersion: () => undefined,
    enumerate: async () => [{ path: '1', session: null, debugSession: null, debug: false }],
    listen: never,
    acquire: never,
    stop: () => undefined,
  };
  const list = new DeviceList([transport as unknown as DeviceTransport]);
  const started = vi.fn();
  list.on('transport-start', started);
  await list.init();
  await vi.advanceTimersByTimeAsync(9000);
  expect(started).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(started).toHaveBeenCalledOnce();
  list.dispose();
});

const device = (device_id: string) =>
  ({ features: { device_id }, isInitialized: () => true, isBootloader: () => false }) as unknown as Device;

test('a device that vanishes during calls has to wait longer each time, until a call succeeds', () => {
  const list = new DeviceList([]);
  const add = (id: string) => {
    list.addAuthPenalty(device(id));
    return list.getAuthPenalty();
  };
  expect(['A', 'A', 'A', 'A', 'A', 'A', 'A', 'A'].map(add)).toEqual([
    2000, 2500, 3000, 3500, 4000, 4500, 5000, 5000,
  ]);
  add('B');
  list.removeAuthPenalty(device('A'));
  expect(list.getAuthPenalty()).toBe(2000);
  list.removeAuthPenalty(device('B'));
  expect(list.getAuthPenalty()).toBe(0);
});
