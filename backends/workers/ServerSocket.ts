import { EventEmitter } from 'eventemitter3';
import { CustomError } from '../CustomError.ts';
import { create, type Deferred } from '../Deferred.ts';
import type { Connection } from './Connector.ts';
import { OPEN, WebSocketEmitter } from './WebSocketEmitter.ts';

export interface SocketOptions {
  url: string;
  /** Milliseconds that the connection, and each reply, may take. */
  timeout?: number;
  /** Milliseconds of silence before the server is asked for a sign of life. */
  pingTimeout?: number;
  /** Keeps the connection also while nothing is subscribed. */
  keepAlive?: boolean;
}

interface Request extends Deferred<unknown> {
  timer: ReturnType<typeof setTimeout>;
}

const TIMEOUT = 20_000;

/**
 * One connection to one server, with the requests that wait for their replies. When it ends, by whatever
 * cause, each of them fails with that cause. It is not used again after its end.
 */
export abstract class ServerSocket<Events extends EventEmitter.ValidEventTypes>
  extends EventEmitter<Events>
  implements Connection
{
  readonly options: SocketOptions;
  messageID = 0;
  /** By the text of their ids, as replies carry them: anything else, such as null, belongs to none. */
  readonly #pending = new Map<string, Request>();
  #ws?: WebSocketEmitter;
  #pingTimer?: ReturnType<typeof setTimeout>;

  constructor(
    options: SocketOptions,
    readonly onEnd: (wasLost: boolean) => void,
  ) {
    super();
    this.options = options;
  }

  protected abstract readonly pingTimeout: number;
  protected abstract getAddress(url: string): string;
  protected abstract onFrame(frame: Record<string, unknown>): void;
  /** Whether somebody still waits for news. */
  protected abstract isSubscribed(): boolean;
  protected abstract ping(): Promise<unknown>;

  async connect(): Promise<void> {
    const { url, timeout } = this.options;
    if (typeof url !== 'string') throw new CustomError('websocket_no_url');
    const ws = new WebSocketEmitter(this.getAddress(url));
    this.#ws = ws;
    const opened = create<void>(0);
    const fail = (message?: string) => opened.reject(new CustomError('websocket_runtime_error', message));
    const timer = setTimeout(() => fail(`${url} didn't answer in time`), timeout || TIMEOUT);
    ws.once('open', () => opened.resolve());
    ws.once('error', ({ message }) => fail(message));
    ws.once('close', () => fail(`${url} closed the connection`));
    try {
      await opened.promise;
    } catch (error) {
      ws.removeAllListeners();
      ws.close();
      throw error;
    } finally {
      clearTimeout(timer);
    }
    ws.removeAllListeners();
    ws.on('message', (data) => this.#onMessage(data));
    ws.on('error', ({ message }) => this.#lose(message));
    ws.on('close', () => this.#lose());
    this.touch();
  }

  #lose(message = `The connection to ${this.options.url} was lost`): void {
    this.#end(new CustomError('websocket_runtime_error', message), true);
  }

  close(cause: CustomError): void {
    this.#end(cause, false);
  }

  #end(cause: CustomError, wasLost: boolean): void {
    const ws = this.#ws;
    if (!ws) return;
    this.#ws = undefined;
    clearTimeout(this.#pingTimer);
    // While it connects, the attempt itself has to hear of its end.
    if (ws.readyState === OPEN) ws.removeAllListeners();
    ws.close();
    this.removeAllListeners();
    const pending = [...this.#pending.values()];
    this.#pending.clear();
    for (const { timer, reject } of pending) {
      clearTimeout(timer);
      reject(cause);
    }
    this.onEnd(wasLost);
  }

  /** There was a sign of life: the next ping is due a full time later. */
  touch(): void {
    clearTimeout(this.#pingTimer);
    if (!this.#ws) return;
    this.#pingTimer = setTimeout(() => {
      if (this.isSubscribed() || this.options.keepAlive || this.#pending.size > 0) {
        this.touch();
        this.ping().catch(({ message }: Error) => this.#lose(message));
      } else {
        this.close(new CustomError('websocket_runtime_error', 'The connection was closed: nobody used it'));
      }
    }, this.options.pingTimeout || this.pingTimeout);
  }

  /** Sends a request under the next id; the subclass completes it when its reply comes. */
  protected request<T>(frame: (id: number) => object): Promise<T> {
    if (!this.#ws) return Promise.reject(new CustomError('websocket_not_initialized'));
    const id = this.messageID++;
    const timer = setTimeout(
      () => this.#end(new CustomError('websocket_timeout'), true),
      this.options.timeout || TIMEOUT,
    );
    const request = { ...create<T>(id), timer };
    this.#pending.set(String(id), request as unknown as Request);
    if (this.#ws.readyState === OPEN) this.#ws.send(JSON.stringify(frame(id)));
    // The connection is closing, which may take a while: nothing is sent any more.
    else this.#lose();
    return request.promise;
  }

  /** Takes a request out of the waiting ones; nothing when the id belongs to none. */
  protected take(id: unknown): Deferred<unknown> | undefined {
    const request = this.#pending.get(String(id));
    if (!request) return undefined;
    this.#pending.delete(String(id));
    clearTimeout(request.timer);
    return request;
  }

  #onMessage(text: string): void {
    try {
      this.onFrame(JSON.parse(text));
    } catch {
      // No frame of the protocol: whoever waits for a reply still has the time limit.
    }
  }
}
