import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping.js';

type Commands = ProtocolMapping.Commands;
type Events = ProtocolMapping.Events;
type Params<M extends keyof Commands> = Commands[M]['paramsType'][0];

interface Message {
  id?: number;
  method?: string;
  params?: unknown;
  sessionId?: string;
  result?: unknown;
  error?: { message: string };
}

interface Pending {
  method: string;
  resolve: (result: never) => void;
  reject: (error: Error) => void;
}

/** The DevTools protocol over a pair of pipes: messages in JSON, each ended by a zero byte. */
export class DevTools {
  readonly #input: Writable;
  readonly #events = new EventEmitter();
  readonly #pending = new Map<number, Pending>();
  #nextId = 1;
  #closed = false;

  constructor(input: Writable, output: Readable) {
    this.#input = input;
    let rest = '';
    output.setEncoding('utf8');
    output.on('data', (text: string) => {
      // Only the new text is searched: a firmware image comes in hundreds of pieces.
      const messages = text.split('\0');
      messages[0] = rest + messages[0];
      rest = messages.pop() ?? '';
      for (const message of messages)
        try {
          this.#receive(JSON.parse(message));
        } catch (error) {
          // A listener's failure is no reason to lose the messages behind it.
          queueMicrotask(() => {
            throw error;
          });
        }
    });
    output.on('close', () => this.#close());
    input.on('error', () => this.#close());
  }

  /** Sends a command and waits for its result; without a session it goes to the browser itself. */
  send<M extends keyof Commands>(
    method: M,
    params?: Params<M>,
    sessionId?: string,
  ): Promise<Commands[M]['returnType']> {
    return new Promise((resolve, reject) => {
      if (this.#closed) {
        reject(new Error(`${method}: the browser has ended`));
        return;
      }
      const id = this.#nextId++;
      this.#pending.set(id, { method, resolve, reject });
      this.#input.write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    });
  }

  /** Sends a command whose target may be gone by now, which then doesn't matter. */
  tell<M extends keyof Commands>(method: M, params?: Params<M>, sessionId?: string): void {
    this.send(method, params, sessionId).catch(() => {});
  }

  on<E extends keyof Events>(
    method: E,
    listener: (params: Events[E][0], sessionId: string | undefined) => void,
  ): void {
    this.#events.on(method, listener);
  }

  #receive({ id, method, params, sessionId, result, error }: Message): void {
    if (id === undefined) {
      if (method) this.#events.emit(method, params, sessionId);
      return;
    }
    const pending = this.#pending.get(id);
    this.#pending.delete(id);
    if (error) pending?.reject(new Error(`${pending.method}: ${error.message}`));
    else pending?.resolve(result as never);
  }

  #close(): void {
    this.#closed = true;
    for (const { method, reject } of this.#pending.values())
      reject(new Error(`${method}: the browser has ended`));
    this.#pending.clear();
  }
}
