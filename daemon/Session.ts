import type { Link, LinkListener } from './bus.ts';

const READ_TIMEOUT = 1000;
/** Clients read the reason of a failure from the device list, so the list has this head start. */
const LIST_FIRST = 150;

interface Reader {
  resolve(frame: Buffer): void;
  reject(error: Error): void;
}

/** One holder's use of one link, from acquire to release. */
export class Session implements LinkListener {
  readonly id: string;
  #link: Link | undefined;
  #inbox: Buffer[] = [];
  #reader: Reader | undefined;
  #end: Error | undefined;

  constructor(id: string) {
    this.id = id;
  }

  async start(open: (listener: LinkListener) => Promise<Link>): Promise<void> {
    const link = await open(this);
    if (this.#end) {
      await link.close();
      throw this.#end;
    }
    this.#link = link;
  }

  async call(frame: Buffer): Promise<Buffer> {
    const link = this.#ready();
    // What nobody read before can't be the answer to this message.
    this.#inbox = [];
    const answer = this.#next();
    link.send(frame, true).catch((error) => this.failure(error));
    return answer;
  }

  async post(frame: Buffer): Promise<void> {
    if (!this.#link || this.#end) throw this.#end ?? new Error('session not found');
    await this.#link.send(frame, false);
  }

  async read(): Promise<Buffer> {
    this.#ready();
    const frame = this.#inbox.shift();
    if (frame) return frame;
    const timer = setTimeout(() => this.failure(new Error('no message from the device')), READ_TIMEOUT);
    return this.#next().finally(() => clearTimeout(timer));
  }

  message(frame: Buffer): void {
    const reader = this.#takeReader();
    if (reader) reader.resolve(frame);
    else this.#inbox.push(frame);
  }

  failure(error: Error): void {
    const reader = this.#reader;
    if (!reader) return;
    setTimeout(() => {
      if (this.#reader === reader) this.#reader = undefined;
      reader.reject(this.#end ?? error);
    }, LIST_FIRST);
  }

  /** Ends the session; the link is free once this returns. */
  async end(error: Error): Promise<void> {
    if (this.#end) return;
    this.#end = error;
    this.failure(error);
    await this.#link?.close();
  }

  #ready(): Link {
    if (!this.#link || this.#end) throw this.#end ?? new Error('session not found');
    if (this.#reader) throw new Error('other call in progress');
    return this.#link;
  }

  #next(): Promise<Buffer> {
    return new Promise((resolve, reject) => {
      this.#reader = { resolve, reject };
    });
  }

  #takeReader(): Reader | undefined {
    const reader = this.#reader;
    this.#reader = undefined;
    return reader;
  }
}
