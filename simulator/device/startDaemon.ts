import { type StartedProgram, startProgram } from '../startProgram.ts';

export interface StartedDaemon extends StartedProgram {
  url: string;
}

/** Starts the transport daemon, on a free port unless one is given, for the software devices at these ports. */
export async function startDaemon({ port = 0, devices = [] }: { port?: number; devices?: number[] } = {}) {
  const served = devices.flatMap((device) => ['-e', String(device)]);
  const program = await startProgram(new URL('../../daemon/index.ts', import.meta.url), [
    '--port',
    String(port),
    ...served,
  ]);
  return { ...program, url: `http://127.0.0.1:${program.port}` } satisfies StartedDaemon;
}
