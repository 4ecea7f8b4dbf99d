import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import type { LinkName } from './bus.ts';
import type { Descriptor, DeviceTable } from './DeviceTable.ts';
import { isKnownOrigin, isOwnHost } from './isKnownOrigin.ts';
import { LIST_FIRST } from './Session.ts';

export const VERSION = '2.1.0';

/** A whole firmware image in hexadecimal passes, with room to spare. */
const BODY_LIMIT = 32 * 1024 * 1024;

interface Request {
  link: LinkName;
  args: string[];
  body: string;
  /** Aborted when the client goes away. */
  signal: AbortSignal;
}

/** An operation gives a JSON value, or a frame that is sent as bare hexadecimal text. */
type Operation = (table: DeviceTable, request: Request) => Promise<unknown>;

const operations: Record<string, Operation> = {
  '': async () => ({ version: VERSION, configured: true }),
  enumerate: async (table) => table.list(),
  listen: async (table, { body, signal }) => table.listen(descriptors(body), signal),
  acquire: async (table, { link, args: [path = '', previous = 'null'], signal }) => {
    const session = await table.acquire(link, path, previous === 'null' ? null : previous);
    // A client that is gone by now never learns the id, so nobody would release the device.
    if (signal.aborted) await table.release(link, session);
    return { session };
  },
  release: async (table, { link, args: [id = ''] }) => {
    await table.release(link, id);
    return {};
  },
  call: async (table, { link, args: [id = ''], body, signal }) => {
    const session = table.session(link, id);
    // A client that goes away in the middle of a call will not release the device either.
    const release = () => void table.release(link, id).catch(() => {});
    signal.addEventListener('abort', release);
    try {
      return await session.call(frame(body));
    } finally {
      signal.removeEventListener('abort', release);
    }
  },
  post: async (table, { link, args: [id = ''], body }) => {
    await table.session(link, id).post(frame(body));
    return {};
  },
  read: async (table, { link, args: [id = ''] }) => table.session(link, id).read(),
};

export function createApi(table: DeviceTable, application: string): Server {
  return createServer((request, response) => {
    answer(table, application, request, response).catch(() => response.destroy());
  });
}

async function answer(
  table: DeviceTable,
  application: string,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const { origin } = request.headers;
  if (!isKnownOrigin(origin, application)) return reply(response, 403, { error: 'origin not allowed' });
  if (origin) {
    response.setHeader('Access-Control-Allow-Origin', origin);
    response.setHeader('Vary', 'Origin');
  }
  if (request.method === 'OPTIONS') {
    response.setHeader('Access-Control-Allow-Methods', 'POST');
    response.setHeader('Access-Control-Allow-Headers', 'Content-Type');
    response.setHeader('Access-Control-Allow-Private-Network', 'true');
    return reply(response, 200, {});
  }
  // The application's troubleshooting tips lead here.
  if (request.method === 'GET' && request.url === '/status/') {
    // A site can give its own name this machine's address, and then reads it without an Origin.
    if (!isOwnHost(request.headers.host)) return reply(response, 403, { error: 'host not allowed' });
    response.writeHead(200, { 'Content-Type': 'text/plain', 'Cache-Control': 'no-store' });
    response.end(`Vexlon Bridge ${VERSION} is running.\nConnected devices: ${table.list().length}\n`);
    return;
  }
  if (request.method !== 'POST') return reply(response, 405, { error: 'only POST is served' });

  const [, ...path] = (request.url ?? '/').split('?', 1)[0]!.split('/');
  const link = path[0] === 'debug' ? 'debug' : 'normal';
  const [name = '', ...args] = link === 'debug' ? path.slice(1) : path;
  const operation = Object.hasOwn(operations, name) ? operations[name] : undefined;
  if (!operation) return reply(response, 404, { error: 'unknown path' });

  const gone = new AbortController();
  response.on('close', () => gone.abort(new Error('client gone')));
  try {
    const body = await read(request);
    reply(response, 200, await operation(table, { link, args, body, signal: gone.signal }));
  } catch (error) {
    const { message } = error as Error;
    // The cable may have been pulled a moment ago.
    if (message.endsWith('not found')) await wait(LIST_FIRST);
    reply(response, 400, { error: message });
  }
}

function reply(response: ServerResponse, status: number, result: unknown): void {
  const text = Buffer.isBuffer(result) ? result.toString('hex') : JSON.stringify(result);
  const type = Buffer.isBuffer(result) ? 'text/plain' : 'application/json';
  response.writeHead(status, { 'Content-Type': type, 'Cache-Control': 'no-store' }).end(text);
}

async function read(request: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  let length = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    length += chunk.length;
    if (length > BODY_LIMIT) throw new Error('message too long');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks).toString();
}

function descriptors(body: string): Descriptor[] {
  const list: unknown = JSON.parse(body || '[]');
  const isList = Array.isArray(list) && list.every((item) => typeof item?.path === 'string');
  if (!isList) throw new Error('listen needs the last list');
  return list as Descriptor[];
}

/** A frame: the type id in 2 bytes, the payload's length in 4, the payload. */
function frame(hex: string): Buffer {
  const bytes = Buffer.from(hex, 'hex');
  if (bytes.length * 2 !== hex.length || bytes.length < 6 || bytes.readUInt32BE(2) !== bytes.length - 6) {
    throw new Error('malformed message');
  }
  return bytes;
}
