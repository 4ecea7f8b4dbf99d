import type { Link, LinkListener } from './bus.ts';

const READ_TIMEOUT = 1000;
/** Clients read the reason of a failure from the device list, so the list has this head start. */
export const LIST_FIRST = 150;

/** The device protocol's numbers of the messages that are told apart here. */
const MESSAGES = {
  Initialize: 0,
  Failure: 3,
  FirmwareUpload: 7,
  PinMatrixRequest: 18,
  PinMatrixAck: 19,
  Cancel: 20,
  ButtonRequest: 26,
  ButtonAck: 27,
  BackupDevice: 34,
  EntropyAck: 36,
  PassphraseRequest: 41,
  PassphraseAck: 42,
  RecoveryDevice: 45,
  WordAck: 47,
  GetFeatures: 55,
};
type MessageName = keyof typeof MESSAGES;

const getName = (frame: Buffer) =>
  (Object.keys(MESSAGES) as MessageName[]).find((name) => MESSAGES[name] === frame.readUInt16BE());

const createMessage = (name: MessageName) => {
  const frame = Buffer.alloc(6);
  frame.writeUInt16BE(MESSAGES[name]);
  return frame;
};

/** With them, a conversation goes on. */
const ACKS = new Set<MessageName | undefined>([
  'PinMatrixAck',
  'ButtonAck',
  'EntropyAck',
  'PassphraseAck',
  'WordAck',
]);

/** With them, the device asks for something that is typed on the computer. */
const PROMPTS = new Set<MessageName | undefined>(['PinMatrixRequest', 'PassphraseRequest']);

/**
 * What a device has to finish, also without its client, and what others hear who want it meanwhile. It shows its seed
 * only once, and is left without firmware when an installation breaks off.
 */
const UNBREAKABLE: { [Name in MessageName]?: string } = {
  BackupDevice: 'Finish the backup on your device first.',
  FirmwareUpload: 'Wait until your device has installed its firmware.',
};

/**
 * What isn't cancelled for a client that has gone: a device that takes a seed goes on with it for the next one.
 * Anything else waits for a consent that nobody needs any more.
 */
const RESUMABLE = new Set<MessageName | undefined>(['Initialize', 'GetFeatures', 'RecoveryDevice']);

/** The device asks for its PIN on its own screen: the first field of the payload is the code 20. */
const isPinEntry = (frame: Buffer) => getName(frame) === 'ButtonRequest' && frame[6] === 8 && frame[7] === 20;

/** How long a device may take to answer a Cancel. */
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
  /** Ends when the device has answered a Cancel. It does so with one failure, also when no call was waiting. */
  #cancelling: Promise<void> | undefined;
  #endCancelling = () => {};
  #opening: Promise<Link> | undefined;
  #end: Error | undefined;
  #ending: Promise<void> | undefined;
  /** The message that began the conversation. */
  #request: MessageName | undefined;
  #lastReply: Buffer | undefined;

  constructor(id: string) {
    this.id = id;
  }

  async start(open: (listener: LinkListener) => Promise<Link>): Promise<void> {
    if (this.#end) throw this.#end;
    this.#opening = open(this);
    const link = await this.#opening;
    if (this.#end) throw this.#end;
    this.#link = link;
  }

  call(frame: Buffer): Promise<Buffer> {
    this.#ready();
    return this.#cancelling && !this.isWaiting
      ? this.#cancelling.then(() => this.#call(frame))
      : this.#call(frame);
  }

  #call(frame: Buffer): Promise<Buffer> {
    const link = this.#ready();
    const name = getName(frame);
    const unread = this.#inbox.at(-1);
    if (!ACKS.has(name)) {
      this.#request = name;
      this.#lastReply = undefined;
    } else if (!this.isWaiting && unread && getName(unread) === 'Failure') {
      // The conversation that this message would go on with is over.
      this.#inbox = [];
      return Promise.resolve(unread);
    }
    // What nobody read before can't be the answer to this message.
    if (this.#readers.length === 0) this.#inbox = [];
    return this.#next((reader) => {
      link.send(frame, true).catch((error) => this.#reject(reader, error));
    });
  }

  async post(frame: Buffer): Promise<void> {
    const link = this.#ready();
    if (getName(frame) === 'Cancel') this.#awaitCancelled();
    await link.send(frame, false);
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
    this.#lastReply = frame;
    const reader = this.#readers.shift();
    if (reader) reader.resolve(frame);
    else this.#inbox.push(frame);
    if (getName(frame) === 'Failure') this.#endCancelling();
  }

  failure(error: Error): void {
    const [reader] = this.#readers;
    if (reader) this.#reject(reader, error);
    this.#endCancelling();
  }

  /** Ends the session; the link is free once this returns. */
  end(error: Error): Promise<void> {
    this.#end ??= error;
    this.#ending ??= this.#close(this.#end);
    return this.#ending;
  }

  /** Ends it without a word to the device, which is gone. */
  lose(error: Error): Promise<void> {
    for (const reader of [...this.#readers]) this.#reject(reader, error);
    this.#lastReply = undefined;
    this.#endCancelling();
    return this.end(error);
  }

  get isWaiting(): boolean {
    return this.#readers.length > 0;
  }

  /** Why nobody else may have the device now. */
  get unfinishedWork(): string | undefined {
    const reply = this.#lastReply;
    const isUnderWay = this.isWaiting || (reply && getName(reply) === 'ButtonRequest');
    // Before the PIN is entered, nothing has begun.
    if (!this.#request || !isUnderWay || (reply && isPinEntry(reply))) return undefined;
    return UNBREAKABLE[this.#request];
  }

  async #close(error: Error): Promise<void> {
    const { unfinishedWork, isWaiting } = this;
    const isAsking = isWaiting || (this.#lastReply && PROMPTS.has(getName(this.#lastReply)));
    for (const reader of [...this.#readers]) this.#reject(reader, error);
    if (unfinishedWork) await this.#finishWork(isWaiting);
    else if (isAsking && !this.#cancelling && !RESUMABLE.has(this.#request)) this.#cancel();
    // Left on the link, the answer to a Cancel would be the next holder's.
    await this.#cancelling;
    const link = await this.#opening?.catch(() => undefined);
    await link?.close();
  }

  /** Stands in for the client that has gone: the device waits for one before each of its questions. */
  async #finishWork(isWaiting: boolean): Promise<void> {
    const acknowledge = (reader: Reader) => {
      this.#link?.send(createMessage('ButtonAck'), true).catch((error) => this.#reject(reader, error));
    };
    try {
      if (isWaiting) await this.#next(() => {});
      while (this.unfinishedWork) await this.#next(acknowledge);
    } catch {
      // The device was unplugged, or taken by another program.
    }
  }

  /** The device may be asking its person something: a press would carry on for nobody. */
  #cancel(): void {
    this.#awaitCancelled();
    this.#link?.send(createMessage('Cancel'), false).catch(this.#endCancelling);
  }

  #awaitCancelled(): void {
    this.#endCancelling();
    const cancelling = new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, CANCEL_LIMIT);
      this.#endCancelling = () => {
        clearTimeout(timer);
        resolve();
      };
    }).then(() => {
      if (this.#cancelling === cancelling) this.#cancelling = undefined;
    });
    this.#cancelling = cancelling;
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
