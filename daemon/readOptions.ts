import { parseArgs } from 'node:util';

export interface Options {
  port: number;
  /** The UDP ports of the software devices to serve. */
  devices: number[];
}

export function readOptions(args: string[]): Options {
  const { values } = parseArgs({
    args,
    options: {
      port: { type: 'string', default: '21325' },
      'software-device': { type: 'string', short: 'e', multiple: true, default: [] },
    },
  });
  return {
    port: readPort('--port', values.port, 0),
    devices: values['software-device'].map((text) => readPort('-e', text, 1)),
  };
}

function readPort(option: string, text: string, lowest: number): number {
  const port = Number(text);
  if (!/^\d+$/.test(text) || port < lowest || port > 65535) {
    throw new Error(`${option} takes a port from ${lowest} to 65535, not "${text}"`);
  }
  return port;
}
