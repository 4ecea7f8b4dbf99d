import { randomInt } from 'node:crypto';
import { decodeMessage, encodeMessage } from './codec.ts';
import type { Cheat, DeviceMessage } from './conversation.ts';
import { debugMethods } from './debugMethods.ts';
import { type Answer, Exchange } from './Exchange.ts';
import { Failure, Interruption } from './Failure.ts';
import { HostLink, type HostMessage } from './HostLink.ts';
import { findMethod } from './methods.ts';
import { Person } from './Person.ts';
import { Sessions } from './Sessions.ts';
import type { Storage, Stored } from './storage.ts';

/** A restart leaves the host time to end its call, then the device is away for as long again. */
const RESTART = 600;

const cancelled = new Failure('Failure_ActionCancelled', 'Action cancelled by user');

const unexpected = new Failure('Failure_UnexpectedMessage', 'Unexpected message');

/** The device: what it keeps, whom it talks to, and what can happen to it. */
export class Device {
  readonly storage: Storage;
  readonly person: Person;
  readonly sessions = new Sessions();
  bootloader: boolean;
  /** The person has agreed to new firmware since the bootloader started. */
  updating = false;
  unlocked = false;
  /** Effects that the control port has armed. */
  armed: { delay?: number; fail?: string; cheat?: Cheat } = {};
  #link: HostLink;
  #debugLink: HostLink;
  #exchange: Exchange | undefined;
  /** A `Cancel` that came between two messages of the host, to be told with the next one. */
  #cancelled: Failure | undefined;
  // Random, so that the daemon notices another process at the same port.
  #plugging = randomInt(1, 2 ** 31);
  #holding = 0;
  #lastHolding = 0;
  #restart: NodeJS.Timeout | undefined;
  #lastUse = Date.now();
  #changed: () => void;
  plugged = true;

