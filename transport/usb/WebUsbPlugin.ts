/// <reference types="w3c-web-usb" />
import { EventEmitter } from 'eventemitter3';
import { BUFFER_SIZE } from '../config.ts';
import { sleep } from '../utils/timers.ts';
import type { LowlevelPlugin, PluginDevice } from './LowlevelPlugin.ts';
import { SessionLostError } from './SessionLostError.ts';
import { HID_VENDOR, USB_FILTERS } from './usbIds.ts';

interface ListedDevice extends PluginDevice {
  device: USBDevice;
  /** By interface: a token of its current claim. A transfer of an earlier claim must not go on under it. */
  claims: Map<number, object>;
}

const CONFIGURATION = 1;
const NORMAL_LINK = { interfaceId: 0, endpointId: 1 };
const DEBUG_LINK = { interfaceId: 1, endpointId: 2 };
const VENDOR_CLASS = 255;

/** A report is "?" and one chunk. */
const REPORT_MARK = 63;
const REPORT_SIZE = 1 + BUFFER_SIZE;

const CONNECT_ATTEMPTS = 5;
const CONNECT_PAUSE = 200;
const EMPTY_READ_PAUSE = 10;
/** A transfer fails a moment before the browser knows that the cable was pulled. */
const UNPLUG_GRACE = 100;

const INTERRUPTED = 'Action was interrupted.';

const getLink = (debug: boolean) => (debug ? DEBUG_LINK : NORMAL_LINK);

const isKnown = (device: USBDevice) =>
  USB_FILTERS.some(
    ({ vendorId, productId }) => device.vendorId === vendorId && device.productId === productId,
  );

const hasDebugLink = (device: USBDevice) => {
  const setting = device.configurations[0]?.interfaces[DEBUG_LINK.interfaceId]?.alternates[0];
  return (
    setting?.interfaceClass === VENDOR_CLASS && setting.endpoints[0]?.endpointNumber === DEBUG_LINK.endpointId
  );
};

const checkStatus = ({ status }: { status?: USBTransferStatus }) => {
  if (status !== 'ok') throw new Error(`The USB transfer ended with "${status}". Reconnect the device.`);
};

/** Reaches the devices that the user has granted to the page. */
export class WebUsbPlugin implements LowlevelPlugin {
  readonly name = 'WebUsbPlugin';
  readonly version = '';
  readonly allowsWriteAndEnumerate = true;
  readonly requestNeeded = true;
  debug = false;
  /** A device is attached that the page can't talk to. */
  unreadableHidDevice = false;
  readonly unreadableHidDeviceChange = new EventEmitter<{ change: [] }>();
  private _lastDevices: ListedDevice[] = [];

  constructor(private readonly platform: USB | undefined = globalThis.navigator?.usb) {}

  private get usb() {
    if (!this.platform) throw new Error('WebUSB is not available on this browser.');
    return this.platform;
  }

  async init(debug?: boolean) {
    this.debug = !!debug;
    // The request also fails in a frame that its host doesn't allow USB.
    await this.usb.getDevices();
  }

  watch(onChange: () => void, signal: AbortSignal) {
    for (const event of ['connect', 'disconnect']) this.usb.addEventListener(event, onChange, { signal });
  }

  async requestDevice() {
    await this.usb.requestDevice({ filters: USB_FILTERS });
  }

  async enumerate(): Promise<PluginDevice[]> {
    await this._listDevices();
    return this._lastDevices.map(({ path, debug }) => ({ path, debug }));
  }

