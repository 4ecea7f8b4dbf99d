import { CustomError } from '../CustomError.ts';
import { type LinkSettings, RESPONSES } from '../messages.ts';
import { shuffleEndpoints } from './shuffleEndpoints.ts';
import type { WorkerCommon } from './WorkerCommon.ts';

export interface Connection {
  /** Opens it and asks for the server's info. Rejects if there is none: another server is tried then. */
  connect(): Promise<void>;
  /** Ends it now: whatever is pending fails with the cause. */
  close(cause: CustomError): void;
}

/** Makes a connection that isn't open yet. It calls `onEnd` once, when an open connection has ended. */
export type Connect<T extends Connection> = (
  url: string,
  settings: LinkSettings,
  onEnd: (wasLost: boolean) => void,
) => T;

const SERVER_ERROR = 'veskar/websocket_error_message';

const closed = () => new CustomError('websocket_runtime_error', 'The connection was closed');

/** Keeps one connection to one of the servers; all who need it wait for the same attempt. */
export class Connector<T extends Connection> {
  /** Servers still to be tried, in random order; the first is the one in use. */
  #endpoints: string[] = [];
  #connection?: T;
  /** The one that is being connected. */
  #candidate?: T;
  #attempt?: Promise<T>;
  /** Over when the page knows of the last connection's end. */
  #farewell?: Promise<void>;

  constructor(
    readonly common: WorkerCommon,
    readonly connect: Connect<T>,
    /** Runs when an open connection has ended, before anybody hears of it. */
    readonly cleanup: () => void,
  ) {}

  get current(): T | undefined {
    return this.#connection;
  }

  get(): Promise<T> {
    if (this.#connection) return Promise.resolve(this.#connection);
    this.#attempt ??= this.#tryAll().finally(() => {
      this.#attempt = undefined;
    });
    return this.#attempt;
  }

  #fill({ server, prefer, avoid }: LinkSettings): void {
    // With a single server left, it may be preferred and avoided at once: it is tried all the same.
    const getRank = (url: string) => (url === prefer ? -1 : Number(url === avoid));
    this.#endpoints = shuffleEndpoints([...server]).sort((a, b) => getRank(a) - getRank(b));
  }

  async #tryAll(): Promise<T> {
    await this.#farewell;
    const settings = this.common.getSettings();
    if (!Array.isArray(settings.server) || settings.server.length === 0) {
      throw new CustomError('connect', 'Endpoint not set');
    }
    if (this.#endpoints.length === 0) this.#fill(settings);
    let complaint: string | undefined;
    while (this.#endpoints.length > 0) {
      const url = this.#endpoints[0]!;
      this.common.debug('Connecting to', url);
      const connection: T = this.connect(url, settings, (wasLost) => this.#onEnd(connection, wasLost));
      this.#candidate = connection;
      try {
        await connection.connect();
        if (this.#candidate !== connection) throw closed();
      } catch (error) {
        this.common.debug('warn', 'Websocket connection failed', error);
        connection.close(closed());
        // Closed on purpose: the other servers aren't wanted either.
        if (this.#candidate !== connection) throw closed();
        const { code, message } = error as CustomError;
        if (code === SERVER_ERROR) complaint = message;
        this.#endpoints.shift();
        continue;
      }
      this.#candidate = undefined;
      this.#connection = connection;
      this.common.report(RESPONSES.CONNECTED);
      this.common.debug('Connected');
      return connection;
    }
    // A server's own error tells more than ours.
    throw new CustomError('connect', complaint ?? 'All backends are down');
  }

  #onEnd(connection: T, wasLost: boolean): void {
    if (this.#connection !== connection) return;
    this.#connection = undefined;
    this.#endpoints = [];
    this.cleanup();
    // The page may end the worker when it hears of this: first the failed requests get their answers.
    this.#farewell = new Promise((resolve) => {
      setTimeout(() => {
        this.common.report(RESPONSES.DISCONNECTED, { wasLost });
        resolve();
      }, 0);
    });
  }

  /** Closes the connection, or the attempt to get one. */
  close(): void {
    const connection = this.#candidate ?? this.#connection;
    this.#candidate = undefined;
    connection?.close(closed());
  }
}
