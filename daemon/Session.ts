import type { Link, LinkListener } from './bus.ts';

const READ_TIMEOUT = 1000;
/** Clients read the reason of a failure from the device list, so the list has this head start. */
export const LIST_FIRST = 150;

/** Message 20, without a payload. */
const CANCEL = Buffer.from('001400000000', 'hex');
/** PinMatrixAck, ButtonAck, PassphraseAck and WordAck: with them, a conversation goes on. */
const ACKS = [19, 27, 42, 47];
/**
 * What a device may end without its client. Initialize, RecoveryDevice and GetFeatures: one that takes a seed goes on
 * with it for the next client. FirmwareUpload: one that is stopped here is left without firmware.
 */
const OUTLASTING = [0, 7, 45, 55];
/** How long a device may take to drop its question. */
const CANCEL_LIMIT = 500;

interface Reader {
  resolve(frame: Buffer): void;
  reject(error: Error): void;
}

/** One holder's use of one link, from acquire to release. */
export class Session implements LinkListener {
  readonly id: string;
  #link: Link | undefined;
  #inbox: Buffer[] = [];
  /** A device answers in the order of the messages. */
  #readers: Reader[] = [];
  #end: Error | undefined;
  #outlasts = false;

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

  call(frame: Buffer): Promise<Buffer> {
    const link = this.#ready();
    const type = frame.readUInt16BE();
    if (!ACKS.includes(type)) this.#outlasts = OUTLASTING.includes(type);
    // What nobody read before can't be the answer to this message.
    if (this.#readers.length === 0) this.#inbox = [];
    return this.#next((reader) => {
      link.send(frame, true).catch((error) => this.#reject(reader, error));
    });
  }

  async post(frame: Buffer): Promise<void> {
    await this.#ready().send(frame, false);
  }

  async read(): Promise<Buffer> {
    this.#ready();
    const frame = this.#inbox.shift();
    if (frame) return frame;
    let timer: NodeJS.Timeout;
    return this.#next((reader) => {
      timer = setTimeout(() => this.#reject(reader, new Error('no message from the device')), READ_TIMEOUT);
    }).finally(() => clearTimeout(timer));
  }

  message(frame: Buffer): void {
    const reader = this.#readers.shift();
    if (reader) reader.resolve(frame);
    else this.#inbox.push(frame);
  }

  failure(error: Error): void {
    const [reader] = this.#readers;
    if (reader) this.#reject(reader, error);
  }

  /** Ends the session; the link is free once this returns. */
  async end(error: Error): Promise<void> {
    if (this.#end) return;
    this.#end = error;
    const isWaiting = this.#readers.length > 0;
    for (const reader of [...this.#readers]) this.#reject(reader, error);
    if (isWaiting && !this.#outlasts) await this.#cancel();
    await this.#link?.close();
  }

  /** The device may be asking its person something: a press would carry on for nobody. */
  async #cancel(): Promise<void> {
    let timer: NodeJS.Timeout | undefined;
    await new Promise<void>((resolve) => {
      timer = setTimeout(resolve, CANCEL_LIMIT);
      // Left on the link, the answer would be the next holder's.
      this.#readers = [{ resolve: () => resolve(), reject: () => resolve() }];
      this.#link?.send(CANCEL, false).catch(() => resolve());
    });
    clearTimeout(timer);
  }

  #ready(): Link {
    if (!this.#link || this.#end) throw this.#end ?? new Error('session not found');
    return this.#link;
  }

  #next(begin: (reader: Reader) => void): Promise<Buffer> {
    return new Promise((resolve, reject) => {
      const reader = { resolve, reject };
      this.#readers.push(reader);
      begin(reader);
    });
  }

  #reject(reader: Reader, error: Error): void {
    this.#readers = this.#readers.filter((other) => other !== reader);
    setTimeout(() => reader.reject(this.#end ?? error), LIST_FIRST);
  }
}