  constructor(storage: Storage, changed: () => void = () => {}) {
    this.storage = storage;
    this.person = new Person(changed);
    this.#changed = changed;
    this.bootloader = !storage.stored.firmware;
    this.unlocked = !storage.stored.pin;
    const state = (): [number, number] => [this.plugged ? this.#plugging : 0, this.#holding];
    this.#link = new HostLink({
      state,
      opened: () => {
        this.#holding = 0;
        this.#stop(new Interruption());
      },
      message: (message) => this.#receive(message),
    });
    this.#debugLink = new HostLink({
      state,
      opened: () => {},
      message: (message) => this.#receiveDebug(message),
    });
  }

  /** Takes this UDP port and the next, for the debug link. */
  async listen(port: number): Promise<void> {
    await this.#link.listen(port);
    try {
      await this.#debugLink.listen(port + 1);
    } catch (error) {
      this.#link.close();
      throw error;
    }
  }

  get stored(): Stored {
    return this.storage.stored;
  }

  /** Changes what the device keeps. */
  keep(values: Partial<Stored>): void {
    Object.assign(this.storage.stored, values);
    this.storage.save();
  }

  get screen(): string[] {
    if (!this.plugged) return [];
    return this.person.lines ?? this.#homeScreen();
  }

  #homeScreen(): string[] {
    const { label, words } = this.stored;
    if (this.bootloader) return ['Bootloader'];
    if (!words) return ['Not set up'];
    return [label || 'My Brenik', this.unlocked ? 'Ready' : 'Locked'];
  }

  lock(): void {
    this.unlocked = !this.stored.pin;
    this.#changed();
  }

  unplug(): void {
    if (!this.plugged) throw new Error('the device is not plugged in');
    clearTimeout(this.#restart);
    this.plugged = false;
    this.#holding = 0;
    this.#link.drop();
    this.#debugLink.drop();
    this.#stop(new Interruption());
    this.#link.announce();
    this.#changed();
  }

  plug(bootloader = false): void {
    if (this.plugged) throw new Error('the device is plugged in');
    clearTimeout(this.#restart);
    this.#plugging++;
    this.plugged = true;
    this.#link.announce();
    this.start(bootloader);
  }

  /** Begins anew, locked and without sessions, as after power comes back. */
  start(bootloader: boolean): void {
    this.bootloader = bootloader || !this.stored.firmware;
    this.updating = false;
    this.sessions.clear();
    this.lock();
  }

  /** Leaves the bus for a moment once the host has its answer. */
  restart(): void {
    this.#restart = setTimeout(() => {
      this.unplug();
      this.#restart = setTimeout(() => this.plug(), RESTART);
    }, RESTART);
  }

  /** Another program has the device, until the daemon takes it back. */
  hold(held: boolean): void {
    if (!this.plugged) throw new Error('the device is not plugged in');
    this.#holding = held ? ++this.#lastHolding : 0;
    if (held) {
      this.#link.drop();
      this.#stop(new Interruption());
    }
    this.#link.announce();
  }

  #receive(incoming: HostMessage): void {
    const { awaited, answer: send } = incoming;
    if (awaited && this.armed.fail !== undefined) {
      send({ error: this.armed.fail });
      delete this.armed.fail;
      return;
    }
    const message = read(incoming);
    if (!message || this.#answerDebug(message, incoming)) return;
    const answer = (reply: DeviceMessage) => {
      const { delay } = this.armed;
      delete this.armed.delay;
      const bytes = write(reply);
      if (delay) setTimeout(() => send(bytes), delay);
      else send(bytes);
    };
    if (Date.now() - this.#lastUse > this.stored.auto_lock_delay_ms) this.lock();
    this.#lastUse = Date.now();

    if (message.type === 'Cancel') {
      const failure = this.#exchange?.cancellation ?? cancelled;
      const told = this.#stop(failure);
      if (!told && !awaited) this.#cancelled = failure;
      if (awaited) answer(failure.toMessage());
      else send(undefined);
    } else if (!this.#exchange?.take(message, answer)) {
      this.#stop(cancelled);
      this.#start(message, answer);
    }
  }

  #receiveDebug(incoming: HostMessage): void {
    const message = read(incoming);
    if (message && !this.#answerDebug(message, incoming)) incoming.answer(write(unexpected.toMessage()));
  }

  /** Debug messages have their answer at once, whatever else is under way; a posted decision has none. */
  #answerDebug({ type, message }: DeviceMessage, { awaited, answer }: HostMessage): boolean {
    const reply = debugMethods[type]?.(this, message);
    if (reply) answer(awaited || type !== 'DebugLinkDecision' ? write(reply) : undefined);
    return reply !== undefined;
  }

  #start({ type, message }: DeviceMessage, answer: Answer): void {
    const unknown = this.#cancelled ?? unexpected;
    this.#cancelled = undefined;
    const exchange = new Exchange(this, answer);
    this.#exchange = exchange;
    void exchange
      .run(async () => {
        const method = await findMethod(type, this.bootloader);
        if (this.#exchange !== exchange) throw cancelled;
        if (!method) throw unknown;
        return method(exchange, message);
      })
      .finally(() => {
        if (this.#exchange === exchange) this.#exchange = undefined;
      });
  }

  /** Ends what the host asked for last; says whether it knows. */
  #stop(failure: Failure): boolean {
    const told = this.#exchange?.end(failure) ?? true;
    this.#exchange = undefined;
    return told;
  }
}

function read({ frame, answer }: HostMessage): DeviceMessage | undefined {
  try {
    return decodeMessage(frame);
  } catch (error) {
    answer(write(new Failure('Failure_DataError', (error as Error).message).toMessage()));
    return undefined;
  }
}

function write(reply: DeviceMessage): Buffer {
  try {
    return encodeMessage(reply);
  } catch (error) {
    // A fault of this program must not leave the host waiting.
    console.error(error);
    return encodeMessage(new Failure('Failure_ProcessError', (error as Error).message).toMessage());
  }
}
