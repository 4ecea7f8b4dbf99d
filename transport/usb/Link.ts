import { MESSAGE_HEADER_BYTE } from '../config.ts';
import type { Root } from '../lowlevel/protobuf/index.ts';
import { buildAndSend, type ReceivedMessage, receiveAndParse } from '../lowlevel/protocol/index.ts';
import type { MessageObject } from '../MessageObject.ts';
import { create, type Defered } from '../utils/defered.ts';
import { waitAtMost } from '../utils/timers.ts';

export interface Wire {
  send(chunk: Uint8Array): Promise<void>;
  receive(): Promise<Uint8Array>;
  /** The schema as it is now: it changes between calls. */
  messages(): Root;
}

/** How long a last message, such as the Cancel of a page that closes, may take to leave. */
const LAST_WRITE_LIMIT = 500;

const isHeader = (chunk: Uint8Array) => chunk[0] === MESSAGE_HEADER_BYTE && chunk[1] === MESSAGE_HEADER_BYTE;

/**
 * The messages of one session. A transfer that waits can't be taken back, so there is one reader, which hands
 * the replies out; and one queue of writes, so that no message falls between the chunks of another.
 */
export class Link {
  /** A device answers in the order of the messages. */
  private calls: Defered<ReceivedMessage>[] = [];
  private reads: Defered<ReceivedMessage>[] = [];
  private inbox: ReceivedMessage[] = [];
  private writes: Promise<unknown> = Promise.resolve();
  private failure?: Error;

  constructor(private readonly wire: Wire) {
    void this.readAll();
  }

  async call(name: string, data: MessageObject): Promise<ReceivedMessage> {
    // What nobody read before can't be the reply to this message, and this reply is for no earlier read.
    this.inbox = [];
    for (const read of this.reads.splice(0)) read.reject(new Error('The device sent no message.'));
    const reply = create<ReceivedMessage>();
    this.calls.push(reply);
    this.post(name, data).catch((error) => {
      this.calls = this.calls.filter((other) => other !== reply);
      reply.reject(error);
    });
    return reply.promise;
  }

  async post(name: string, data: MessageObject): Promise<void> {
    this.assertOpen();
    let sent = 0;
    const send = async (chunk: Uint8Array) => {
      // The end of the session cuts a long message off, but lets a last Cancel out.
      if (sent++) this.assertOpen();
      await this.wire.send(chunk);
    };
    const written = this.writes.then(() => buildAndSend(this.wire.messages(), send, name, data));
    this.writes = written.catch(() => {});
    await written;
  }

  async read(): Promise<ReceivedMessage> {
    this.assertOpen();
    const waiting = this.inbox.shift();
    if (waiting) return waiting;
    const reply = create<ReceivedMessage>();
    this.reads.push(reply);
    return reply.promise;
  }

  /** Fails whatever waits, at once; done when nothing is written any more. */
  end(error: Error): Promise<void> {
    this.failure ??= error;
    for (const reply of [...this.calls.splice(0), ...this.reads.splice(0)]) reply.reject(error);
    return waitAtMost(this.writes, LAST_WRITE_LIMIT);
  }

  private assertOpen() {
    if (this.failure) throw this.failure;
  }

  private async receive() {
    try {
      this.assertOpen();
      return await this.wire.receive();
    } catch (error) {
      void this.end(error as Error);
      throw error;
    }
  }

  private async readAll() {
    const nextInLine = () => this.calls.shift() ?? this.reads.shift();
    while (!this.failure) {
      try {
        const first = [await this.receive()];
        // Otherwise it is left over from a message that an earlier holder didn't read to its end.
        if (!isHeader(first[0]!)) continue;
        const message = await receiveAndParse(
          this.wire.messages(),
          async () => first.pop() ?? this.receive(),
        );
        const reply = nextInLine();
        if (reply) reply.resolve(message);
        else this.inbox.push(message);
      } catch (error) {
        nextInLine()?.reject(error);
      }
    }
  }
}
