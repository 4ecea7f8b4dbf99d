import { parseArgs } from 'node:util';

export interface Options {
  port: number;
  /** The UDP ports of the software devices to serve. */
  devices: number[];
  usb: boolean;
  /** What the application's own pages and main process send as their origin. */
  origin: string;
}

export function readOptions(args: string[]): Options {
  const { values } = parseArgs({
    args,
    options: {
      port: { type: 'string', default: '21325' },
      'software-device': { type: 'string', short: 'e', multiple: true, default: [] },
      'no-usb': { type: 'boolean', default: false },
      origin: { type: 'string', default: 'https://orvel.vexlon.example' },
    },
  });
  return {
    port: readPort('--port', values.port, 0),
    devices: values['software-device'].map((text) => readPort('-e', text, 1)),
    usb: !values['no-usb'],
    origin: values.origin,
  };
}

function readPort(option: string, text: string, lowest: number): number {
  const port = Number(text);
  if (!/^\d+$/.test(text) || port < lowest || port > 65535) {
    throw new Error(`${option} takes a port from ${lowest} to 65535, not "${text}"`);
  }
  return port;
}
