import type { DeviceTransport } from '@orvel/transport';
import { EventEmitter } from 'eventemitter3';
import { dispose as disposeBackends } from '../backend/index.ts';
import { CORE_EVENT, DEVICE, ERRORS, IFRAME, POPUP, TRANSPORT, UI } from '../constants/index.ts';
import { type ConnectSettings, DataManager } from '../data/index.ts';
import { DeviceList, type DeviceMessageObject, type TransportSummary } from '../device/index.ts';
import {
  type CallMessage,
  type CoreEventMessage,
  DeviceMessage,
  TransportMessage,
  UiMessage,
} from '../message/index.ts';
import { debug, promiseUtils } from '../utils/index.ts';
import type { AbstractMethod } from './AbstractMethod.ts';
import { Call } from './Call.ts';
import { UiRequests } from './UiRequests.ts';

const RETRY_AFTER_ERROR = 1000;
const RETRY_AFTER_FAILED_SETUP = 3000;

/** The answers of the host, each for whoever waits for it. */
const ANSWERS: string[] = [
  UI.RECEIVE_DEVICE,
  UI.RECEIVE_CONFIRMATION,
  UI.RECEIVE_PERMISSION,
  UI.RECEIVE_PIN,
  UI.RECEIVE_PASSPHRASE,
  UI.INVALID_PASSPHRASE_ACTION,
  UI.RECEIVE_ACCOUNT,
  UI.CHANGE_ACCOUNT,
  UI.RECEIVE_FEE,
  UI.CUSTOM_MESSAGE_RESPONSE,
  UI.RECEIVE_WORD,
  UI.LOGIN_CHALLENGE_RESPONSE,
];

/** All that a host may say which isn't trusted: it must not answer for the user. */
const OPEN_TO_ALL: string[] = [
  IFRAME.CALL,
  POPUP.CLOSED,
  UI.CUSTOM_MESSAGE_RESPONSE,
  UI.LOGIN_CHALLENGE_RESPONSE,
  TRANSPORT.DISABLE_WEBUSB,
];

const log = debug.initLog('Core');

/** Takes the host's calls, runs them on the devices, and answers each of them once. */
export class Core extends EventEmitter<{ [CORE_EVENT]: [message: CoreEventMessage] }> {
  deviceList?: DeviceList;
  readonly ui: UiRequests;
  /** In the order of their arrival; a call leaves with its response. */
  calls: Call[] = [];
  /** The device that the user has chosen for calls that name none. */
  preferredDevice?: DeviceMessageObject;
  private isDisposed = false;

  /** @param createTransports where devices are looked for, when not at the daemon's usual address */
  constructor(
    readonly settings: ConnectSettings,
    private readonly createTransports?: () => DeviceTransport[],
  ) {
    super();
    debug.enableLogByPrefix('Core', settings.debug);
    const seconds = settings.popup ? settings.interactionTimeout : 0;
    this.ui = new UiRequests(this.postMessage, seconds, () => this.cancelCalls('Interaction timeout'));
  }

  postMessage = (message: CoreEventMessage) => {
    this.emit(CORE_EVENT, message);
  };

  /** @param trustedSender the sender is this page itself or a host that the configuration lists */
  handleMessage(message: CoreEventMessage, trustedSender = false) {
    const { type = '', payload } = message;
    log.debug('handle message in core', type, message.id);
    if (!trustedSender && !OPEN_TO_ALL.includes(type)) return;

    if (ANSWERS.includes(type)) this.ui.answer(type, payload);
    else if (type === POPUP.HANDSHAKE) this.ui.openWindow();
    else if (type === POPUP.CLOSED) this.cancelCalls(payload?.error);
    else if (type === TRANSPORT.DISABLE_WEBUSB) void this.restartWithoutWebUsb();
    else if (type === IFRAME.CALL) void this.onCall(message as CallMessage);
  }

  async onCall(message: CallMessage) {
    try {
      await new Call(this, message).run();
    } catch (error) {
      log.error('onCall error', error);
    }
  }

  getCurrentMethod(): AbstractMethod[] {
    return this.calls.map(({ method }) => method);
  }

  getTransportInfo(): TransportSummary {
    return this.deviceList?.getTransportInfo() ?? { type: '', version: '', outdated: true };
  }

