export interface PluginDevice {
  path: string;
  /** Whether the device has a debug link. */
  debug: boolean;
}

/** Moves chunks to and from devices; it knows neither messages nor sessions. `debug` picks the debug link. */
export interface LowlevelPlugin {
  readonly name: string;
  readonly version: string;
  readonly debug: boolean;
  readonly allowsWriteAndEnumerate: boolean;
  readonly requestNeeded: boolean;

  init(debug?: boolean): Promise<void>;
  enumerate(): Promise<PluginDevice[]>;
  /** Tells when a device comes or goes, until the signal is aborted. */
  watch(onChange: () => void, signal: AbortSignal): void;
  send(path: string, chunk: Uint8Array, debug: boolean): Promise<void>;
  receive(path: string, debug: boolean): Promise<Uint8Array>;
  /** @param first the device's other link is free */
  connect(path: string, debug: boolean, first: boolean): Promise<void>;
  /** @param last the device's other link is free */
  disconnect(path: string, debug: boolean, last: boolean): Promise<void>;
  requestDevice(): Promise<void>;
}
