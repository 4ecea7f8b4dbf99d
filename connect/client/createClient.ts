import { EventEmitter } from 'eventemitter3';
import { ERRORS, IFRAME, POPUP, RESPONSE_EVENT, TRANSPORT, UI_EVENT } from '../constants/index.ts';
import type { methodClasses } from '../core/methods/index.ts';
import {
  type CallMessage,
  type CommonParams,
  type CoreEventMessage,
  errorMessage,
  METHOD_NAMES,
  type MethodName,
  type Payload,
  type Response,
} from '../message/index.ts';
import { create as createDeferred, type Deferred } from '../utils/deferred.ts';

/** A core that is ready to be told its settings. */
export interface CoreConnection {
  post(message: CoreEventMessage): void;
  close(): void;
}

/** Opens the core's page, or whatever stands for it, and hands over everything that it says from then on. */
export type OpenCore = (
  settings: PageSettings,
  onMessage: (message: CoreEventMessage) => void,
) => Promise<CoreConnection>;

export interface ClientSettings {
  /** Address of the folder with the core's page; ends with "/". */
  connectSrc?: string;
  manifest: { email: string; appUrl: string };
  debug?: boolean;
  popup?: boolean;
  webusb?: boolean;
  transportReconnect?: boolean;
  /** Report the transport's start only when the devices found with it are known. */
  pendingTransportEvent?: boolean;
  lazyLoad?: boolean;
  env?: string;
  timestamp?: number;
  interactionTimeout?: number;
}

/** The settings that are needed to open the core's page. */
type PageSettings = Pick<ClientSettings, 'connectSrc' | 'webusb'>;

type MethodClasses = typeof methodClasses;
type MethodClass<Name> = Name extends keyof MethodClasses ? MethodClasses[Name] : never;

/** The parameters of an API method, with those that every call may carry. */
export type MethodParams<Name extends MethodName> = CommonParams &
  (MethodClass<Name> extends new (message: CallMessage<infer Params>) => unknown ? Params : Payload);

/** What an API method answers with. */
export type MethodResult<Name extends MethodName> =
  MethodClass<Name> extends new (
    // biome-ignore lint/suspicious/noExplicitAny: only the result is looked at
    message: any,
  ) => { run(): Promise<infer Result> }
    ? Result
    : Payload;

/** Where a method answers with a list or with one result, a list is what a list was asked with. */
type ResultFor<Given, Result> = [Exclude<Result, readonly unknown[]>] extends [never]
  ? Result
  : [Given] extends [{ bundle: unknown[] } | { feeLevels: unknown[] }]
    ? Extract<Result, readonly unknown[]>
    : Exclude<Result, readonly unknown[]>;

type Methods = {
  [Name in MethodName]: <Given extends MethodParams<Name>>(
    params?: Given,
  ) => Promise<Response<ResultFor<Given, MethodResult<Name>>>>;
};

/** Any method, for those who choose it by name: what it takes and gives can't be told. */
export type MethodCall = (params?: object) => Promise<Response<Payload>>;

export type Listener = (event: Payload) => unknown;

export interface BrenikConnectClient extends Methods {
  /** Loads the core's code ahead of the next `init`, which tells of a failure. */
  preload(settings: PageSettings): void;
  /** Resolves when the core is up; rejects with an error that has a `code`, or with the core's own text. */
  init(settings: ClientSettings): Promise<void>;
  /**
   * @param event a stream such as "UI_EVENT", whose listeners get {event, type, payload}, or a single type
   * such as "ui-button", whose listeners get the payload after the stream's
   */
  on(event: string, listener: Listener): void;
  off(event: string, listener: Listener): void;
  /** Answers what the core has asked. */
  uiResponse(answer: { type: string; payload?: Payload }): void;
  /** Ends the calls that use a device; they fail with the reason. */
  cancel(reason?: string): void;
  disableWebUSB(): void;
  /** Closes the core. Calls that still run fail, and `init` may follow. */
  dispose(): void;
}

/** The host's side of the core: named methods out, events in. */
export const createClient = (openCore: OpenCore): BrenikConnectClient => {
  const events = new EventEmitter();
  const pending = new Map<number, (response: Response<Payload>) => void>();
  let state: 'closed' | 'opening' | 'open' = 'closed';
  let connection: CoreConnection | undefined;
  let preloaded: Promise<CoreConnection> | undefined;
  let lastId = 0;
  /** The latest start, until it is closed again. */
  let started: Deferred<void> | undefined;

  const onMessage = ({ event, type = '', id, success, payload }: CoreEventMessage) => {
    if (event === RESPONSE_EVENT) {
      const respond = pending.get(id ?? 0);
      pending.delete(id ?? 0);
      respond?.({ id, success, payload } as Response<Payload>);
    } else if (type === IFRAME.LOADED) {
      started?.resolve();
    } else if (type === IFRAME.ERROR) {
      const error = new Error(payload.error);
      started?.reject(error);
      // A preloaded page whose code didn't come would never answer.
      preloaded = preloaded?.then(({ close }) => {
        close();
        throw error;
      });
      preloaded?.catch(() => {});
    } else if (event) {
      events.emit(event, { event, type, payload });
      events.emit(type, payload);
    }
  };

  const dispose = () => {
    state = 'closed';
    connection?.close();
    connection = undefined;
    const error = ERRORS.TypedError('Init_NotInitialized');
    started?.reject(error);
    started = undefined;
    for (const respond of pending.values()) respond(errorMessage(error));
    pending.clear();
  };

  const post = (message: CoreEventMessage) => {
    if (state !== 'open') throw ERRORS.TypedError('Init_NotInitialized');
    connection?.post(message);
  };

  const call = (method: string, params: object = {}) =>
    new Promise<Response<Payload>>((resolve) => {
      const id = ++lastId;
      pending.set(id, resolve);
      try {
        post({ type: IFRAME.CALL, id, payload: { ...params, method } });
      } catch (error) {
        pending.delete(id);
        resolve(errorMessage(error as Error));
      }
    });

  const init = async (settings: ClientSettings) => {
    if (state !== 'closed') throw ERRORS.TypedError('Init_AlreadyInitialized');
    if (!settings?.manifest) throw ERRORS.TypedError('Init_ManifestMissing');
    state = 'opening';
    const start = createDeferred<void>();
    started = start;
    try {
      const opening = preloaded ?? openCore(settings, onMessage);
      preloaded = undefined;
      const opened = await opening;
      if (started === start) {
        connection = opened;
        opened.post({ type: IFRAME.INIT, payload: { settings } });
      } else {
        opened.close();
      }
      await start.promise;
      state = 'open';
    } catch (error) {
      if (started === start) dispose();
      throw error;
    }
  };

  return {
    ...(Object.fromEntries(
      METHOD_NAMES.map((name) => [name, (params?: object) => call(name, params)]),
    ) as unknown as Methods),
    preload: (settings) => {
      preloaded ??= openCore(settings, onMessage);
      preloaded.catch(() => {});
    },
    init,
    dispose,
    on: (event, listener) => {
      events.on(event, listener);
    },
    off: (event, listener) => {
      events.off(event, listener);
    },
    uiResponse: ({ type, payload }) => post({ event: UI_EVENT, type, payload }),
    cancel: (reason) => post({ type: POPUP.CLOSED, payload: reason ? { error: reason } : undefined }),
    disableWebUSB: () => post({ type: TRANSPORT.DISABLE_WEBUSB }),
  };
};
