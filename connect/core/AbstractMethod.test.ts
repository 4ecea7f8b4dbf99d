/*
 * Exercises the base class of the API methods through a subclass that does no work. Calls are
 * built from small payloads, and the device, the popup and the host's answers are replaced by
 * stubs, so parsing, the firmware check and permissions run without hardware or a window. The
 * permission tests share the posted messages and the stored grants, so their order matters.
 */
import { beforeEach, describe, expect, test } from 'vitest';
import { ConnectSettings, DataManager } from '../data/index.ts';
import type { Device } from '../device/index.ts';
import type { CoreEventMessage } from '../message/index.ts';
import { deferred, storage } from '../utils/index.ts';
import { AbstractMethod, type Permission } from './AbstractMethod.ts';
import { find } from './methods/index.ts';

class Plain extends AbstractMethod {
  run = async () => undefined;
}
/**
 * The spread comes last, so a test can replace the default method name.
 */
const create = (payload: object = {}) => new Plain({ id: 1, payload: { method: 'getAddress', ...payload } });

test('reads what every call may carry, and nothing of the wrong type', () => {
  expect(create()).toMatchObject({
    hasExpectedDeviceState: false,
    devicePath: null,
    deviceInstance: 0,
    keepSession: false,
    network: 'Bitcoin',
    useCardanoDerivation: false,
  });
  // A state of null still counts as expected, because the key's presence decides, not its value.
  // The string 'true' is no boolean and falls back to false.
  expect(create({ device: { path: '1', state: null }, keepSession: 'true' })).toMatchObject({
    hasExpectedDeviceState: true,
    devicePath: '1',
    deviceState: null,
    keepSession: false,
  });
  expect(create({ device: { path: '1' } }).hasExpectedDeviceState).toBe(false);
  expect(create({ allowSeedlessDevice: true }).allowDeviceMode).toEqual(['ui-device_seedless']);
});

test.each([
  ['cardanoGetAddress', 'Cardano', true],
  ['tezosGetAddress', 'Tezors', false],
  ['ethereumSignTransaction', 'Ethereum', false],
])('%s is of the network %s', (method, network, useCardanoDerivation) => {
  expect(create({ method })).toMatchObject({ network, useCardanoDerivation });
});

// The last row makes sure that a name inherited from Object.prototype isn't taken for a method.
test.each([
  [undefined, 'Message payload not found'],
  [{}, 'Message method is not set'],
  [{ method: 7 }, 'Message method is not set'],
  [{ method: 'GetFeatures' }, 'Method GetFeatures not found'],
  [{ method: 'constructor' }, 'Method constructor not found'],
])('finds no method for %j', (payload, message) => {
  expect(() => find({ id: 1, payload } as never)).toThrow(
    expect.objectContaining({ code: 'Method_InvalidParameter', message }),
  );
});

describe('firmware', () => {
  // Replaces the range of a whole major version and keeps the other's default. Passing false means
  // no popup, so firmware that is too new gives an event instead of a question.
  const check = (version: number[], firmwareStatus: string, range?: object) => {
    const method = create();
    Object.assign(method.firmwareRange, range);
    method.device = { features: {}, firmwareStatus, getVersion: () => version } as unknown as Device;
    return method.checkFirmwareRange(false);
  };
  // Version 1.0.0 equals the default minimum, and a maximum of '0' sets no limit, so the first row
  // passes. In the fourth, missing firmware wins over an unsupported model because it is tested
  // first.
  test.each([
    [[1, 0, 0], 'outdated', undefined, undefined],
    [[1, 0, 0], 'required', undefined, 'ui-device_firmware_old'],
    [[2, 4, 3], 'valid', { 2: { min: '0', max: '0' } }, 'ui-device_firmware_unsupported'],
    [[2, 4, 3], 'none', { 2: { min: '0', max: '0' } }, 'ui-device_firmware_not_installed'],
    [[2, 4, 3], 'valid', { 2: { min: '2.4.4', max: '0' } }, 'ui-device_firmware_old'],
    [[2, 4, 3], 'valid', { 2: { min: '2.0.0', max: '2.4.2' } }, 'ui-device_firmware_not_compatible'],
  ])('%j, %s in %j: %s', async (version, status, range, expected) => {
    expect(await check(version, status, range)).toBe(expected);
  });
});

describe('permissions', () => {
  const posted: CoreEventMessage[] = [];
  const ask = (permissions: Permission[], answer: object) => {
    const method = create();
    method.requiredPermissions = permissions;
    method.device = { features: { device_id: 'A' }, toMessageObject: () => ({}) } as unknown as Device;
    method.postMessage = (message) => void posted.push(message);
    method.getPopupPromise = () => ({ promise: Promise.resolve() }) as never;
    // Already resolved when handed out, so `ask` goes on without a host.
    method.createUiPromise = () => {
      const wait = deferred.create();
      wait.resolve({ event: 'ui-receive_permission', payload: answer });
      return wait as never;
    };
    return method;
  };
  // Empties the list as it reads, so each expectation sees only what was posted since the last
  // one.
  const types = () => posted.splice(0).map(({ type }) => type);

  beforeEach(() => {
    DataManager.settings = { ...ConnectSettings.parse(), origin: 'https://host.example' };
  });

  // A refusal stores nothing. The first grant saves two permissions and announces the device; the
  // repeated read finds nothing missing, so the count stays at 2 and no device-connect follows.
  test('the first grant to read a device lets the host hear of it', async () => {
    expect(await ask(['read'], { granted: false }).requestPermissions()).toBe(false);
    expect(types()).toEqual(['ui-request_permission']);

    expect(await ask(['read', 'write'], { granted: true }).requestPermissions()).toBe(true);
    expect(types()).toEqual(['ui-request_permission', 'device-connect']);
    expect(storage.load(storage.PERMISSIONS_KEY, true)).toHaveLength(2);

    expect(await ask(['read'], { granted: true }).requestPermissions()).toBe(true);
    expect(types()).toEqual(['ui-request_permission']);
    expect(storage.load(storage.PERMISSIONS_KEY, true)).toHaveLength(2);
  });

  // The grants from the test before are in temporary storage, where checkPermissions doesn't look,
  // so read is still to be asked for.
  test("a grant that isn't remembered spares no question", () => {
    const method = ask(['read'], {});
    method.checkPermissions();
    expect(method.requiredPermissions).toEqual(['read']);
  });
});
