import { createServer } from 'node:http';
import type { Socket } from 'node:net';
import type { Protocol } from 'devtools-protocol';
import type { DevTools } from './DevTools.ts';

export type Headers = Record<string, string>;

export interface RequestDetails {
  url: string;
  /** "xhr" for what scripts request; the other kinds have the browser's names. */
  resourceType: string;
  /** The answer would take the place of the page that the window shows. */
  isWindow: boolean;
}

/** Nothing leaves the decision to others. */
export type RequestAnswer = { cancel: boolean } | undefined;

export interface PageRequest {
  url: URL;
  /** Asked for by the address of a page or frame, not by one of its parts. */
  isDocument: boolean;
}

export interface PageAnswer {
  status: number;
  headers: Headers;
  body: Buffer;
}

/** Sends a page's requests under another origin; the page reads their answers as if it weren't so. */
export interface OriginRule {
  matches: (url: URL) => boolean;
  /** The page's own origin: what any other page asks for keeps its true one. */
  from: string;
  to: string;
  onChange: (url: string) => void;
  /** The browser has given such a request up without an answer. */
  onFailure?: (url: URL) => void;
}

type PageHandler = (request: PageRequest) => PageAnswer | Promise<PageAnswer>;

const SCRIPT_REQUESTS = ['XHR', 'Fetch', 'EventSource'];

const toEntries = (headers: Headers): Protocol.Fetch.HeaderEntry[] =>
  Object.entries(headers).map(([name, value]) => ({ name, value }));

const findHeader = (headers: Headers, wanted: string): string | undefined =>
  Object.entries(headers).find(([name]) => name.toLowerCase() === wanted.toLowerCase())?.[1];

const setHeader = (headers: Headers, changed: string, value: string): Headers => ({
  ...Object.fromEntries(
    Object.entries(headers).filter(([name]) => name.toLowerCase() !== changed.toLowerCase()),
  ),
  [changed]: value,
});

const DOCUMENT = 'Document';

/**
 * A script whose name has its content's hash. It goes through the browser's cache, because only then does the
 * browser keep its compiled code for the next start.
 */
const isLastingFile = ({ pathname }: URL) => /\/js\/[\w-]+-[\w-]{8}\.js$/.test(pathname);

/**
 * The requests of the window, its frames and their workers. Each one waits until `open` was called, so that every
 * rule stands before the first request leaves. Websocket connections are never seen here.
 */
export class Network {
  /** Asked about each request before it is sent. */
  onBeforeRequest: (details: RequestDetails) => RequestAnswer = () => undefined;
  /** May add to the headers of the pages that are served here; no others show in the window. */
  onHeadersReceived: ((url: string, headers: Headers) => Headers) | undefined;
  /** May name another address that answers a request, unseen by the page. */
  reroute: ((url: URL) => string | undefined) | undefined;
  /** The frame that fills the window. */
  windowFrame: string | undefined;

