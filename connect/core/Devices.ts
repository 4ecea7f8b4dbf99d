import type { DeviceTransport } from '@orvel/transport';
import { DEVICE, TRANSPORT, UI } from '../constants/index.ts';
import { type ConnectSettings, DataManager } from '../data/index.ts';
import { type Device, DeviceList, type DeviceMessageObject, type TransportSummary } from '../device/index.ts';
import { type CoreEventMessage, DeviceMessage, TransportMessage, UiMessage } from '../message/index.ts';
import { debug, promiseUtils } from '../utils/index.ts';
import type { UiRequests } from './UiRequests.ts';

const RETRY_AFTER_ERROR = 1000;
const RETRY_AFTER_FAILED_SETUP = 3000;

const log = debug.initLog('Devices');

/** The devices of the core: the list that finds them, renewed when its transport fails, and the user's choice. */
export class Devices {
  /** Absent until a transport is there, and again when it has failed. */
  list?: DeviceList;
  /** The device that the user has chosen for calls that name none. */
  preferred?: DeviceMessageObject;
  private isDisposed = false;

  /** @param createTransports where devices are looked for, when not at the daemon's usual address */
  constructor(
    private readonly settings: ConnectSettings,
    private readonly ui: UiRequests,
    private readonly post: (message: CoreEventMessage) => void,
    private readonly createTransports?: () => DeviceTransport[],
  ) {
    debug.enableLogByPrefix('Devices', settings.debug);
  }

  getTransportInfo(): TransportSummary {
    return this.list?.getTransportInfo() ?? { type: '', version: '', outdated: true };
  }

  /** What is plugged in at the same place since may be another device. */
  has(device: Device) {
    return this.list?.getDevice(device.getDevicePath()) === device;
  }

  async createList(): Promise<void> {
    try {
      const list = new DeviceList(this.createTransports?.());
      this.list = list;
      const firstEvent = list.waitForTransportFirstEvent();
      this.forwardEvents(list);
      await list.init();
      await firstEvent;
    } catch (error) {
      this.list = undefined;
      log.error('createList', error);
      this.post(TransportMessage(TRANSPORT.ERROR, { error }));
      if (!this.settings.transportReconnect) throw error;
      void this.retry(RETRY_AFTER_FAILED_SETUP);
    }
  }

  private forwardEvents(list: DeviceList) {
    for (const event of [DEVICE.CONNECT, DEVICE.CONNECT_UNACQUIRED] as const) {
      list.on(event, (device) => {
        this.updateSelection();
        this.post(DeviceMessage(event, device));
        DataManager.complete(() => this.reportIdle());
      });
    }
    list.on(DEVICE.DISCONNECT, (device) => {
      this.updateSelection();
      this.forget(device);
      this.post(DeviceMessage(DEVICE.DISCONNECT, device));
    });
    list.on(DEVICE.CHANGED, (device) => this.post(DeviceMessage(DEVICE.CHANGED, device)));
    list.on(TRANSPORT.START, (summary) => this.post(TransportMessage(TRANSPORT.START, summary)));
    list.on(TRANSPORT.ERROR, (error) => {
      log.warn('TRANSPORT ERROR', error);
      list.disconnectDevices();
      list.dispose();
      this.list = undefined;
      this.post(TransportMessage(TRANSPORT.ERROR, { error }));
      if (this.settings.transportReconnect) void this.retry(RETRY_AFTER_ERROR);
    });
  }

  /** New lists of the makers may change the records of all devices. A busy one is reported when its run ends. */
  private reportIdle() {
    for (const device of this.list?.allDevices() ?? [])
      if (device.features && !device.isRunning())
        this.post(DeviceMessage(DEVICE.CHANGED, device.toMessageObject()));
  }

  /** Who is choosing a device sees those that are there now; the only one is taken at once. */
  private updateSelection() {
    if (!this.list || !this.ui.findUiPromise(UI.RECEIVE_DEVICE)) return;
    const devices = this.list.asArray();
    const webusb = this.list.transportType() === 'WebUsbPlugin';
    const [device] = devices;
    if (devices.length === 1 && !webusb) this.ui.answer(UI.RECEIVE_DEVICE, { device });
    else this.post(UiMessage(UI.SELECT_DEVICE, { webusb, devices }));
  }

  private forget({ path }: DeviceMessageObject) {
    if (this.preferred?.path === path) this.preferred = undefined;
    if (this.ui.endForDevice(path)) this.ui.closeWindow();
  }

  private async retry(pause: number) {
    await promiseUtils.resolveAfter(pause);
    if (!this.isDisposed && !this.list) await this.createList();
  }

  async restartWithoutWebUsb() {
    if (this.list?.transportType() !== 'WebUsbPlugin') return;
    this.settings.webusb = false;
    // The daemon has other paths for them.
    this.list.disconnectDevices();
    this.list.dispose();
    // The host learns from the transport's events how it ended.
    await this.createList().catch(() => undefined);
  }

  /** Gives back what was kept for later calls. */
  endKeptSessions() {
    for (const device of this.list?.allDevices() ?? []) {
      device.keepSession = false;
      // Between two calls nobody else gives it back.
      if (!device.isRunning()) void device.release();
    }
  }

  dispose() {
    this.isDisposed = true;
    this.list?.dispose();
  }
}
