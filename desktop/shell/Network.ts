import { createServer } from 'node:http';
import type { Socket } from 'node:net';
import type { Protocol } from 'devtools-protocol';
import type { DevTools } from './DevTools.ts';

export type Headers = Record<string, string>;

export interface RequestDetails {
  url: string;
  /** "xhr" for what scripts request; the other kinds have the browser's names. */
  resourceType: string;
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
 * The requests of the window, its frames and their workers. Each one waits until `open` was called, so that every
 * rule stands before the first request leaves. Websocket connections are never seen here.
 */
export class Network {
  /** Asked about each request before it is sent. */
  onBeforeRequest: (details: RequestDetails) => RequestAnswer = () => undefined;
  /** May add to the headers of an answer. */
  onHeadersReceived: ((url: string, headers: Headers) => Headers) | undefined;

  readonly #pages = new Map<string, PageHandler>();
  /** The shell's own windows, which show before the rules stand and heed none. */
  readonly #ownPages = new Map<string, PageHandler>();
  readonly #origins: { matches: (url: URL) => boolean; origin: string; onChange: (url: string) => void }[] =
    [];
  readonly #server = createServer((request, response) => {
    const url = new URL(request.url ?? '/', `http://${request.headers.host}`);
    this.#decide(url.href, DOCUMENT);
    this.#answerPage(url, DOCUMENT).then(
      (answer) => {
        response.writeHead(answer?.status ?? 404, { ...answer?.headers, Connection: 'close' });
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
   * through the proxy. False when the port is none that is served here.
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

  /** Sends the matching requests with another Origin header; the page reads their answers as if it weren't so. */
  replaceOrigin(matches: (url: URL) => boolean, origin: string, onChange: (url: string) => void): void {
    this.#origins.push({ matches, origin, onChange });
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
    if (event.responseErrorReason) {
      this.#replaced.delete(requestId);
      return devTools.send('Fetch.continueRequest', { requestId });
    }
    if (event.responseStatusCode !== undefined) return this.#passAnswer(event);
    const url = new URL(request.url);
    const own = this.#ownPages.get(url.origin);
    if (own) return this.#fulfil(event, await own({ url, isDocument: resourceType === DOCUMENT }));
    await this.opened;

    if (this.#decide(request.url, resourceType)?.cancel) {
      await devTools.send('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' });
      return;
    }
    const answer = await this.#answerPage(url, resourceType);
    if (answer) return this.#fulfil(event, answer);

    const rule = this.#origins.find(({ matches }) => matches(url));
    const origin = findHeader(request.headers, 'Origin');
    if (rule && origin) this.#replaced.set(requestId, origin);
    rule?.onChange(request.url);
    await devTools.send('Fetch.continueRequest', {
      requestId,
      ...(rule && { headers: toEntries(setHeader(request.headers, 'Origin', rule.origin)) }),
      interceptResponse: Boolean(rule) || (resourceType === DOCUMENT && this.onHeadersReceived !== undefined),
    });
  }

  #decide(url: string, resourceType: string): RequestAnswer {
    return this.onBeforeRequest({
      url,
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
    request,
    responseHeaders = [],
    responseStatusCode,
    responseStatusText,
  }: Protocol.Fetch.RequestPausedEvent): Promise<void> {
    const received = Object.fromEntries(responseHeaders.map(({ name, value }) => [name, value]));
    const origin = this.#replaced.get(requestId);
    this.#replaced.delete(requestId);
    const name = 'Access-Control-Allow-Origin';
    const readable = origin && findHeader(received, name) ? setHeader(received, name, origin) : received;
    const changed = this.onHeadersReceived?.(request.url, readable) ?? readable;
    await this.#devTools!.send('Fetch.continueResponse', {
      requestId,
      responseCode: responseStatusCode,
      responsePhrase: responseStatusText || undefined,
      responseHeaders: toEntries(changed),
    });
  }
}
