import { type StartedProgram, startProgram } from '../startProgram.ts';

interface DaemonOptions {
  port?: number;
  devices?: number[];
  /** More of the daemon's command line. */
  args?: string[];
}

export interface StartedDaemon extends StartedProgram {
  url: string;
}

/** Starts the transport daemon, on a free port unless one is given, for the software devices at these ports. */
export async function startDaemon({ port = 0, devices = [], args = [] }: DaemonOptions = {}) {
  const served = devices.flatMap((device) => ['-e', String(device)]);
  const program = await startProgram(new URL('../../daemon/index.ts', import.meta.url), [
    '--port',
    String(port),
    ...served,
    ...args,
  ]);
  return { ...program, url: `http://127.0.0.1:${program.port}` } satisfies StartedDaemon;
}
