import { askProgram } from '../askProgram.ts';
import { type StartedProgram, startProgram } from '../startProgram.ts';
import type { DeviceState } from './control.ts';

export interface DeviceOptions {
  port?: number;
  /** The folder that keeps the device; the others below hold for a new one only. */
  state?: string;
  /** It presses its own buttons. */
  auto?: boolean;
  model?: 'ilvar' | 'sorn';
  /** A version such as "2.4.3", or "none". */
  firmware?: string;
  seed?: string;
  pin?: string;
  passphrase?: boolean;
  label?: string;
}

export interface StartedDevice extends StartedProgram {
  state(): Promise<DeviceState>;
  /** Does one thing to the device, such as `control('press')` or `control('type', '1234')`. */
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
    control: (name, body) => askProgram(`${url}/${name}`, { body }),
  };
}
