import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** Where connections go: straight to their host, through a SOCKS proxy, or nowhere. */
export type ProxyRoute = 'direct' | 'blocked' | { host: string; port: number };

const REPLY = { succeeded: 0, unreachable: 4, refused: 5, unsupported: 7 };

const reply = (code: number) => Buffer.from([5, code, 0, 1, 0, 0, 0, 0, 0, 0]);

const pipe = (client: Socket, upstream: Socket) => {
  client.pipe(upstream);
  upstream.pipe(client);
};

/** The host and port of a SOCKS5 request to connect, or nothing while it is incomplete. */
const parseRequest = (data: Buffer): { host: string; port: number; length: number } | undefined => {
  const kind = data[3];
  const start = kind === 3 ? 5 : 4;
  const size = kind === 1 ? 4 : kind === 4 ? 16 : data[4];
  if (size === undefined || data.length < start + size + 2) return undefined;
  const address = data.subarray(start, start + size);
  const host =
    kind === 3
      ? address.toString('latin1')
      : kind === 1
        ? address.join('.')
        : (address.toString('hex').match(/..../g) ?? []).join(':');
  return { host, port: data.readUInt16BE(start + size), length: start + size + 2 };
};

/**
 * A SOCKS5 proxy on loopback that the browser is started with, because a running browser takes no other one.
 * With a proxy as the route it passes the bytes on as they are, so host names are resolved there and not here.
 */
export class ProxyForwarder {
  readonly #server = createServer((socket) => this.#accept(socket));
  readonly #open = new Set<Socket>();
  /** Nothing leaves before someone has said where to. */
  #route: ProxyRoute = 'blocked';

  async start(): Promise<number> {
    this.#server.listen(0, '127.0.0.1');
    await once(this.#server, 'listening');
    return (this.#server.address() as AddressInfo).port;
  }

  /** Connections of the old route are dropped: none may outlive the moment when a proxy is switched on. */
  setRoute(route: ProxyRoute): void {
    if (JSON.stringify(route) === JSON.stringify(this.#route)) return;
    this.#route = route;
    for (const socket of this.#open) socket.destroy();
  }

  close(): void {
    this.#server.close();
    for (const socket of this.#open) socket.destroy();
  }

  #track(socket: Socket, other?: Socket): Socket {
    this.#open.add(socket);
    socket.setNoDelay(true);
    socket.on('error', () => {});
    socket.on('close', () => {
      this.#open.delete(socket);
      other?.destroy();
    });
    return socket;
  }

  #accept(client: Socket): void {
    this.#track(client);
    const route = this.#route;
    if (route === 'blocked') client.destroy();
    else if (route === 'direct') this.#serve(client);
    else {
      const upstream = this.#track(connect(route), client);
      client.on('close', () => upstream.destroy());
      pipe(client, upstream);
    }
  }

  #serve(client: Socket): void {
    let data = Buffer.alloc(0);
    let greeted = false;
    const onData = (part: Buffer) => {
      data = Buffer.concat([data, part]);
      if (!greeted) {
        const length = 2 + (data[1] ?? 0);
        if (data.length < length) return;
        greeted = true;
        data = data.subarray(length);
        client.write(Buffer.from([5, 0]));
      }
      const request = parseRequest(data);
      if (!request) return;
      client.off('data', onData);
      if (data[1] !== 1) {
        client.end(reply(REPLY.unsupported));
        return;
      }
      client.pause();
      const upstream = connect({ host: request.host, port: request.port });
      let connected = false;
      upstream.on('connect', () => {
        connected = true;
        client.write(reply(REPLY.succeeded));
        upstream.write(data.subarray(request.length));
        pipe(client, upstream);
      });
      upstream.on('error', (error: NodeJS.ErrnoException) => {
        if (!connected) client.end(reply(error.code === 'ECONNREFUSED' ? REPLY.refused : REPLY.unreachable));
      });
      this.#track(upstream);
      upstream.on('close', () => connected && client.destroy());
      client.on('close', () => upstream.destroy());
    };
    client.on('data', onData);
  }
}
