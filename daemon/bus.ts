/** The two conversations that a device can hold at once. */
export type LinkName = 'normal' | 'debug';

/** What a bus tells the holder of an open link. */
export interface LinkListener {
  message(frame: Buffer): void;
  /** An error in place of a message. */
  failure(error: Error): void;
}

/** An open link to a device; frames are type id, length and payload. */
export interface Link {
  /** `answered` says that the sender waits for the device's answer. */
  send(frame: Buffer, answered: boolean): Promise<void>;
  close(): Promise<void>;
}

/** A device as its bus reports it. */
export interface PluggedDevice {
  path: string;
  vendor: number;
  product: number;
  /** Whether the device has a debug link. */
  debug: boolean;
  open(name: LinkName, listener: LinkListener): Promise<Link>;
}
