/*
 * Checks how wallets of a device are numbered, how devices are listed, compared and described, and
 * which status wins when several apply. Devices come from a factory whose defaults give a
 * connected, usable one, so each case names just the fields that matter to it.
 */
import { expect, test } from 'vitest';
import { createDevice, createFeatures } from '../../testing/records.ts';
import { getDeviceModel, isBitcoinOnly } from './deviceTraits.ts';
import { getConnectedDeviceStatus, getDeviceStatus, statusNeedsAttention } from './getDeviceStatus.ts';
import { getFirstDeviceInstances } from './getFirstDeviceInstances.ts';
import { getNewInstanceNumber } from './getNewInstanceNumber.ts';
import { getUnavailableCapabilityMessage } from './getUnavailableCapabilityMessage.ts';
import { isSameDevice } from './isSameDevice.ts';

const wallets = (...instances: (number | undefined)[]) =>
  instances.map((instance) => createDevice({ instance }));

// The next number is one above the highest, so gaps stay: 2, 5 and 1 give 6. Without numbers the
// count decides: one wallet gives 1, two give 2, and none gives no number.
test.each([
  [[2, 5, 1], 6],
  [[undefined], 1],
  [[undefined, undefined], 2],
  [[undefined, 1], 2],
  [[], undefined],
])('after the wallets %j comes %s', (instances, next) => {
  expect(getNewInstanceNumber(wallets(...instances), createDevice())).toBe(next);
});

test('devices that need something stand first, then those used last, each once', () => {
  const devices = [
    createDevice({ id: 'old', ts: 1 }),
    createDevice({ id: 'new', ts: 2, instance: 2 }),
    createDevice({ id: 'new', ts: 5, instance: 1 }),
    createDevice({ id: 'never' }),
    createDevice({ id: 'outdated', firmware: 'outdated' }),
    createDevice({ id: 'bootloader', mode: 'bootloader' }),
    createDevice({ id: 'kept', ts: 0, forceRemember: true }),
    createDevice({ id: undefined, features: undefined, type: 'unacquired' }),
  ];
  // Only ids are compared: two records of "new" become one entry, and the device without an id
  // keeps its own.
  expect(getFirstDeviceInstances(devices).map(({ id }) => id)).toEqual([
    undefined,
    'kept',
    'bootloader',
    'outdated',
    'new',
    'old',
    'never',
  ]);
});

// Rows with two conditions fix their order. A missing connection beats the bootloader, a special
// mode beats required firmware, that beats use in another window, and this beats outdated
// firmware.
test.each([
  [{ connected: false, mode: 'bootloader' }, 'disconnected', false],
  [{ available: false }, 'unavailable', false],
  [{ mode: 'seedless', firmware: 'required' }, 'seedless', true],
  [{ firmware: 'required', status: 'occupied' }, 'firmware-required', true],
  [{ status: 'occupied', firmware: 'outdated' }, 'used-in-other-window', true],
  [{ status: 'used' }, 'was-used-in-other-window', true],
  [{ firmware: 'outdated' }, 'firmware-recommended', false],
  [{}, 'connected', false],
  [{ type: 'unreadable' }, 'unreadable', true],
] as const)('a device with %j is %s', (fields, status, needsAttention) => {
  expect(getDeviceStatus(createDevice(fields))).toBe(status);
  expect(statusNeedsAttention(status)).toBe(needsAttention);
});

test('in its bootloader a device is told by its path', () => {
  const bootloader = createDevice({ mode: 'bootloader', path: '1' });
  // A differing path parts the two when one is in its bootloader, but not when both run normally.
  expect(isSameDevice(bootloader, createDevice({ path: '2' }))).toBe(false);
  expect(isSameDevice(createDevice(), createDevice({ path: '2' }))).toBe(true);
  expect(isSameDevice(createDevice(), undefined)).toBe(false);
});

test('what a device is and can do', () => {
  const bitcoinOnly = createFeatures({ capabilities: ['Capability_Bitcoin'] });
  expect(isBitcoinOnly(createDevice({ features: bitcoinOnly }))).toBe(true);
  // An empty list of capabilities tells nothing, so it doesn't make a device Bitcoin-only.
  expect(isBitcoinOnly(createDevice({ features: createFeatures({ capabilities: [] }) }))).toBe(false);
  // Without features the model falls back to "1".
  expect(getDeviceModel({})).toBe('1');
  expect(getConnectedDeviceStatus(createDevice({ mode: 'bootloader' }))).toBe('bootloader');
  // The same reason reads differently by major version: version 1 has a message of its own.
  expect(getUnavailableCapabilityMessage('no-support', 1)).toBe('FW_CAPABILITY_SUPPORTED_IN_K2');
  expect(getUnavailableCapabilityMessage('no-support', 2)).toBe('FW_CAPABILITY_NO_SUPPORT');
  // "toString" is inherited by every plain object, so a bare lookup would return a function
  // instead of nothing.
  expect(getUnavailableCapabilityMessage('toString', 2)).toBeUndefined();
});
