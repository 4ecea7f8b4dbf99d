import {
  BridgeV2,
  type DeviceDescriptor,
  type DeviceTransport,
  Fallback,
  Lowlevel,
  WebUsb,
} from '@orvel/transport';
import { EventEmitter } from 'eventemitter3';
import { DEVICE, ERRORS, TRANSPORT } from '../constants/index.ts';
import { DataManager, TransportInfo } from '../data/index.ts';
import { debug, promiseUtils } from '../utils/index.ts';
import { DescriptorStream, type DeviceDescriptorDiff } from './DescriptorStream.ts';
import { Device } from './Device.ts';
import type { DeviceMessageObject } from './DeviceState.ts';
import { WebUsbPlugin } from './WebUsbPlugin.ts';

/** Between two steps with the same device other programs get their turn. */
const DEVICE_PAUSE = 501;
const PRIORITY_PAUSE = 100;
/** How long the host waits at the start for a device that doesn't say what it is. */
const START_LIMIT = 10_000;
const PENALTY = { first: 2000, more: 500, most: 5000 };

/** The one entry for all devices on the legacy HID interface. */
const HID_DESCRIPTOR = { path: 'unreadable', session: null, debugSession: null, debug: false };

export interface TransportSummary {
  type: string;
  version: string;
  outdated: boolean;
}

export interface DeviceListEvents {
  [TRANSPORT.START]: [summary: TransportSummary];
  [TRANSPORT.ERROR]: [error: Error];
  [TRANSPORT.STREAM]: [stream: DescriptorStream];
  [DEVICE.CONNECT]: [device: DeviceMessageObject];
  [DEVICE.CONNECT_UNACQUIRED]: [device: DeviceMessageObject];
  [DEVICE.DISCONNECT]: [device: DeviceMessageObject];
  [DEVICE.CHANGED]: [device: DeviceMessageObject];
  [DEVICE.ACQUIRED]: [device: DeviceMessageObject];
  [DEVICE.RELEASED]: [device: DeviceMessageObject];
}

/** What becomes of a new device that can't be read, by the first row that fits. */
type Outcome = 'nothing' | 'unacquired' | 'unreadable' | 'retry';
const FAILURES: { fits: (error: Failure) => boolean; outcome: Outcome; enumerate?: true }[] = [
  { fits: ({ code }) => code === 'Device_NotFound' || code === 'Device_Disconnected', outcome: 'nothing' },
  {
    fits: (error) =>
      error.message === ERRORS.WRONG_PREVIOUS_SESSION_ERROR_MESSAGE ||
      error.name === ERRORS.WEBUSB_CLAIM_ERROR_NAME,
    outcome: 'unacquired',
    enumerate: true,
  },
  { fits: ({ message }) => message.includes(ERRORS.LIBUSB_ERROR_MESSAGE), outcome: 'unreadable' },
  // The browser's word for the same: the system refuses access.
  { fits: ({ name }) => name === 'SecurityError', outcome: 'unreadable' },
  { fits: ({ code }) => code === 'Device_InitializeFailed', outcome: 'unacquired' },
  { fits: ({ code }) => code === 'Device_UsedElsewhere', outcome: 'unacquired' },
  { fits: () => true, outcome: 'retry' },
];
type Failure = Error & { code?: string };

const log = debug.initLog('DeviceList');

/** A page that closes must still be able to leave its devices free. */
const fetchToTheEnd = (url: string, options: RequestInit) =>
  fetch(url, { ...options, keepalive: url.includes('/release/') });

/** Every device that the transport shows, and what happens to them. */
export class DeviceList extends EventEmitter<DeviceListEvents> {
  /** By path; the record keeps them in the order in which they are listed. */
  private devices: Record<string, Device> = {};
  /** The latest attempt to create a device at a path; older ones stop. */
  private creations = new Map<string, symbol>();
  /** Devices found at the start that the host waits for. */
  private pendingStart?: Set<string>;
  private penalizedDevices = new Map<string, number>();
  private hasCustomMessages = false;
  private currentMessages: object;
  private readonly defaultMessages: object;
  private readonly transport: Fallback;
  private stream?: DescriptorStream;
  private isDisposed = false;

  /** @param transports in order of preference; without them the daemon, then direct USB if that is on */
  constructor(transports?: DeviceTransport[]) {
    super();
    debug.enableLogByPrefix('DeviceList', Boolean(DataManager.getSettings('debug')));
    BridgeV2.setFetch(fetchToTheEnd, true);
    const webusb = DataManager.getSettings('webusb');
    this.transport = new Fallback(transports ?? [new BridgeV2(), ...(webusb ? [WebUsbPlugin()] : [])]);
    this.transport.setBridgeLatestVersion(TransportInfo.getBridgeInfo().version.join('.'));
    this.defaultMessages = DataManager.getProtobufMessages();
    this.currentMessages = this.defaultMessages;
  }

