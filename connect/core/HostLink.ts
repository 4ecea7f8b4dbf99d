import type { DeviceTransport } from '@orvel/transport';
import {
  CORE_EVENT,
  DEVICE_EVENT,
  IFRAME,
  POPUP,
  TRANSPORT_EVENT,
  UI,
  UI_EVENT,
} from '../constants/index.ts';
import { ConnectSettings, DataManager } from '../data/index.ts';
import {
  type CoreEventMessage,
  type Payload,
  parseMessage,
  ResponseMessage,
  UiMessage,
} from '../message/index.ts';
import { browserUtils, debug, networkUtils, storage } from '../utils/index.ts';
import type { StoredPermission } from './AbstractMethod.ts';
import { type Core, init } from './Core.ts';

/** The surroundings of the core: a page in its host's page, or a test. */
export interface CorePage {
  /** The core's own origin. */
  origin: string;
  referrer: string;
  postToHost(message: CoreEventMessage, targetOrigin: string): void;
  /** Where devices are looked for, when not at the daemon's usual address. */
  createTransports?: () => DeviceTransport[];
}

export interface IncomingMessage {
  data: Payload;
  origin: string;
  ports?: readonly MessagePort[];
}

/** UI events that the host gets also when a popup shows the others. */
const FOR_THE_HOST: string[] = [
  IFRAME.LOADED,
  IFRAME.ERROR,
  POPUP.CANCEL_POPUP_REQUEST,
  UI.CLOSE_UI_WINDOW,
  UI.CUSTOM_MESSAGE_REQUEST,
  UI.LOGIN_CHALLENGE_REQUEST,
  UI.BUNDLE_PROGRESS,
  UI.ADDRESS_VALIDATION,
];

const log = debug.initLog('IFrame');

const isPopupBoundUiEvent = ({ event, type = '' }: CoreEventMessage) =>
  event === UI_EVENT && !FOR_THE_HOST.includes(type);

const isSameOrigin = (a: string, b: string) => {
  const origin = networkUtils.getOrigin(a);
  return origin !== 'unknown' && origin === networkUtils.getOrigin(b);
};

/** What passes here holds keys and passphrases: the log gets none of it. */
const describe = ({ type, id, payload }: CoreEventMessage) => ({
  type,
  id,
  path: payload?.device?.path ?? payload?.path,
});

/** Starts the core for its host, and decides what each may hear of the other. */
export class HostLink {
  private core?: Core;
  private popupPort?: MessagePort | BroadcastChannel;
  private isStarted = false;

  constructor(private readonly page: CorePage) {}

  onMessage({ data, origin, ports }: IncomingMessage) {
    if (!data) return;
    log.debug('onMessage', describe(data));
    if (data.type === IFRAME.INIT) {
      void this.initIframe(data.payload ?? {}, origin);
      return;
    }
    if (!this.core && data.type === IFRAME.CALL) {
      this.refuse(data, 'Core not initialized yet!');
      return;
    }

    const isOwn = origin === this.page.origin;
    if (data.type === POPUP.HANDSHAKE && isOwn && !this.connectPopup(data, ports)) return;
    if (data.type === POPUP.CLOSED && this.popupPort instanceof MessagePort) this.popupPort = undefined;

    const isTrusted = isOwn || DataManager.isWhitelisted(origin) !== undefined;
    const isHost = isSameOrigin(origin, DataManager.getSettings('origin') ?? '');
    if (isTrusted || isHost || isSameOrigin(origin, this.page.referrer)) {
      this.core?.handleMessage(parseMessage(data), isTrusted);
    }
  }

  private refuse(data: Payload, error: string) {
    const id = typeof data.id === 'number' ? data.id : 0;
    this.postToHost(ResponseMessage(id, false, { error }));
    this.postToHost(UiMessage(POPUP.CANCEL_POPUP_REQUEST));
  }

