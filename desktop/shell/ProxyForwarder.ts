import { once } from 'node:events';
import { type AddressInfo, connect, createServer, type Socket } from 'node:net';

/** Where connections go: straight to their host, through a SOCKS proxy, or nowhere. */
export type ProxyRoute = 'direct' | 'blocked' | { host: string; port: number };

const REPLY = { succeeded: 0, unreachable: 4, refused: 5, unsupported: 7 };

/** Such a name means something to Tor only; asking the ordinary DNS for it would tell whom the user speaks with. */
const isOnionName = (host: string) => /\.onion\.?$/i.test(host);

const reply = (code: number) => Buffer.from([5, code, 0, 1, 0, 0, 0, 0, 0, 0]);

const join = (client: Socket, upstream: Socket) => {
  client.pipe(upstream);
  upstream.pipe(client);
};

/** The client gets what is still on its way to it. */
const endTogether = (client: Socket, upstream: Socket) => {
  upstream.on('error', () => {});
  upstream.on('close', () => client.destroySoon());
  client.on('close', () => upstream.destroy());
};

interface ProxyRequest {
  host: string;
  port: number;
  /** How many bytes of the data it takes. */
  length: number;
}

/** The host and port of a SOCKS5 request to connect, or nothing while it is incomplete. */
const parseRequest = (data: Buffer): ProxyRequest | undefined => {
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

/** What a SOCKS5 client says first, and what it hears when nobody wants a password. */
const GREETING = Buffer.from([5, 1, 0]);
const WELCOME = Buffer.from([5, 0]);

/** Takes over a connection to this machine; false leaves it to the forwarder. */
type TakeLocal = (port: number, socket: Socket) => boolean;

/**
 * A SOCKS5 proxy on loopback that the browser is started with, because a running browser takes no other one.
 * With a proxy as the route it hands the request on as it is, so host names are resolved there and not here.
 */
export class ProxyForwarder {
  readonly #server = createServer((socket) => this.#accept(socket));
  readonly #localReady: Promise<void>;
  readonly #takeLocal: TakeLocal;
  readonly #open = new Set<Socket>();
  /** Nothing leaves before someone has said where to. */
  #route: ProxyRoute = 'blocked';

  /** Connections to this machine wait until it is ready, because the first of them loads the page. */
  constructor(localReady: Promise<void> = Promise.resolve(), takeLocal: TakeLocal = () => false) {
    this.#localReady = localReady;
    this.#takeLocal = takeLocal;
  }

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

  #accept(client: Socket): void {
    let data = Buffer.alloc(0);
    let isGreeted = false;
    client.setNoDelay(true);
    client.on('error', () => {});
    const onData = (part: Buffer) => {
      data = Buffer.concat([data, part]);
      if (!isGreeted) {
        const length = 2 + (data[1] ?? 0);
        if (data.length < length) return;
        isGreeted = true;
        data = data.subarray(length);
        client.write(WELCOME);
      }
      const request = parseRequest(data);
      if (!request) return;
      client.off('data', onData);
      client.pause();
      if (data[1] !== 1) client.end(reply(REPLY.unsupported));
      else if (request.host === 'localhost') void this.#connectLocal(client, request, data);
      else this.#connectOut(client, request, data);
    };
    client.on('data', onData);
  }

  async #connectLocal(client: Socket, { host, port, length }: ProxyRequest, data: Buffer): Promise<void> {
    await this.#localReady;
    if (client.destroyed) return;
    if (data.length > length) client.unshift(data.subarray(length));
    if (this.#takeLocal(port, client)) {
      client.write(reply(REPLY.succeeded));
      client.resume();
    } else this.#connectTo(client, { host, port });
  }

  #connectOut(client: Socket, { host, port, length }: ProxyRequest, data: Buffer): void {
    const route = this.#route;
    if (route === 'blocked') {
      client.destroy();
      return;
    }
    this.#open.add(client);
    client.on('close', () => this.#open.delete(client));
    if (route === 'direct') {
      if (isOnionName(host)) {
        client.end(reply(REPLY.unreachable));
        return;
      }
      if (data.length > length) client.unshift(data.subarray(length));
      this.#connectTo(client, { host, port });
      return;
    }
    const upstream = connect(route);
    upstream.on('connect', () => upstream.write(GREETING));
    upstream.once('data', (welcome) => {
      if (!welcome.equals(WELCOME)) {
        client.destroy();
        return;
      }
      upstream.write(data);
      join(client, upstream);
    });
    endTogether(client, upstream);
  }

  #connectTo(client: Socket, address: { host: string; port: number }): void {
    const upstream = connect(address);
    let isConnected = false;
    upstream.on('connect', () => {
      isConnected = true;
      client.write(reply(REPLY.succeeded));
      join(client, upstream);
    });
    upstream.on('error', (error: NodeJS.ErrnoException) => {
      if (!isConnected) client.end(reply(error.code === 'ECONNREFUSED' ? REPLY.refused : REPLY.unreachable));
    });
    client.on('close', () => upstream.destroy());
    upstream.on('close', () => isConnected && client.destroySoon());
  }
}
