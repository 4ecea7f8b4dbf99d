import { createSocket } from 'node:dgram';
import type { Link, LinkListener, LinkName } from './bus.ts';
import type { DeviceTable } from './DeviceTable.ts';

/**
 * The software device speaks in numbered datagrams: a letter, a number in 4 bytes, the data. Everything but "s"
 * and "a" is repeated until it is acknowledged, one at a time, because loopback drops what the other side is too
 * slow to take.
 *
 * - "s": asks for the state; the answer, also sent when it changes, holds the number of the last plugging and of the current holding by
 *   another program, 4 bytes each, 0 for none
 * - "o", "c": opens the link for the sending port, closes it
 * - "p", "m", "n": a part of a message; its last part; the last part of a message whose sender awaits no answer
 * - "f": an error text in place of a message
 * - "a": acknowledges the number
 */
/** Some systems send no larger datagrams than 9 kB. */
const DATA_SIZE = 8192;
const REPEAT = 100;
const TIMEOUT = 5000;

const VENDOR = 0x1209;
const PRODUCT = 0x7e21;

/** Keeps the table told of the software device at this port; returns what ends the watch. */
export function watchSoftwareDevice(port: number, table: DeviceTable): () => void {
  const path = String(port);
  let plugging = 0;
  let heard = 0;
  let gone = 0;
  let holding = 0;
  let taken = 0;

  const see = (next: number, held: number) => {
    holding = held;
    if (plugging && next !== plugging) {
      plugging = 0;
      gone = Date.now();
      table.unplug(path);
    }
    // However quickly it is plugged in again, clients have the time to see it gone.
    if (next && !plugging && Date.now() - gone >= REPEAT) {
      plugging = next;
      table.plug({
        path,
        vendor: VENDOR,
        product: PRODUCT,
        debug: true,
        open: async (name, listener) => {
          if (name === 'debug') return SoftwareLink.open(port, name, listener);
          // Until the link is open, the device goes on telling of the holder that it is taken from.
          taken = holding;
          return SoftwareLink.open(port, name, listener).catch((error) => {
            taken = 0;
            throw error;
          });
        },
      });
    }
    if (plugging) table.holdElsewhere(path, holding && holding !== taken ? `elsewhere${holding}` : undefined);
  };

  const socket = createSocket('udp4');
  socket.on('message', (datagram) => {
    if (datagram.length !== 13) return;
    heard = Date.now();
    see(datagram.readUInt32BE(5), datagram.readUInt32BE(9));
  });
  // Refused: no device runs there.
  socket.on('error', () => see(0, 0));
  let timer: NodeJS.Timeout | undefined;
  socket.connect(port, '127.0.0.1', () => {
    const look = () => {
      if (plugging && Date.now() - heard > TIMEOUT) see(0, 0);
      socket.send(datagram('s', 0));
    };
    timer = setInterval(look, REPEAT);
    look();
  });
  return () => {
    clearInterval(timer);
    socket.close();
  };
}

class SoftwareLink implements Link {
  #socket = createSocket('udp4');
  #listener: LinkListener;
  #sent = 0;
  #received = 0;
  #parts: Buffer[] = [];
  #last: Promise<void> = Promise.resolve();
  #acknowledge: ((number: number) => void) | undefined;
  #lose: ((error: Error) => void) | undefined;
  #closed = false;

  static async open(port: number, name: LinkName, listener: LinkListener): Promise<SoftwareLink> {
    const link = new SoftwareLink(listener);
    const socket = link.#socket;
    await new Promise<void>((resolve) => {
      socket.connect(name === 'debug' ? port + 1 : port, '127.0.0.1', resolve);
    });
    try {
      await link.#deliver('o');
    } catch (error) {
      socket.close();
      throw error;
    }
    return link;
  }

  private constructor(listener: LinkListener) {
    this.#listener = listener;
    this.#socket.on('message', (message) => this.#take(message));
    this.#socket.on('error', () => this.#lose?.(new Error('device disconnected')));
  }

  async send(frame: Buffer, answered: boolean): Promise<void> {
    const parts: Promise<void>[] = [];
    for (let start = 0; start < frame.length; start += DATA_SIZE) {
      const last = start + DATA_SIZE >= frame.length;
      parts.push(
        this.#deliver(last ? (answered ? 'm' : 'n') : 'p', frame.subarray(start, start + DATA_SIZE)),
      );
    }
    await Promise.all(parts);
  }

  async close(): Promise<void> {
    if (this.#closed) return;
    this.#closed = true;
    this.#lose?.(new Error('session ended'));
    await new Promise<void>((resolve) => this.#socket.send(datagram('c', 0), () => resolve()));
    this.#socket.close();
  }

  /** Sends one datagram, after those before it, until the device has it. */
  #deliver(kind: string, data?: Buffer): Promise<void> {
    const delivery = this.#last.then(
      () =>
        new Promise<void>((resolve, reject) => {
          if (this.#closed) throw new Error('session ended');
          const number = ++this.#sent;
          const message = datagram(kind, number, data);
          const finish = (settle: () => void) => {
            clearInterval(repeat);
            clearTimeout(timeout);
            this.#acknowledge = undefined;
            this.#lose = undefined;
            settle();
          };
          const repeat = setInterval(() => this.#socket.send(message), REPEAT);
          const timeout = setTimeout(() => this.#lose?.(new Error('device does not answer')), TIMEOUT);
          this.#acknowledge = (acknowledged) => acknowledged === number && finish(resolve);
          this.#lose = (error) => finish(() => reject(error));
          this.#socket.send(message);
        }),
    );
    this.#last = delivery.catch(() => {});
    return delivery;
  }

  #take(message: Buffer): void {
    const kind = String.fromCharCode(message[0]!);
    const number = message.readUInt32BE(1);
    if (kind === 'a') {
      this.#acknowledge?.(number);
      return;
    }
    this.#socket.send(datagram('a', number));
    if (number !== this.#received + 1) return;
    this.#received = number;
    const data = message.subarray(5);
    if (kind === 'f') {
      this.#listener.failure(new Error(data.toString()));
      return;
    }
    this.#parts.push(data);
    if (kind === 'p') return;
    const frame = Buffer.concat(this.#parts);
    this.#parts = [];
    this.#listener.message(frame);
  }
}

function datagram(kind: string, number: number, data: Buffer = Buffer.alloc(0)): Buffer {
  const head = Buffer.alloc(5);
  head.write(kind, 'latin1');
  head.writeUInt32BE(number, 1);
  return Buffer.concat([head, data]);
}
