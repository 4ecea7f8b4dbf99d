import { createServer, type IncomingMessage, type Server } from 'node:http';
import type { Device } from './Device.ts';
import type { Act, Clues } from './Person.ts';
import { createDevice, type Description } from './readOptions.ts';

/** The state of the device as tests and people read it. */
export interface DeviceState extends Clues {
  plugged: boolean;
  waits: Act | null;
  screen: string[];
}

const stateOf = (device: Device): DeviceState => ({
  plugged: device.plugged,
  waits: device.person.waits,
  screen: device.screen,
  ...device.person.clues,
});

type Command = (device: Device, value: unknown) => void;

const commands: Record<string, Command> = {
  press: ({ person }) => person.press(),
  refuse: ({ person }) => person.refuse(),
  type: ({ person }, text) => person.type(expect(text, typeof text === 'string')),
  unplug: (device) => device.unplug(),
  plug: (device, mode) =>
    device.plug(expect(mode, mode === undefined || mode === 'bootloader') === 'bootloader'),
  swap: (device, other) => {
    if (other === undefined) device.swap();
    else device.swap(createDevice(expect(other as Description, typeof other === 'object' && other !== null)));
  },
  hold: (device, held) => device.hold(expect(held, typeof held === 'boolean')),
  /** At once, or just before it reads the next message of this type. */
  lock: (device, type) => {
    if (type === undefined) device.lock();
    else device.armed.lock = expect(type, typeof type === 'string');
  },
  delay: ({ armed }, delay) => {
    armed.delay = expect(delay, Number.isSafeInteger(delay) && (delay as number) >= 0);
  },
  fail: ({ armed }, text) => {
    armed.fail = expect(text, typeof text === 'string');
  },
  refuseImage: ({ armed }) => {
    armed.refuseImage = true;
  },
  cheat: ({ armed }, cheat) => {
    armed.cheat = expect(cheat, ['output', 'input', 'key'].includes(cheat as string));
  },
};

function expect<T>(value: unknown, fits: boolean): T {
  if (!fits) throw new Error(`the value ${JSON.stringify(value)} makes no sense here`);
  return value as T;
}

/**
 * The control port: `GET /` gives the state, `POST /NAME` does one thing, `GET /agreed` tells whether
 * the last question was answered with a press, `GET /homescreen` gives the picture that is kept, and `GET /kept` all.
 */
export const createControl = (device: Device): Server =>
  createServer((request, response) => {
    answer(device, request).then(
      ([status, result]) => {
        response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(result));
      },
      () => response.destroy(),
    );
  });

async function answer(device: Device, request: IncomingMessage): Promise<[status: number, result: unknown]> {
  // Web pages have no business here.
  if (request.headers.origin) return [403, { error: 'only programs are served' }];
  const name = (request.url ?? '/').slice(1);
  if (request.method === 'GET' && name === '') return [200, stateOf(device)];
  if (request.method === 'GET' && name === 'agreed') return [200, device.person.hasAgreed];
  if (request.method === 'GET' && name === 'homescreen')
    return [200, { homescreen: device.stored.homescreen }];
  if (request.method === 'GET' && name === 'kept') return [200, device.stored];
  if (request.method !== 'POST' || !Object.hasOwn(commands, name)) return [404, { error: 'unknown command' }];
  let body = '';
  for await (const chunk of request) body += chunk;
  try {
    commands[name]!(device, body ? JSON.parse(body) : undefined);
  } catch (error) {
    return [409, { error: (error as Error).message }];
  }
  // The device goes on first, so that the answer shows what follows.
  await new Promise((resolve) => setImmediate(resolve));
  return [200, stateOf(device)];
}
