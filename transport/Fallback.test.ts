/*
 * Checks how a list of transports comes down to one, with stubs in place of real transports. A
 * stub can be told to fail at init or at configure, and its version and flags follow from its
 * name, so the values that the fallback shows tell which stub they were copied from. The cases go
 * through init, configure, enumerate and stop in that order, then through lists in which nothing
 * starts.
 */
import { expect, test, vi } from 'vitest';
import type { DeviceTransport } from './DeviceTransport.ts';
import { Fallback } from './index.ts';

const create = (name: string, failures: { init?: string; configure?: string } = {}) => {
  const step = (failure?: string) =>
    vi.fn(async () => {
      if (failure) throw new Error(failure);
    });
  const transport = {
    name,
    version: `${name} 1`,
    configured: true,
    requestNeeded: name === 'usb',
    isOutdated: name === 'bridge',
    init: step(failures.init),
    configure: step(failures.configure),
    enumerate: vi.fn(async () => [{ path: name, debug: false }]),
    stop: vi.fn(),
  };
  // Only what these tests reach is stubbed; the cast stands in for the other members.
  return transport as typeof transport & DeviceTransport;
};

const state = ({ activeName, version, configured, requestNeeded, isOutdated }: Fallback) => [
  activeName,
  version,
  configured,
  requestNeeded,
  isOutdated,
];

test.each([
  ['the first that works', create('bridge'), create('usb'), 'bridge'],
  ['the next when the first does not start', create('bridge', { init: 'no daemon' }), create('usb'), 'usb'],
  ['the next when the first refuses the schema', create('bridge', { configure: 'no' }), create('usb'), 'usb'],
])('%s is used', async (_, bridge, usb, chosen) => {
  const fallback = new Fallback([bridge, usb]);
  await expect(fallback.enumerate()).rejects.toThrow('Transport not configured.');
  await fallback.init(true);
  // Starting is not yet choosing: the name stays empty until a transport has accepted the schema.
  expect(fallback.activeName).toBe('');
  await fallback.configure('{}');
  expect(state(fallback)).toEqual([chosen, `${chosen} 1`, true, chosen === 'usb', chosen === 'bridge']);
  expect(await fallback.enumerate()).toEqual([{ path: chosen, debug: false }]);
  fallback.stop();
  // The transport that was passed over is stopped as well.
  expect(bridge.stop).toHaveBeenCalled();
  expect(usb.stop).toHaveBeenCalled();
});

test('when none starts, the last failure says why', async () => {
  const [bridge, usb] = [create('bridge', { init: 'no daemon' }), create('usb', { init: 'no USB' })];
  await expect(new Fallback([bridge, usb]).init()).rejects.toThrow('no USB');
  await expect(new Fallback([]).init()).rejects.toThrow('No transport could be initialized.');
});
