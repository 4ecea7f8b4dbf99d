/*
 * Checks which obstacle is reported first when a device has several.
 */
import { expect, test } from 'vitest';
import { createState } from '../../testing/createState.ts';
import { createDevice, createFeatures } from '../../testing/records.ts';
import { getPrerequisite } from './getPrerequisite.ts';

// The seedless and initialize rows also set recovery mode, which comes between the two.
// Disconnected devices report nothing, whatever else they need.
test.each([
  [{}, undefined],
  [{ features: undefined }, 'device-unknown'],
  [{ mode: 'seedless', features: createFeatures({ recovery_mode: true }) }, 'device-seedless'],
  [{ mode: 'initialize', features: createFeatures({ recovery_mode: true }) }, 'device-recovery-mode'],
  [{ mode: 'initialize', firmware: 'required' }, 'device-initialize'],
  [{ firmware: 'required' }, 'firmware-required'],
  [{ firmware: 'outdated' }, undefined],
  [{ firmware: 'required', connected: false }, undefined],
  [{ features: createFeatures({ recovery_mode: true }), connected: false }, undefined],
] as const)('the first need of device %# is found', (fields, prerequisite) => {
  // The app must be a known one, as "unknown" ends the search before the device is looked at.
  const state = createState({ router: { app: 'wallet' }, orvel: { device: createDevice(fields) } });
  expect(getPrerequisite(state)).toBe(prerequisite);
});