  /** Ends the calls that use a device; the others have nothing that a user could cancel. */
  cancelCalls(reason?: string) {
    const error = reason
      ? ERRORS.TypedError('Method_Cancel', reason)
      : ERRORS.TypedError('Method_Interrupted');
    for (const device of this.deviceList?.allDevices() ?? []) {
      device.keepSession = false;
      // Between two calls nobody else gives it back.
      if (!device.isRunning()) void device.release();
    }
    for (const call of this.calls) call.cancel(error);
  }

  /** @param unplugged the report of a device that has just gone */
  private onDeviceListChanged(unplugged?: DeviceMessageObject) {
    const selection = this.ui.findUiPromise(UI.RECEIVE_DEVICE);
    if (selection && this.deviceList) {
      const devices = this.deviceList.asArray();
      const webusb = this.deviceList.transportType() === 'WebUsbPlugin';
      const [device] = devices;
      if (devices.length === 1 && !webusb) this.ui.answer(UI.RECEIVE_DEVICE, { device });
      else this.postMessage(UiMessage(UI.SELECT_DEVICE, { webusb, devices }));
    }
    if (!unplugged) return;
    if (this.preferredDevice?.path === unplugged.path) this.preferredDevice = undefined;
    if (this.ui.endForDevice(unplugged.path)) this.ui.closeWindow();
  }

  /** Starts looking for devices. With `transportReconnect` nobody waits for it, and it goes on for ever. */
  async initTransport() {
    const started = this.createDeviceList();
    if (!this.settings.transportReconnect) await started;
  }

  async createDeviceList(): Promise<void> {
    try {
      const list = new DeviceList(this.createTransports?.());
      this.deviceList = list;
      const firstEvent = list.waitForTransportFirstEvent();
      this.forwardEvents(list);
      await list.init();
      await firstEvent;
    } catch (error) {
      this.deviceList = undefined;
      log.error('initTransport', error);
      this.postMessage(TransportMessage(TRANSPORT.ERROR, { error }));
      if (!this.settings.transportReconnect) throw error;
      void this.retry(RETRY_AFTER_FAILED_SETUP);
    }
  }

  private forwardEvents(list: DeviceList) {
    for (const event of [DEVICE.CONNECT, DEVICE.CONNECT_UNACQUIRED] as const) {
      list.on(event, (device) => {
        this.onDeviceListChanged();
        this.postMessage(DeviceMessage(event, device));
      });
    }
    list.on(DEVICE.DISCONNECT, (device) => {
      this.onDeviceListChanged(device);
      this.postMessage(DeviceMessage(DEVICE.DISCONNECT, device));
    });
    list.on(DEVICE.CHANGED, (device) => this.postMessage(DeviceMessage(DEVICE.CHANGED, device)));
    list.on(TRANSPORT.START, (summary) => this.postMessage(TransportMessage(TRANSPORT.START, summary)));
    list.on(TRANSPORT.ERROR, (error) => {
      log.warn('TRANSPORT ERROR', error);
      list.disconnectDevices();
      list.dispose();
      this.deviceList = undefined;
      this.postMessage(TransportMessage(TRANSPORT.ERROR, { error }));
      if (this.settings.transportReconnect) void this.retry(RETRY_AFTER_ERROR);
    });
  }

  private async retry(pause: number) {
    await promiseUtils.resolveAfter(pause);
    if (!this.isDisposed && !this.deviceList) await this.createDeviceList();
  }

  private async restartWithoutWebUsb() {
    if (this.deviceList?.transportType() !== 'WebUsbPlugin') return;
    this.settings.webusb = false;
    this.deviceList.dispose();
    // The host learns from the transport's events how it ended.
    await this.createDeviceList().catch(() => undefined);
  }

  dispose() {
    this.isDisposed = true;
    disposeBackends();
    this.deviceList?.dispose();
    this.removeAllListeners();
  }
}

/** Loads the configuration and the data that every call rests on, then starts the core. */
export const init = async (settings: ConnectSettings, createTransports?: () => DeviceTransport[]) => {
  try {
    await DataManager.load(settings);
    return new Core(settings, createTransports);
  } catch (error) {
    log.error('init error', error);
    throw error;
  }
};