  /** @returns whether the popup can show something now */
  private connectPopup(data: Payload, ports?: readonly MessagePort[]): boolean {
    if (!this.popupPort || this.popupPort instanceof MessagePort) {
      if (!ports?.[0]) {
        this.refuse(data, 'POPUP.HANDSHAKE: popupMessagePort not found');
        return false;
      }
      this.popupPort = ports[0];
    }
    if (!this.core) {
      this.refuse(data, 'POPUP.HANDSHAKE: Core not initialized');
      return false;
    }
    this.postToHost(
      UiMessage(POPUP.HANDSHAKE, {
        settings: DataManager.getSettings(),
        transport: this.core.getTransportInfo(),
        method: this.core.getCurrentMethod()[0]?.info ?? null,
      }),
    );
    return true;
  }

  /** Only the first message counts: a page whose start has failed has to be loaded again. */
  private async initIframe(payload: Payload, origin: string) {
    if (this.isStarted) return;
    this.isStarted = true;
    try {
      // Such a page could be anyone's, and would have to be believed who it is.
      if (!origin || origin === 'null') throw new Error('The host page has no origin of its own');
      const settings = ConnectSettings.parse({ ...payload.settings, extension: payload.extension });
      settings.origin = origin;
      if (settings.popup) this.openBroadcastChannel(settings);
      debug.enableLogByPrefix('IFrame', settings.debug);

      const core = await init(settings, this.page.createTransports);
      core.on(CORE_EVENT, (message) => this.postToHost(message));
      this.core = core;
      await core.initTransport();
      this.postToHost(UiMessage(IFRAME.LOADED, { useBroadcastChannel: Boolean(this.popupPort) }));
    } catch (error) {
      this.postToHost(UiMessage(IFRAME.ERROR, { error }));
    }
  }

  private openBroadcastChannel({ env, timestamp }: ConnectSettings) {
    try {
      const channel = new BroadcastChannel(`${env}-${timestamp}`);
      // Only pages of our own origin hear the channel.
      channel.onmessage = ({ data }) => this.onMessage({ data, origin: this.page.origin });
      this.popupPort = channel;
    } catch {
      // The popup brings a port of its own.
    }
  }

  /** The only way out for every message of the core. */
  private postToHost(message: CoreEventMessage) {
    log.debug('postMessage', describe(message));
    const { popup, trustedHost, origin } = DataManager.getSettings() ?? {};
    const { event, type } = message;

    if (!popup) {
      if (type === UI.REQUEST_UI_WINDOW) {
        // The host's page is the window, and it is there.
        this.core?.handleMessage({ event: UI_EVENT, type: POPUP.HANDSHAKE }, true);
        return;
      }
      if (type === POPUP.CANCEL_POPUP_REQUEST) return;
    }
    if (event === TRANSPORT_EVENT) {
      if (!trustedHost) return;
      message.payload.bridge = browserUtils.suggestBridgeInstaller();
      message.payload.udev = browserUtils.suggestUdevInstaller();
    }
    if (event === DEVICE_EVENT && !trustedHost && !hasReadPermission(message)) return;

    if (popup && isPopupBoundUiEvent(message)) this.popupPort?.postMessage(message);
    else this.page.postToHost(message, origin && !origin.includes('file://') ? origin : '*');
  }

  dispose() {
    this.core?.dispose();
    if (this.popupPort instanceof BroadcastChannel) this.popupPort.close();
  }
}

/** Whether the user has let the host see this device. */
const hasReadPermission = ({ payload }: CoreEventMessage) => {
  if (!payload?.features) return false;
  const list = storage.load(storage.PERMISSIONS_KEY) ?? storage.load(storage.PERMISSIONS_KEY, true);
  const origin = DataManager.getSettings('origin');
  return (
    Array.isArray(list) &&
    list.some(
      (grant: StoredPermission) =>
        grant.origin === origin && grant.type === 'read' && grant.device === payload.features.device_id,
    )
  );
};
