/*
 * Runs an HTTP server on loopback that turns requests from the browser into typed events and
 * answers them with small pages. A request enters at onRequest, which checks its URL, method,
 * route and referer in that order before it calls the route's handler; one that fails a check has
 * its socket destroyed. The handlers read what they need from the query, emit it and end the
 * response. The address can be read only while the server listens, so wait for start before asking
 * for a route's address.
 */
import { EventEmitter } from 'node:events';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { logger } from '../environment.ts';
import { withoutQuery } from '../logging/withoutQuery.ts';
import { DEFAULT_ORIGINS, isOriginAllowed } from './isOriginAllowed.ts';
import { CLOSE_PAGE, renderPostForm, VOUCHER_PAGE } from './pages.ts';

interface ReceiverEvents {
  'server/listening': [address: AddressInfo];
  'server/error': [message: string];
  'oauth/response': [response: { search: string }];
  'buy/redirect': [path: string];
  'sell/redirect': [path: string];
  'spend/message': [message: { data: string; origin: string }];
}

export interface HttpReceiverRoute {
  pathname: string;
  /** Answers the request with a page. */
  handler: (request: IncomingMessage, response: ServerResponse) => void;
  /** Hosts whose pages may call the route, when they aren't the usual ones. */
  origins?: readonly string[];
}

/**
 * The empty entry admits a request that sends no referer; one that names a web page is refused.
 */
const NO_REFERER = [''];
/** A return names the site that it comes from, if that site wants it to. Whoever waits for one knows it by its content. */
const ANY_SITE = ['*'];

/**
 * A request's URL is usually just a path, which can't be parsed without a base. It throws on a
 * malformed one, so onRequest tests that before any handler runs.
 */
const parseUrl = (url = '/') => new URL(url, 'http://127.0.0.1');

/**
 * The order matters, because the constructor throws on text like "pay.example". Parsing isn't
 * enough either: "javascript:alert(1)" is a valid URL, so the protocol is compared too.
 */
const isWebAddress = (address: string) =>
  URL.canParse(address) && ['http:', 'https:'].includes(new URL(address).protocol);

/** Takes what comes back from the system's browser: authorisations of cloud drives and the partners' returns. */
export class HttpReceiver extends EventEmitter<ReceiverEvents> {
  static readonly PORTS = [21335];

  readonly server = createServer((request, response) => this.onRequest(request, response));
  readonly logger = logger;
  readonly routes: HttpReceiverRoute[] = [
    { pathname: '/oauth', handler: this.oauthHandler, origins: ANY_SITE },
    { pathname: '/buy-redirect', handler: this.buyHandler, origins: ANY_SITE },
    { pathname: '/buy-post', handler: this.buyPostSubmitHandler, origins: NO_REFERER },
    { pathname: '/sell-redirect', handler: this.sellHandler, origins: ANY_SITE },
    { pathname: '/spend-iframe', handler: this.spendIframeHandler, origins: NO_REFERER },
    { pathname: '/spend-handle-message', handler: this.spendHandleMessage },
  ];

  getServerAddress(): AddressInfo {
    const address = this.server.address();
    // Node gives null while the server isn't listening, and a string for a pipe; neither has a
    // port.
    if (!address || typeof address === 'string') throw new Error(`Unexpected server address: ${address}`);
    return address;
  }

  /** The full address of a route; nothing for any other path. */
  getRouteAddress(pathname: unknown): string | undefined {
    // Checked before the server's address is read, so an unknown path gives undefined even when
    // the server isn't listening, while a known one throws then.
    if (!this.routes.some((route) => route.pathname === pathname)) return undefined;
    const { address, port } = this.getServerAddress();
    return `http://${address}:${port}${pathname}`;
  }

  start(port = HttpReceiver.PORTS[0]): Promise<AddressInfo> {
    return new Promise((resolve, reject) => {
      // A taken port is reported as an event and not thrown by listen, so the listener has to be
      // there first; it is what rejects the promise, with the code EADDRINUSE for example.
      this.server.on('error', (error: NodeJS.ErrnoException) => {
        this.logger.error('http-receiver', `Start error code: ${error.code}`);
        this.server.close();
        reject(error);
      });
      this.server.listen(port, '127.0.0.1', () => {
        this.logger.info('http-receiver', 'Server started');
        const address = this.getServerAddress();
        this.emit('server/listening', address);
        resolve(address);
      });
    });
  }