  /** Starts the transport; a failure arrives as an event. */
  async init() {
    try {
      log.debug('Initializing transports');
      await this.transport.init(Boolean(DataManager.getSettings('debug')));
      log.debug('Configuring transports');
      await this.transport.configure(this.defaultMessages);
      log.debug('Configuring transports done');
      this._initStream();
    } catch (error) {
      this.emit(TRANSPORT.ERROR, error as Error);
    }
  }

  private _initStream() {
    const stream = new DescriptorStream(this.transport);
    stream.on(TRANSPORT.START_PENDING, () => {
      this.pendingStart = new Set();
    });
    stream.on(TRANSPORT.START, () => this.emit(TRANSPORT.START, this.getTransportInfo()));
    stream.on(TRANSPORT.UPDATE, (diff) => this.applyDiff(diff));
    stream.on(TRANSPORT.ERROR, (error) => {
      stream.stop();
      this.emit(TRANSPORT.ERROR, error);
    });
    this.stream = stream;
    const plugin = this.transportPlugin;
    plugin?.unreadableHidDeviceChange.on('change', () => {
      if (plugin.unreadableHidDevice) this.enterUnacquired(HID_DESCRIPTOR, { unreadableError: 'HID_DEVICE' });
      else this.removeDevice(HID_DESCRIPTOR.path);
    });
    void stream.listen();
    this.emit(TRANSPORT.STREAM, stream);
  }

  waitForTransportFirstEvent(): Promise<void> {
    return new Promise((resolve) => {
      const done = () => {
        this.off(TRANSPORT.START, done);
        this.off(TRANSPORT.ERROR, done);
        resolve();
      };
      this.on(TRANSPORT.START, done);
      this.on(TRANSPORT.ERROR, done);
    });
  }

  /** One of the devices that the start waits for is known, or gone. */
  private resolveTransportEvent(path: string) {
    if (!this.pendingStart?.delete(path) || this.pendingStart.size) return;
    this.pendingStart = undefined;
    this.stream?.emit(TRANSPORT.START);
  }

  private applyDiff(diff: DeviceDescriptorDiff) {
    log.debug('Update DescriptorStream', diff);
    const penalty = this.getAuthPenalty();
    const priority = DataManager.getSettings('priority') ?? 0;
    // The first list that has devices is the one that the host waits for.
    if (this.pendingStart?.size === 0) {
      for (const { path } of diff.connected) {
        this.pendingStart.add(path);
        setTimeout(() => this.resolveTransportEvent(path), START_LIMIT);
      }
    }
    for (const { path } of diff.connected) {
      const pause = penalty || priority ? DEVICE_PAUSE + penalty + PRIORITY_PAUSE * priority : 0;
      void this.createDevice(path, pause);
    }
    for (const { path } of diff.released) {
      const device = this.devices[path];
      if (device?.isUnacquired() && !device.isInconsistent() && !device.isRunning()) {
        void this.createDevice(path, DEVICE_PAUSE);
      }
    }

    for (const descriptor of diff.descriptors)
      void this.devices[descriptor.path]?.updateDescriptor(descriptor);

    const report = (list: DeviceDescriptor[], event: keyof DeviceListEvents & `device-${string}`) => {
      for (const { path } of list) {
        const device = this.devices[path];
        if (device) this.emit(event, device.toMessageObject());
      }
    };
    report(diff.changedSessions, DEVICE.CHANGED);
    report(diff.acquired, DEVICE.ACQUIRED);
    report(diff.released, DEVICE.RELEASED);

    for (const { path } of diff.disconnected) this.removeDevice(path);
  }

  private removeDevice(path: string) {
    this.creations.delete(path);
    const device = this.devices[path];
    if (device) {
      device.disconnect();
      delete this.devices[path];
      this.emit(DEVICE.DISCONNECT, device.toMessageObject());
    }
    this.resolveTransportEvent(path);
  }

  /** Another device has taken this one's place: the host hears that one is gone, and one has come. */
  renewDevice(device: Device) {
    const path = device.getDevicePath();
    if (this.devices[path] !== device) return;
    this.removeDevice(path);
    void this.createDevice(path, 0);
  }

  /** Reads the device at a path and enters it, for as long as the path is there and nobody else does so. */
  private async createDevice(path: string, pause: number) {
    const creation = Symbol(path);
    this.creations.set(path, creation);
    const isCurrent = () => this.creations.get(path) === creation && !this.isDisposed;

    let wait = pause;
    while (isCurrent()) {
      if (wait) await promiseUtils.resolveAfter(wait);
      if (!isCurrent() || this.devices[path]?.isRunning()) break;
      if (await this.tryToCreate(path, isCurrent)) break;
      wait = DEVICE_PAUSE;
    }

    if (!isCurrent()) return;
    this.creations.delete(path);
    this.resolveTransportEvent(path);
  }

