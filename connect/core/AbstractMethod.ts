import { DEVICE, ERRORS, NETWORK, UI } from '../constants/index.ts';
import { DataManager } from '../data/index.ts';
import type { Device } from '../device/index.ts';
import {
  type CallMessage,
  type CommonParams,
  type CoreEventMessage,
  DeviceMessage,
  type Payload,
  UiMessage,
} from '../message/index.ts';
import { type Deferred, storage, versionUtils } from '../utils/index.ts';
import type { FirmwareRange } from '../utils/validateParams.ts';

export type Permission = 'read' | 'write' | 'management' | 'custom-message';

export interface StoredPermission {
  origin: string;
  type: Permission;
  device: string;
}

/** What the host answers to a question of the core. */
export interface UiAnswer {
  event: string;
  payload: Payload;
}
export type UiPromise = Deferred<UiAnswer> & { device?: Device };

/** The question that a method asks before it runs. */
export interface Confirmation {
  view: 'export-address' | 'export-xpub' | 'export-account-info' | 'no-backup' | 'device-management';
  label?: string;
  customConfirmButton?: { className: string; label: string };
}

const optional = (value: unknown) => (typeof value === 'boolean' ? value : false);

const networkOf = (name: string) =>
  Object.entries(NETWORK.TYPES).findLast(([key]) => name.startsWith(key))?.[1] ?? NETWORK.TYPES.bitcoin;

/**
 * One call of an API method. A method sets in its constructor how the core treats the call, checks its
 * parameters there, and does its work in `run`.
 */
export abstract class AbstractMethod<Params extends object = object, Result = unknown> {
  name: string;
  responseID: number;
  device!: Device;
  devicePath: string | null;
  deviceInstance: number;
  deviceState: string | null;
  hasExpectedDeviceState: boolean;
  keepSession: boolean;
  skipFinalReload: boolean;
  skipFirmwareCheck = false;
  overridePreviousCall: boolean;
  /** Another call has taken this one's place. */
  overridden = false;
  useEmptyPassphrase: boolean;
  allowSeedlessDevice: boolean;
  /** Modes of the device, by their UI events, in which the method runs besides the normal one. */
  allowDeviceMode: string[];
  requireDeviceMode: string[] = [];
  /** Runs beside another call on the device, over its debug link. */
  debugLink = false;
  network: string;
  firmwareRange: FirmwareRange = { 1: { min: '1.0.0', max: '0' }, 2: { min: '2.0.0', max: '0' } };
  requiredPermissions: Permission[] = [];
  useDevice = true;
  /** Make sure that the device has the expected wallet open. */
  useDeviceState = true;
  useUi = true;
  useCardanoDerivation: boolean;
  /** Says in a few words what the call does. */
  info = '';

  // Given by the core before anything else runs.
  postMessage!: (message: CoreEventMessage) => void;
  /** The wait for the window in which the host asks the user; it is asked for unless told otherwise. */
  getPopupPromise!: (requestWindow?: boolean) => Deferred<unknown>;
  /** A wait for the host's answer of this type. */
  createUiPromise!: (id: string, device?: Device) => UiPromise;
  findUiPromise!: (callId: number, id: string) => UiPromise | undefined;
  removeUiPromise!: (promise: UiPromise) => void;

  /** Asked before the run unless the host is trusted. */
  confirmation?(): Promise<boolean>;
  /** Asked, also for a trusted host, when the device's seed has no backup. */
  noBackupConfirmation?(): Promise<boolean>;
  /** Says whether the method deals with a cancel itself, because breaking off now would do harm. */
  takeOverCancel?(error: Error): boolean;
  /** What the host is told with a button request of the device. */
  getButtonRequestData?(code: string): unknown;

  constructor(message: CallMessage<Params>) {
    const payload: CommonParams & { method: string } = message.payload;
    const { device } = payload;
    this.name = payload.method;
    this.responseID = message.id ?? 0;
    this.devicePath = device?.path ?? null;
    this.deviceInstance = device?.instance ?? 0;
    this.deviceState = device?.state ?? null;
    this.hasExpectedDeviceState = Boolean(device && Object.hasOwn(device, 'state'));
    this.keepSession = optional(payload.keepSession);
    this.skipFinalReload = optional(payload.skipFinalReload);
    this.overridePreviousCall = optional(payload.override);
    this.useEmptyPassphrase = optional(payload.useEmptyPassphrase);
    this.allowSeedlessDevice = optional(payload.allowSeedlessDevice);
    this.allowDeviceMode = this.allowSeedlessDevice ? [UI.SEEDLESS] : [];
    this.network = networkOf(this.name);
    this.useCardanoDerivation =
      typeof payload.useCardanoDerivation === 'boolean'
        ? payload.useCardanoDerivation
        : this.name.startsWith('cardano');
  }

