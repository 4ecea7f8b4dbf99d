import { expect, test } from 'vitest';
import { ConnectSettings, DataManager } from '../data/index.ts';
import type { Device } from './Device.ts';
import { DeviceList } from './DeviceList.ts';

const device = (device_id: string) =>
  ({ features: { device_id }, isInitialized: () => true, isBootloader: () => false }) as unknown as Device;

test('a device that vanishes during calls has to wait longer each time, until a call succeeds', async () => {
  await DataManager.load(ConnectSettings.parse({ popup: false }));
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
