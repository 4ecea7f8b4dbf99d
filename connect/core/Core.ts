import type { DeviceTransport } from '@orvel/transport';
import { EventEmitter } from 'eventemitter3';
import { dispose as disposeBackends } from '../backend/index.ts';
import { CORE_EVENT, ERRORS, IFRAME, POPUP, TRANSPORT, UI } from '../constants/index.ts';
import { type ConnectSettings, DataManager } from '../data/index.ts';
import type { TransportSummary } from '../device/index.ts';
import type { CallMessage, CoreEventMessage } from '../message/index.ts';
import { debug } from '../utils/index.ts';
import type { AbstractMethod } from './AbstractMethod.ts';
import { Call } from './Call.ts';
import { Devices } from './Devices.ts';
import { UiRequests } from './UiRequests.ts';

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
  readonly ui: UiRequests;
  readonly devices: Devices;
  /** In the order of their arrival; a call leaves with its response. */
  readonly calls = new Set<Call>();

  /** @param createTransports where devices are looked for, when not at the daemon's usual address */
  constructor(
    readonly settings: ConnectSettings,
    createTransports?: () => DeviceTransport[],
  ) {
    super();
    debug.enableLogByPrefix('Core', settings.debug);
    const seconds = settings.popup ? settings.interactionTimeout : 0;
    this.ui = new UiRequests(this.postMessage, seconds, () => this.cancelCalls('Interaction timeout'));
    this.devices = new Devices(settings, this.ui, this.postMessage, createTransports);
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
    else if (type === TRANSPORT.DISABLE_WEBUSB) void this.devices.restartWithoutWebUsb();
    else if (type === IFRAME.CALL) void this.onCall(message as CallMessage);
  }

  async onCall(message: CallMessage) {
    try {
      await new Call(message, this).run();
    } catch (error) {
      log.error('onCall error', error);
    }
  }

  getCurrentMethod(): AbstractMethod[] {
    return [...this.calls].map(({ method }) => method);
  }

  getTransportInfo(): TransportSummary {
    return this.devices.getTransportInfo();
  }

  /** Ends the calls that use a device; the others have nothing that a user could cancel. */
  cancelCalls(reason?: string) {
    const error = reason
      ? ERRORS.TypedError('Method_Cancel', reason)
      : ERRORS.TypedError('Method_Interrupted');
    this.devices.endKeptSessions();
    for (const call of this.calls) call.cancel(error);
  }

  /** Starts looking for devices. With `transportReconnect` nobody waits for it, and it goes on for ever. */
  async initTransport() {
    const started = this.devices.createList();
    if (!this.settings.transportReconnect) await started;
  }

  dispose() {
    disposeBackends();
    this.devices.dispose();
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
