import { askProgram } from '../askProgram.ts';
import { type StartedProgram, startProgram } from '../startProgram.ts';
import type { DeviceState } from './control.ts';
import type { Stored } from './storage.ts';

export interface DeviceOptions {
  port?: number;
  /** The folder that keeps the device; the others below hold for a new one only. */
  state?: string;
  /** The device presses its own buttons. */
  auto?: boolean;
  /** Its bootloader has each image's fingerprint compared. */
  fingerprint?: boolean;
  /** Its failures have a code, and no text. */
  terse?: boolean;
  /** Milliseconds that an image takes to install; none, unless a person watches its terminal. */
  uploadTime?: number;
  model?: 'ilvar' | 'sorn';
  /** A version such as "2.4.3", or "none". An Ilvar below 1.10.0 must be replugged after an update; below 1.8.0 it has the oldest bootloader. */
  firmware?: string;
  seed?: string;
  pin?: string;
  passphrase?: boolean;
  /** Its seed was never written down. */
  needsBackup?: boolean;
  label?: string;
}

export interface StartedDevice extends StartedProgram {
  state(): Promise<DeviceState>;
  /** The picture that it keeps, in hexadecimal. */
  homescreen(): Promise<string | null>;
  /** All that it keeps without power, its seed too. */
  kept(): Promise<Stored>;
  /**
   * Does one thing to the device, such as `control('press')` or `control('type', '1234')`. With
   * `control('swap', { seed })` another device is at its cable, and with `control('swap')` the last one is back.
   */
  control(name: string, body?: unknown): Promise<DeviceState>;
}

/** Starts a software device, on free ports unless one is given. */
export async function startDevice({ port = 0, ...options }: DeviceOptions = {}): Promise<StartedDevice> {
  const args = Object.entries(options).flatMap(([name, value]) => {
    if (value === undefined || value === false) return [];
    return value === true ? [`--${name}`] : [`--${name}=${value}`];
  });
  const program = await startProgram(new URL('./index.ts', import.meta.url), [
    '--port',
    String(port),
    ...args,
  ]);
  const url = `http://127.0.0.1:${program.port}`;
  return {
    ...program,
    state: () => askProgram(url),
    homescreen: async () => (await askProgram<{ homescreen: string | null }>(`${url}/homescreen`)).homescreen,
    kept: () => askProgram(`${url}/kept`),
    control: (name, body) => askProgram(`${url}/${name}`, { body }),
  };
}
