import {
  BLOCKCHAIN_EVENT,
  DEVICE_EVENT,
  RESPONSE_EVENT,
  TRANSPORT_EVENT,
  UI_EVENT,
} from '../constants/index.ts';

export { METHOD_NAMES, type MethodName } from './methodNames.ts';

// biome-ignore lint/suspicious/noExplicitAny: what crosses between two pages is only as good as its reader
export type Payload = any;

/** The envelope of every message between the host page and the core. */
export interface CoreEventMessage {
  event?: string;
  type?: string;
  payload?: Payload;
  /** Set by the host on a call and copied into the call's response. */
  id?: number;
  /** Only on responses. */
  success?: boolean;
}

/** Which device and wallet a call is for, and how its session is treated. */
export interface CommonParams {
  device?: {
    path?: string;
    /** One number per wallet that the host uses with this device. */
    instance?: number;
    /** The wallet that the call expects; a field without value asks to forget the known one. */
    state?: string | null;
  };
  keepSession?: boolean;
  skipFinalReload?: boolean;
  /** Ends a call that still runs on the device, in place of failing. */
  override?: boolean;
  useEmptyPassphrase?: boolean;
  allowSeedlessDevice?: boolean;
  useCardanoDerivation?: boolean;
}

export interface CallMessage<Params = Payload> {
  id?: number;
  payload: CommonParams & { method: string } & Params;
}

export interface Success<Result> {
  id?: number;
  success: true;
  payload: Result;
}

export interface Unsuccessful {
  id?: number;
  success: false;
  payload: {
    error: string;
    code?: string;
    /** A transaction that was signed, but whose broadcast failed. */
    signed?: { serializedTx: string; signatures: string[] };
  };
}

export type Response<Result> = Success<Result> | Unsuccessful;

/** Some code rejects with a bare text, or with nothing at all. */
type Failure =
  { message?: string; code?: unknown; signed?: Unsuccessful['payload']['signed'] } | string | undefined;

/** Never empty: a host may tell a failure by its text. */
const errorText = (error: Failure) =>
  (typeof error === 'string' ? error : error?.message || String(error?.code ?? '')) || 'Unknown error';

const failurePayload = (error: Failure) => {
  const { code, signed } = (typeof error === 'object' && error) || {};
  // The platform's own errors have numbers, which mean nothing here.
  return {
    error: errorText(error),
    ...(typeof code === 'string' ? { code } : {}),
    ...(signed && { signed }),
  };
};

/** Errors travel as their text. */
const withErrorText = (payload: Payload) =>
  payload?.error ? { ...payload, error: errorText(payload.error) } : payload;

export const UiMessage = (type: string, payload?: unknown): CoreEventMessage => ({
  event: UI_EVENT,
  type,
  payload: withErrorText(payload),
});

export const DeviceMessage = (type: string, payload: unknown): CoreEventMessage => ({
  event: DEVICE_EVENT,
  type,
  payload,
});

export const TransportMessage = (type: string, payload: Payload): CoreEventMessage => ({
  event: TRANSPORT_EVENT,
  type,
  payload: withErrorText(payload),
});

export const BlockchainMessage = (type: string, payload: unknown): CoreEventMessage => ({
  event: BLOCKCHAIN_EVENT,
  type,
  payload: withErrorText(payload),
});

export const ResponseMessage = (id: number, success: boolean, payload?: Payload): CoreEventMessage => ({
  event: RESPONSE_EVENT,
  type: RESPONSE_EVENT,
  id,
  success,
  payload: success ? payload : failurePayload(payload.error),
});

/** Takes from a foreign message only what the core reads, and only in the types that it expects. */
export const parseMessage = (raw: Record<string, Payload>): CoreEventMessage => {
  const message: CoreEventMessage = { event: raw.event, type: raw.type, payload: raw.payload };
  if (typeof raw.id === 'number') message.id = raw.id;
  if (typeof raw.success === 'boolean') message.success = raw.success;
  return message;
};

export const errorMessage = (error: Failure): Unsuccessful => ({
  success: false,
  payload: failurePayload(error),
});
