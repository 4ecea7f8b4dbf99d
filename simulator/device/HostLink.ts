import { createSocket, type Socket } from 'node:dgram';

/**
 * The device's end of a link to the transport daemon, in numbered datagrams: a letter, a number in 4 bytes, the
 * data. All but "s" and "a" are repeated until they are acknowledged, one at a time, because loopback drops what
 * the other side is too slow to take.
 *
 * - "s": asks for the state; the answer, also sent when it changes, holds the number of the last plugging and of the current holding by
 *   another program, 4 bytes each, 0 for none
 * - "o", "c": opens the link for the sending port, closes it
 * - "p", "m", "n": a part of a message; its last part; the last part of a message whose sender awaits no answer
 * - "f": an error text in place of a message
 * - "a": acknowledges the number
 */
const HEADER_SIZE = 5;
/** Some systems send no larger datagrams than 9 kB. */
const DATA_SIZE = 8192;
const REPEAT = 100;
const TIMEOUT = 5000;

export interface HostMessage {
  frame: Buffer;
  /** The host waits for an answer. */
  awaited: boolean;
  /** Answers leave in the order of their messages; an error text makes the host's call fail. */
  answer(answer: Buffer | { error: string } | undefined): void;
}

export interface HostLinkListener {
  /** The numbers of the last plugging and of the current holding by another program, 0 for none. */
  state(): [plugging: number, holding: number];
  opened(): void;
  message(message: HostMessage): void;
}

interface Slot {
  answer?: Buffer | { error: string } | undefined;
  done: boolean;
}

/** The program that opened the link last. */
interface Host {
  port: number;
  received: number;
  parts: Buffer[];
  slots: Slot[];
  sent: number;
  outbox: Buffer[];
  repeat?: NodeJS.Timeout | undefined;
}

export class HostLink {
  #socket!: Socket;
  #listener: HostLinkListener;
  #host: Host | undefined;
  /** The port that last asked for the state. */
  #watcher = 0;

  constructor(listener: HostLinkListener) {
    this.#listener = listener;
  }

  async listen(port: number): Promise<void> {
    this.#socket = createSocket('udp4');
    this.#socket.on('message', (message, { port }) => this.#take(message, port));
    await new Promise<void>((resolve, reject) => {
      this.#socket.once('error', reject);
      this.#socket.bind(port, '127.0.0.1', resolve);
    });
  }

  close(): void {
    this.#socket.close();
  }

  /** Tells the daemon the state, before it asks again. */
  announce(): void {
    if (!this.#watcher) return;
    const state = Buffer.alloc(8);
    for (const [index, number] of this.#listener.state().entries()) state.writeUInt32BE(number, 4 * index);
    this.#socket.send(datagram('s', 0, state), this.#watcher, '127.0.0.1');
  }

  /** Forgets the host, and with it the answers that it still waits for. */
  drop(): void {
    clearInterval(this.#host?.repeat);
    this.#host = undefined;
  }

  #take(message: Buffer, port: number): void {
    if (message.length < HEADER_SIZE) return;
    const kind = String.fromCharCode(message[0]!);
    const number = message.readUInt32BE(1);
    if (kind === 's') {
      this.#watcher = port;
      this.announce();
      return;
    }
    if (!this.#listener.state()[0]) return;
    if (kind === 'o' && this.#host?.port !== port) {
      this.drop();
      this.#host = { port, received: 0, parts: [], slots: [], sent: 0, outbox: [] };
      this.#listener.opened();
    }
    const host = this.#host;
    if (host?.port !== port) return;
    if (kind === 'c') {
      this.drop();
    } else if (kind === 'a') {
      if (number === host.sent) this.#next(host);
    } else {
      this.#socket.send(datagram('a', number), port, '127.0.0.1');
      if (number !== host.received + 1) return;
      host.received = number;
      if (kind !== 'o') this.#collect(host, kind, message.subarray(HEADER_SIZE));
    }
  }

  #collect(host: Host, kind: string, data: Buffer): void {
    host.parts.push(data);
    if (kind === 'p') return;
    const frame = Buffer.concat(host.parts);
    host.parts = [];
    const slot: Slot = { done: false };
    host.slots.push(slot);
    this.#listener.message({
      frame,
      awaited: kind === 'm',
      answer: (answer) => {
        if (slot.done) return;
        slot.answer = answer;
        slot.done = true;
        while (host.slots[0]?.done) this.#send(host, host.slots.shift()!.answer);
      },
    });
  }

  #send(host: Host, answer: Slot['answer']): void {
    if (!answer || host !== this.#host) return;
    const idle = host.outbox.length === 0;
    if (Buffer.isBuffer(answer)) {
      for (let start = 0; start < answer.length; start += DATA_SIZE) {
        const kind = start + DATA_SIZE < answer.length ? 'p' : 'm';
        host.outbox.push(datagram(kind, 0, answer.subarray(start, start + DATA_SIZE)));
      }
    } else {
      host.outbox.push(datagram('f', 0, Buffer.from(answer.error)));
    }
    if (idle) this.#transmit(host);
  }

  /** The first datagram of the outbox has arrived. */
  #next(host: Host): void {
    clearInterval(host.repeat);
    host.outbox.shift();
    if (host.outbox.length > 0) this.#transmit(host);
  }

  #transmit(host: Host): void {
    const message = host.outbox[0]!;
    message.writeUInt32BE(++host.sent, 1);
    let timeout = TIMEOUT / REPEAT;
    const send = () => {
      if (timeout-- > 0) this.#socket.send(message, host.port, '127.0.0.1');
      else if (host === this.#host) this.drop();
    };
    host.repeat = setInterval(send, REPEAT);
    send();
  }
}

function datagram(kind: string, number: number, data: Buffer = Buffer.alloc(0)): Buffer {
  const head = Buffer.alloc(HEADER_SIZE);
  head.write(kind, 'latin1');
  head.writeUInt32BE(number, 1);
  return Buffer.concat([head, data]);
}