  /** @returns false when it is worth another attempt */
  private async tryToCreate(path: string, isCurrent: () => boolean): Promise<boolean> {
    const latest = () => this.stream?.current?.find((descriptor) => descriptor.path === path);
    const descriptor = latest();
    if (!descriptor) return true;
    if (descriptor.session) {
      this.enterUnacquired(descriptor);
      return true;
    }

    log.debug('Creating Device', path);
    const device = Device.fromDescriptor(this.transport, descriptor);
    this.devices[path] = device;
    try {
      await device.run();
      if (isCurrent()) this.emit(DEVICE.CONNECT, device.toMessageObject());
      return true;
    } catch (error) {
      log.debug('Cannot create device', error);
      const failure = error as Failure;
      const { outcome, enumerate } = FAILURES.find(({ fits }) => fits(failure))!;
      await device.cleanup();
      if (enumerate) await this.stream?.enumerate();
      const now = latest();
      if (!isCurrent() || !now || outcome === 'nothing') return true;
      if (outcome === 'retry') return false;
      this.enterUnacquired(now, {
        unreadableError: outcome === 'unreadable' ? failure.message : undefined,
        inconsistent: failure.code === 'Device_InitializeFailed',
      });
      return true;
    }
  }

  private enterUnacquired(
    descriptor: DeviceDescriptor,
    { unreadableError, inconsistent = false }: { unreadableError?: string; inconsistent?: boolean } = {},
  ) {
    log.debug(unreadableError ? 'Creating Unreadable Device' : 'Creating Unacquired Device', descriptor.path);
    const device = Device.createUnacquired(this.transport, descriptor, unreadableError);
    // Its first read has failed: it isn't tried again until somebody asks for the device.
    device.inconsistent = inconsistent;
    // The host hears when the other program lets go of the device, and when a call has read it after all.
    let isHeld = Boolean(descriptor.session);
    const announce = () => {
      if (!device.isUnacquired()) device.off(DEVICE.ACQUIRED, announce);
      else if (!isHeld) return;
      isHeld = false;
      this.emit(DEVICE.CONNECT, device.toMessageObject());
    };
    device.on(DEVICE.ACQUIRED, announce);
    this.devices[descriptor.path] = device;
    this.emit(DEVICE.CONNECT_UNACQUIRED, device.toMessageObject());
  }

  getDevice(path: string): Device | undefined {
    return Object.hasOwn(this.devices, path) ? this.devices[path] : undefined;
  }

  allDevices(): Device[] {
    return Object.values(this.devices);
  }

  asArray(): DeviceMessageObject[] {
    return this.allDevices().map((device) => device.toMessageObject());
  }

  length() {
    return this.asArray().length;
  }

  getFirstDevicePath(): string | undefined {
    return this.asArray()[0]?.path;
  }

  /** Only while the direct USB path is the active one. */
  private get transportPlugin() {
    const active = this.transport.activeTransport;
    return active instanceof Lowlevel && active.plugin instanceof WebUsb ? active.plugin : undefined;
  }

  transportType(): string {
    if (this.transport.activeName === 'BridgeTransport') return 'bridge';
    return this.transportPlugin?.name ?? this.transport.name;
  }

  getTransportInfo(): TransportSummary {
    const { version, isOutdated } = this.transport;
    return { type: this.transportType(), version, outdated: Boolean(isOutdated) };
  }

  /** Gives the transport the schema for a firmware version, or one that a call brings along. */
  async reconfigure(schemaOrVersion: object | number[], isCustom = false) {
    const messages = Array.isArray(schemaOrVersion)
      ? DataManager.getProtobufMessages(schemaOrVersion)
      : schemaOrVersion;
    if (!messages || messages === this.currentMessages) return;
    try {
      await this.transport.configure(messages);
    } catch (error) {
      throw ERRORS.TypedError('Transport_InvalidProtobuf', (error as Error).message);
    }
    this.currentMessages = messages;
    this.hasCustomMessages = isCustom;
  }

  async restoreMessages() {
    if (this.hasCustomMessages) await this.reconfigure(this.defaultMessages);
  }

  /** Looks again when a call has shown that a session isn't what it seemed. */
  async enumerate() {
    await this.stream?.enumerate();
    for (const descriptor of this.stream?.current ?? []) {
      void this.devices[descriptor.path]?.updateDescriptor(descriptor);
    }
  }

  /** Tells that all devices are gone, before the list goes too. */
  disconnectDevices() {
    for (const device of this.allDevices()) this.emit(DEVICE.DISCONNECT, device.toMessageObject());
  }

  dispose() {
    this.isDisposed = true;
    this.removeAllListeners();
    for (const device of this.allDevices()) device.dispose();
    this.stream?.stop();
    this.transport.stop();
  }

  /** A device that vanished during a call gives other programs a chance when it comes back. */
  addAuthPenalty(device: Device) {
    const id = this.penaltyKey(device);
    if (!id) return;
    const penalty = this.penalizedDevices.get(id);
    const next = penalty === undefined ? PENALTY.first : penalty + PENALTY.more;
    this.penalizedDevices.set(id, Math.min(next, PENALTY.most));
  }

  getAuthPenalty() {
    return Math.max(0, ...this.penalizedDevices.values());
  }

  removeAuthPenalty(device: Device) {
    const id = this.penaltyKey(device);
    if (id) this.penalizedDevices.delete(id);
  }

  private penaltyKey(device: Device) {
    return device.isInitialized() && !device.isBootloader() ? device.features?.device_id : undefined;
  }
}
