import dns from 'node:dns';
import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Server, type Socket } from 'node:net';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ProxyForwarder } from './ProxyForwarder.ts';

let forwarder: ProxyForwarder;
let port: number;
let servers: Server[];

const listen = async (onConnection: (socket: Socket) => void) => {
  const server = createServer((socket) => {
    socket.on('error', () => {});
    onConnection(socket);
  }).listen(0, '127.0.0.1');
  servers.push(server);
  await once(server, 'listening');
  return (server.address() as AddressInfo).port;
};

/** Asks for a connection as the browser does and sends a text along. */
const request = async (host: string, target: number, text: string) => {
  const socket = connect(port, '127.0.0.1');
  socket.on('error', () => {});
  const address = Buffer.concat([Buffer.from([3, host.length]), Buffer.from(host)]);
  socket.write(Buffer.from([5, 1, 0]));
  socket.write(Buffer.concat([Buffer.from([5, 1, 0]), address, Buffer.from([target >> 8, target & 255])]));
  if (text) socket.write(text);
  return socket;
};

/** What arrives until the given end, or until the connection closes. */
const readUntil = (socket: Socket, end: string) =>
  new Promise<Buffer>((resolve) => {
    let data = Buffer.alloc(0);
    socket.on('close', () => resolve(data));
    socket.on('data', (part) => {
      data = Buffer.concat([data, part]);
      if (data.includes(end)) resolve(data);
    });
  });

beforeEach(async () => {
  servers = [];
  forwarder = new ProxyForwarder();
  port = await forwarder.start();
});

afterEach(() => {
  forwarder.close();
  for (const server of servers) server.close();
});

test('connects directly, and says why it cannot', async () => {
  const echo = await listen((socket) => socket.pipe(socket));
  forwarder.setRoute('direct');
  const answer = await readUntil(await request('localhost', echo, 'hello'), 'hello');
  expect([...answer.subarray(0, 4)]).toEqual([5, 0, 5, 0]);
  const closed = await listen(() => {});
  servers.at(-1)?.close();
  const refusal = await readUntil(await request('127.0.0.1', closed, ''), '-');
  expect(refusal[3]).toBe(5);
});

test('hands host names to the proxy unresolved', async () => {
  let seen = '';
  const proxy = await listen((socket) => {
    socket.on('data', (data) => {
      if (!seen) socket.write(Buffer.from([5, 0]));
      seen += data.toString('latin1');
      if (seen.includes('hello')) socket.end('done');
    });
  });
  forwarder.setRoute({ host: '127.0.0.1', port: proxy });
  await readUntil(await request('hidden.onion', 443, 'hello'), 'done');
  expect(seen).toContain('hidden.onion');
});

test.each(['hidden.onion', 'a.HIDDEN.onion.'])('looks up %s nowhere without a proxy', async (host) => {
  const lookup = vi.spyOn(dns, 'lookup');
  onTestFinished(() => lookup.mockRestore());
  forwarder.setRoute('direct');
  const refusal = await readUntil(await request(host, 80, ''), '-');
  expect([...refusal.subarray(0, 4)]).toEqual([5, 0, 5, 4]);
  expect(lookup).not.toHaveBeenCalled();
});

test('lets nothing out before it has a route, nor after it lost it', async () => {
  let connections = 0;
  const echo = await listen((socket) => {
    connections += 1;
    socket.pipe(socket);
  });
  const refused = await readUntil(await request('127.0.0.1', echo, 'hello'), 'hello');
  expect([...refused]).toEqual([5, 0]);
  forwarder.setRoute('direct');
  const socket = await request('127.0.0.1', echo, 'hello');
  await readUntil(socket, 'hello');
  forwarder.setRoute('blocked');
  await once(socket.resume(), 'close');
  expect(connections).toBe(1);
});

test('delivers an answer whole though its sender has already closed', async () => {
  let size = 0;
  const sender = await listen((socket) => socket.end(Buffer.alloc(size)));
  forwarder.setRoute('direct');
  // Around what the system keeps for a reader that pauses, the answer's end waits in the forwarder.
  for (size = 3_900_000; size < 4_050_000; size += 8_000) {
    const socket = await request('127.0.0.1', sender, '');
    await new Promise((resolve) => setTimeout(resolve, 15));
    let received = 0;
    for await (const part of socket) received += part.length;
    expect(received).toBe(size + 12);
  }
});