  /** What is left to do when the device has done its part: nothing that happens to it undoes that. */
  finish?(result: Result): Promise<Result>;

  /** Does the work; what it gives is the payload of the call's response. */
  abstract run(): Promise<Result>;

  setDevice(device: Device) {
    this.device = device;
    this.devicePath = device.getDevicePath();
  }

  /** Asks the host a question about the device and gives the payload of its answer. */
  async ask(request: string, answer: string, payload: unknown): Promise<Payload> {
    await this.getPopupPromise().promise;
    const wait = this.createUiPromise(answer, this.device);
    this.postMessage(UiMessage(request, payload));
    return (await wait.promise).payload;
  }

  protected async confirm(question: Confirmation): Promise<boolean> {
    return Boolean(await this.ask(UI.REQUEST_CONFIRMATION, UI.RECEIVE_CONFIRMATION, question));
  }

  async requestPermissions(): Promise<boolean> {
    const answer = await this.ask(UI.REQUEST_PERMISSION, UI.RECEIVE_PERMISSION, {
      permissions: this.requiredPermissions,
      device: this.device.toMessageObject(),
    });
    if (!answer?.granted) return false;
    this.savePermissions(!answer.remember);
    return true;
  }

  private grantsOfOrigin(list: unknown): StoredPermission[] {
    const origin = DataManager.getSettings('origin');
    return Array.isArray(list) ? list.filter((grant: StoredPermission) => grant.origin === origin) : [];
  }

  private covers(grants: StoredPermission[], type: Permission) {
    const id = this.device.features?.device_id;
    return grants.some((grant) => grant.type === type && grant.device === id);
  }

  /** Leaves in `requiredPermissions` what the host doesn't hold yet. */
  checkPermissions() {
    const grants = this.grantsOfOrigin(storage.load(storage.PERMISSIONS_KEY));
    this.requiredPermissions = this.requiredPermissions.filter((type) => !this.covers(grants, type));
  }

  savePermissions(temporary = false) {
    const stored: unknown = storage.load(storage.PERMISSIONS_KEY, temporary);
    const list: StoredPermission[] = Array.isArray(stored) ? stored : [];
    const grants = this.grantsOfOrigin(list);
    const missing = this.requiredPermissions.filter((type) => !this.covers(grants, type));
    const device = this.device.features?.device_id ?? '';
    const origin = DataManager.getSettings('origin') ?? '';

    storage.save(
      storage.PERMISSIONS_KEY,
      [...list, ...missing.map((type): StoredPermission => ({ origin, type, device }))],
      temporary,
    );
    // From now on the host hears of this device.
    if (missing.includes('read')) {
      this.postMessage(DeviceMessage(DEVICE.CONNECT, this.device.toMessageObject()));
    }
  }

  /** The event that tells why the device's firmware can't serve the method, or nothing. */
  async checkFirmwareRange(isUsingPopup: boolean): Promise<string | undefined> {
    if (this.skipFirmwareCheck || !this.device.features) return undefined;
    const version = this.device.getVersion();
    const range = this.firmwareRange[version[0] as 1 | 2] ?? { min: '0', max: '0' };
    const { firmwareStatus } = this.device;

    if (firmwareStatus === 'none') return UI.FIRMWARE_NOT_INSTALLED;
    if (range.min === '0') return UI.FIRMWARE_NOT_SUPPORTED;
    if (firmwareStatus === 'required' || versionUtils.versionCompare(version, range.min) < 0) {
      return UI.FIRMWARE_OLD;
    }
    if (range.max !== '0' && versionUtils.versionCompare(version, range.max) > 0) {
      if (!isUsingPopup) return UI.FIRMWARE_NOT_COMPATIBLE;
      const report = this.device.toMessageObject();
      const isAccepted = await this.ask(UI.FIRMWARE_NOT_COMPATIBLE, UI.RECEIVE_CONFIRMATION, report);
      if (!isAccepted) throw ERRORS.TypedError('Method_PermissionsNotGranted');
    }
    return undefined;
  }

  /** A protocol schema for this call alone. */
  getCustomMessages(): object | null {
    return null;
  }

  dispose() {}
}