  private async _listDevices() {
    const known = (await this.usb.getDevices()).filter(isKnown);
    const readable = known.filter(({ vendorId }) => vendorId !== HID_VENDOR);
    // A device keeps its path while it is plugged in. A path that was just left isn't given out before the next
    // listing: its sessions have to end first, or they would go on with another device.
    const usedPaths = new Set(this._lastDevices.map(({ path }) => path));
    const nextPath = () => {
      let number = 1;
      while (usedPaths.has(`bootloader${number}`)) number++;
      return `bootloader${number}`;
    };
    this._lastDevices = readable.flatMap((device) => {
      const listed = this._lastDevices.find((entry) => entry.device === device);
      if (listed) return listed;
      const path = device.serialNumber || nextPath();
      if (usedPaths.has(path)) return [];
      usedPaths.add(path);
      return { path, device, debug: hasDebugLink(device), claims: new Map() };
    });

    const hasUnreadable = known.length > readable.length;
    if (hasUnreadable === this.unreadableHidDevice) return;
    this.unreadableHidDevice = hasUnreadable;
    this.unreadableHidDeviceChange.emit('change');
  }

  private _findDevice(path: string) {
    const listed = this._lastDevices.find((entry) => entry.path === path);
    if (!listed) throw new SessionLostError('unplugged', INTERRUPTED);
    return listed;
  }

  /** Does something with a device, and tells a pulled cable from other failures. */
  private async attempt<Result>(device: USBDevice, operation: () => Promise<Result>): Promise<Result> {
    try {
      return await operation();
    } catch (error) {
      const { name } = error as Error;
      if (name === 'NetworkError') await sleep(UNPLUG_GRACE);
      const isGone = name === 'NotFoundError' || !(await this.usb.getDevices()).includes(device);
      throw isGone ? new SessionLostError('unplugged', INTERRUPTED) : error;
    }
  }

  async connect(path: string, debug: boolean, first: boolean) {
    for (let attempt = 1; ; attempt++) {
      try {
        return await this._connectIn(this._findDevice(path), debug, first);
      } catch (error) {
        if (error instanceof SessionLostError) throw error;
        if (attempt < CONNECT_ATTEMPTS) await sleep(CONNECT_PAUSE * attempt);
        else {
          await this.disconnect(path, debug, true).catch(() => {});
          throw error;
        }
      }
    }
  }

  private _connectIn({ device, claims }: ListedDevice, debug: boolean, first: boolean) {
    const { interfaceId } = getLink(debug);
    return this.attempt(device, async () => {
      await device.open();
      if (first) {
        await device.selectConfiguration(CONFIGURATION);
        // Some systems can't reset a device, which works all the same.
        await device.reset().catch(() => {});
      }
      await device.claimInterface(interfaceId);
      claims.set(interfaceId, {});
    });
  }

  async disconnect(path: string, debug: boolean, last: boolean) {
    const { device, claims } = this._findDevice(path);
    const { interfaceId } = getLink(debug);
    try {
      if (claims.delete(interfaceId)) await device.releaseInterface(interfaceId);
    } finally {
      if (last && !claims.size) await device.close();
    }
  }

  async send(path: string, chunk: Uint8Array, debug: boolean) {
    const { device } = this._findDevice(path);
    const report = new Uint8Array(REPORT_SIZE);
    report[0] = REPORT_MARK;
    report.set(chunk, 1);
    checkStatus(await this.attempt(device, () => device.transferOut(getLink(debug).endpointId, report)));
  }

  async receive(path: string, debug: boolean) {
    const { device, claims } = this._findDevice(path);
    const { interfaceId, endpointId } = getLink(debug);
    const claim = claims.get(interfaceId);
    while (claim && claims.get(interfaceId) === claim) {
      const result = await this.attempt(device, () => device.transferIn(endpointId, REPORT_SIZE));
      checkStatus(result);
      const { data } = result;
      if (data?.byteLength) {
        if (data.getUint8(0) !== REPORT_MARK)
          throw new Error('The device sent a report of another protocol.');
        return new Uint8Array(data.buffer, data.byteOffset + 1, data.byteLength - 1);
      }
      await sleep(EMPTY_READ_PAUSE);
    }
    throw new Error(INTERRUPTED);
  }
}
