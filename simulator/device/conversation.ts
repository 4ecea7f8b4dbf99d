/** A message of the device protocol: its name in the schema and its fields, bytes as Uint8Array, enums by name. */
export interface DeviceMessage {
  type: string;
  // biome-ignore lint/suspicious/noExplicitAny: the fields of a message are known only by its schema
  message: Record<string, any>;
}

export type Cheat = 'output' | 'input' | 'key';

/** What a method sees of the device while it answers one request of the host. */
export interface Conversation {
  model: 'ilvar' | 'sorn';
  firmware: readonly [number, number, number];
  /** The wallet's 64-byte seed under the session's passphrase; asks for PIN and passphrase first, when needed. */
  seed(): Promise<Uint8Array>;
  /** Shows the lines and waits for the person's press; a refusal ends the conversation. */
  confirm(code: string, ...lines: string[]): Promise<void>;
  /** Sends a message and gives the host's next one; `Cancel` and any type but the expected one end the conversation. */
  ask(type: string, message: DeviceMessage['message'], ...expected: string[]): Promise<DeviceMessage>;
  /** The cheat that the control port has armed; taking it disarms it. */
  takeCheat(): Cheat | undefined;
  /** Ends the conversation with a `Failure` of this code ("Failure_DataError", …) and text. */
  fail(code: string, text: string): never;
}

/** A method of the device: the request in, the last reply out. */
export type Method = (device: Conversation, request: DeviceMessage['message']) => Promise<DeviceMessage>;