  readonly #pages = new Map<string, PageHandler>();
  /** The shell's own windows, which show before the rules stand and heed none. */
  readonly #ownPages = new Map<string, PageHandler>();
  readonly #origins: OriginRule[] = [];
  readonly #server = createServer((request, response) => {
    const url = new URL(request.url ?? '/', `http://${request.headers.host}`);
    const isLasting = isLastingFile(url);
    if (!isLasting) this.#decide(url.href, DOCUMENT, false);
    this.#answerPage(url, isLasting ? 'Script' : DOCUMENT).then(
      (answer) => {
        response.writeHead(answer?.status ?? 404, {
          ...answer?.headers,
          ...(isLasting && answer?.status === 200 && { 'Cache-Control': 'max-age=31536000, immutable' }),
          Connection: 'close',
        });
        response.end(answer?.body);
      },
      () => response.destroy(),
    );
  });
  /** The real Origin headers of requests on their way. */
  readonly #replaced = new Map<string, string>();
  /** Done when every rule stands. */
  readonly opened: Promise<void>;
  #open = () => {};
  #devTools: DevTools | undefined;

  constructor() {
    this.opened = new Promise((resolve) => {
      this.#open = resolve;
    });
  }

  open(): void {
    this.#open();
  }

  /**
   * Answers the window's first request, which the browser sends before it lets anyone see its requests: it comes
   * through the proxy, as do the scripts that it caches. False when the port is none that is served here.
   */
  takeConnection(port: number, socket: Socket): boolean {
    if (!this.#pages.has(new URL(`http://localhost:${port}`).origin)) return false;
    this.#server.emit('connection', socket);
    return true;
  }

  /** Answers every request to an origin without a connection. */
  serve(origin: string, handler: PageHandler): void {
    this.#pages.set(origin, handler);
  }

  serveOwn(origin: string, handler: PageHandler): void {
    this.#ownPages.set(origin, handler);
  }

  replaceOrigin(rule: OriginRule): void {
    this.#origins.push(rule);
  }

  attach(devTools: DevTools): void {
    this.#devTools = devTools;
    devTools.on('Fetch.requestPaused', (event) => {
      this.#handle(event).catch(() => {
        // A request must never be left waiting; one whose page is gone needs no answer.
        devTools.tell('Fetch.failRequest', { requestId: event.requestId, errorReason: 'Failed' });
      });
    });
    devTools.tell('Fetch.enable', { patterns: [{ urlPattern: '*' }] });
  }

  async #handle(event: Protocol.Fetch.RequestPausedEvent): Promise<void> {
    const devTools = this.#devTools!;
    const { requestId, request, resourceType } = event;
    const url = new URL(request.url);
    if (event.responseErrorReason) {
      this.#replaced.delete(requestId);
      this.#origins.find(({ matches }) => matches(url))?.onFailure?.(url);
      return devTools.send('Fetch.continueRequest', { requestId });
    }
    if (event.responseStatusCode !== undefined) return this.#passAnswer(event);
    const own = this.#ownPages.get(url.origin);
    if (own) return this.#fulfil(event, await own({ url, isDocument: resourceType === DOCUMENT }));
    await this.opened;

    const isWindow = resourceType === DOCUMENT && event.frameId === this.windowFrame;
    if (this.#decide(request.url, resourceType, isWindow)?.cancel) {
      // An aborted change of pages leaves the old one as it is, where a blocked one shows an error.
      const errorReason = isWindow ? 'Aborted' : 'BlockedByClient';
      await devTools.send('Fetch.failRequest', { requestId, errorReason });
      return;
    }
    if (this.#pages.has(url.origin) && isLastingFile(url))
      return devTools.send('Fetch.continueRequest', { requestId });
    const answer = await this.#answerPage(url, resourceType);
    if (answer) return this.#fulfil(event, answer);

    const origin = findHeader(request.headers, 'Origin');
    const rule = this.#origins.find(({ from, matches }) => (origin ?? from) === from && matches(url));
    if (rule && origin) this.#replaced.set(requestId, origin);
    rule?.onChange(request.url);
    await devTools.send('Fetch.continueRequest', {
      requestId,
      url: this.reroute?.(url),
      ...(rule && { headers: toEntries(setHeader(request.headers, 'Origin', rule.to)) }),
      interceptResponse: rule !== undefined,
    });
  }

  #decide(url: string, resourceType: string, isWindow: boolean): RequestAnswer {
    return this.onBeforeRequest({
      url,
      isWindow,
      resourceType: SCRIPT_REQUESTS.includes(resourceType) ? 'xhr' : resourceType.toLowerCase(),
    });
  }

  async #answerPage(url: URL, resourceType: string): Promise<PageAnswer | undefined> {
    const answer = await this.#pages.get(url.origin)?.({ url, isDocument: resourceType === DOCUMENT });
    return (
      answer && { ...answer, headers: this.onHeadersReceived?.(url.href, answer.headers) ?? answer.headers }
    );
  }

  async #fulfil(
    event: Protocol.Fetch.RequestPausedEvent,
    { status, headers, body }: PageAnswer,
  ): Promise<void> {
    await this.#devTools!.send('Fetch.fulfillRequest', {
      requestId: event.requestId,
      responseCode: status,
      responseHeaders: toEntries(headers),
      body: body.toString('base64'),
    });
  }

  async #passAnswer({
    requestId,
    responseHeaders = [],
    responseStatusCode,
    responseStatusText,
  }: Protocol.Fetch.RequestPausedEvent): Promise<void> {
    const received = Object.fromEntries(responseHeaders.map(({ name, value }) => [name, value]));
    const origin = this.#replaced.get(requestId);
    this.#replaced.delete(requestId);
    const name = 'Access-Control-Allow-Origin';
    const readable = origin && findHeader(received, name) ? setHeader(received, name, origin) : received;
    await this.#devTools!.send('Fetch.continueResponse', {
      requestId,
      responseCode: responseStatusCode,
      responsePhrase: responseStatusText || undefined,
      responseHeaders: toEntries(readable),
    });
  }
}