  stop(): void {
    this.server.close(() => this.logger.info('http-receiver', 'Server stopped'));
    // Closing the server only stops new connections and waits for the open ones; ending those lets
    // the close callback run without delay.
    this.server.closeAllConnections();
  }

  /** Answers the known routes; whoever isn't meant to call learns nothing, not even that someone listens. */
  onRequest(request: IncomingMessage, response: ServerResponse): void {
    // It doesn't leave onRequest by itself: each caller must return afterwards, or the handler
    // would still run on a destroyed socket.
    const refuse = (...lines: string[]) => {
      this.logger.warn('http-receiver', lines);
      request.socket.destroy();
    };
    // A request target such as "//" has no host and can't be parsed even with the base, so
    // parseUrl below would throw on it.
    if (!request.url || !URL.canParse(request.url, 'http://127.0.0.1')) {
      this.emit('server/error', 'Unexpected incoming message');
      refuse('Unexpected incoming message (no url)');
      return;
    }
    if (request.method !== 'GET') {
      refuse(`Incorrect method used (${request.method})`);
      return;
    }
    const { pathname } = parseUrl(request.url);
    // The comparison is exact and ignores the query: "/oauth?code=1" finds its route, "/oauth/"
    // doesn't.
    const route = this.routes.find((known) => known.pathname === pathname);
    if (!route) {
      refuse(`Route not found for ${pathname}`);
      return;
    }
    const { referer } = request.headers;
    const { origins = DEFAULT_ORIGINS } = route;
    if (!isOriginAllowed(origins, referer)) {
      refuse(
        `Origin rejected for ${pathname}`,
        `- Received: '${withoutQuery(referer ?? '')}'`,
        `- Allowed origins: ${origins.map((entry) => `'${entry}'`).join(', ')}`,
      );
      return;
    }
    this.logger.info('http-receiver', `Handling request for ${pathname}`);
    response.setHeader('Content-Type', 'text/html; charset=UTF-8');
    // The routes hold plain method references. Called as route.handler(...), a method would get
    // the route as its "this" and find no emit there.
    route.handler.call(this, request, response);
  }

  oauthHandler({ url }: IncomingMessage, response: ServerResponse): void {
    const { search } = parseUrl(url);
    // The query is handed on undecoded and with its question mark, as in "?code=abc&state=xyz".
    if (search) this.emit('oauth/response', { search });
    response.end(CLOSE_PAGE);
  }

  buyHandler({ url }: IncomingMessage, response: ServerResponse): void {
    const { searchParams } = parseUrl(url);
    // A repeated parameter is joined rather than cut to its first value: "p=a&p=b" gives "a,b". An
    // empty "p" still emits an empty path; a missing one emits nothing.
    if (searchParams.has('p')) this.emit('buy/redirect', searchParams.getAll('p').join(','));
    response.end(CLOSE_PAGE);
  }

  sellHandler({ url }: IncomingMessage, response: ServerResponse): void {
    const { searchParams } = parseUrl(url);
    if (searchParams.has('p')) this.emit('sell/redirect', searchParams.getAll('p').join(','));
    response.end(CLOSE_PAGE);
  }

  spendIframeHandler(_: IncomingMessage, response: ServerResponse): void {
    // The query isn't read here; the page's own script takes the voucher address from its
    // location.
    response.end(VOUCHER_PAGE);
  }

  spendHandleMessage({ url }: IncomingMessage, response: ServerResponse): void {
    const { searchParams } = parseUrl(url);
    // Emitted even when a parameter is missing, which then arrives as an empty string.
    this.emit('spend/message', {
      data: searchParams.get('data') ?? '',
      origin: searchParams.get('origin') ?? '',
    });
    response.end(CLOSE_PAGE);
  }

  buyPostSubmitHandler({ url }: IncomingMessage, response: ServerResponse): void {
    const { searchParams } = parseUrl(url);
    // A missing target becomes an empty string, which is no web address, so the closing page is
    // sent.
    const target = searchParams.get('a') ?? '';
    if (!isWebAddress(target)) {
      this.logger.warn('http-receiver', 'Form not forwarded: its target is no web address');
      response.end(CLOSE_PAGE);
      return;
    }
    // Drops the target itself and keeps the other pairs in order, repeated names included:
    // "a=X&b=1&b=2" leaves two fields named "b".
    const fields = [...searchParams].filter(([name]) => name !== 'a');
    // Any site can have this form posted anywhere: it must not speak with the receiver's origin.
    response.setHeader('Referrer-Policy', 'no-referrer');
    response.end(renderPostForm(target, fields));
  }
}
