import type { ReceivedMessage } from './lowlevel/protocol/index.ts';
import type { MessageObject } from './MessageObject.ts';

/** One device as a transport reports it. */
export interface DeviceDescriptor {
  /** Identifies the device while it stays connected. */
  path: string;
  /** The session that holds the device's normal link, if any does. */
  session?: string | null;
  /** The same for its debug link. */
  debugSession?: string | null;
  /** The device offers a debug link. */
  debug: boolean;
  product?: unknown;
  vendor?: unknown;
}

export interface AcquireInput {
  path: string;
  /** The session that the caller last saw on the link; null when it was free. */
  previous?: string | null;
}

/** The one way in which the device layer reaches devices. */
export interface DeviceTransport {
  readonly name: string;
  /** Only on a transport that chooses among others: the name of the chosen one. */
  readonly activeName?: string;
  readonly version: string;
  readonly configured: boolean;
  /** The user has to grant access to each device first. */
  readonly requestNeeded: boolean;
  readonly isOutdated?: boolean;
  readonly debug: boolean;

  init(debug?: boolean): Promise<void>;
  /** Takes the protocol's schema, in place of an earlier one. */
  configure(schema: string | object): Promise<void>;
  enumerate(): Promise<DeviceDescriptor[]>;
  /** Waits until the devices differ from the list given. */
  listen(previous?: DeviceDescriptor[]): Promise<DeviceDescriptor[]>;
  acquire(descriptor: AcquireInput, debug: boolean): Promise<string>;
  /** With `onclose` the page is going away: the release is started and not waited for. */
  release(session: string, onclose: boolean, debug: boolean): Promise<void>;
  /** Sends a message and gives the device's answer. */
  call(session: string, name: string, data: MessageObject, debug: boolean): Promise<ReceivedMessage>;
  post(session: string, name: string, data: MessageObject, debug: boolean): Promise<void>;
  read(session: string, debug: boolean): Promise<ReceivedMessage>;
  requestDevice(): Promise<void>;
  setBridgeLatestUrl(url: string): void;
  setBridgeLatestVersion(version: string): void;
  stop(): void;
}
