import { randomInt } from 'node:crypto';
import { EventEmitter } from 'node:events';
import type { Cheat } from './conversation.ts';
import { isAtLeast } from './isAtLeast.ts';
import { Person } from './Person.ts';
import { Sessions } from './Sessions.ts';
import { bootloaderOf, type Storage, type Stored } from './storage.ts';

/** A restart leaves the host time to end its call, then the device is away for as long again. */
const RESTART = 600;

interface DeviceEvents {
  /** The screen changed, or what the device waits for. */
  screen: [];
  /** The device left the bus or came back, or another program took it or let it go. */
  bus: [];
}

/** The device: what it keeps, what it shows, and what can happen to it. */
export class Device extends EventEmitter<DeviceEvents> {
  #storage: Storage;
  /** The device whose cable this one has taken. */
  #other: Storage | undefined;
  readonly person = new Person(() => this.emit('screen'));
  readonly sessions = new Sessions();
  bootloader: boolean;
  /** The person has agreed to new firmware since the bootloader started. */
  updating = false;
  /** An old bootloader has installed firmware and can't restart by itself. */
  awaitsCable = false;
  /** Milliseconds that an image takes to install. */
  uploadTime = 0;
  /** The bootloader has the person compare each image's fingerprint. */
  asksFingerprint = false;
  unlocked: boolean;
  /** Effects that the control port has armed. */
  armed: { delay?: number; fail?: string; lock?: string; cheat?: Cheat; refuseImage?: boolean } = {};
  /** Its failures have a code, and no text. */
  isTerse = false;
  plugged = true;
  /** Number of the last plugging; random at first, so that the daemon notices another process at the same port. */
  plugging = randomInt(1, 2 ** 31);
  /** Number of the holding by another program that lasts, 0 for none. */
  holding = 0;
  #lastHolding = 0;
  #restart: NodeJS.Timeout | undefined;

  constructor(storage: Storage) {
    super();
    this.#storage = storage;
    this.bootloader = !storage.stored.firmware;
    this.unlocked = !storage.stored.pin;
  }

  get stored(): Stored {
    return this.#storage.stored;
  }

  /** Changes what the device keeps. */
  keep(values: Partial<Stored>): void {
    Object.assign(this.#storage.stored, values);
    this.#storage.save();
  }

  get screen(): string[] {
    if (!this.plugged) return [];
    return this.person.lines ?? this.#homeScreen();
  }

  #homeScreen(): string[] {
    const { label, words } = this.stored;
    if (this.awaitsCable) return ['New firmware installed', 'Unplug the device now.'];
    if (this.bootloader) return ['Bootloader'];
    if (!words) return ['Not set up'];
    return [label || 'My Brenik', this.unlocked ? 'Ready' : 'Locked'];
  }

  lock(): void {
    this.unlocked = !this.stored.pin;
    this.emit('screen');
  }

  unplug(): void {
    if (!this.plugged) throw new Error('the device is not plugged in');
    clearTimeout(this.#restart);
    this.plugged = false;
    this.holding = 0;
    this.emit('bus');
    this.emit('screen');
  }

  plug(bootloader = false): void {
    if (this.plugged) throw new Error('the device is plugged in');
    clearTimeout(this.#restart);
    this.plugging++;
    this.plugged = true;
    this.emit('bus');
    this.start(bootloader);
  }

  /** Another device takes the cable, and whether it is plugged in. Without a new one the last is back. */
  swap(stored?: Stored): void {
    const next = stored ? { stored, save: () => {} } : this.#other;
    if (!next) throw new Error('there is no other device');
    const { plugged } = this;
    if (plugged) this.unplug();
    this.#other = this.#storage;
    this.#storage = next;
    if (plugged) this.plug();
  }

  /** Begins anew, locked and without sessions, as after power comes back. */
  start(bootloader: boolean): void {
    this.bootloader = bootloader || !this.stored.firmware;
    this.updating = false;
    this.awaitsCable = false;
    const brought = bootloaderOf(this.stored.model, this.stored.firmware);
    if (!this.bootloader && !isAtLeast(this.stored.bootloader, brought, brought))
      this.keep({ bootloader: brought });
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
    this.holding = held ? ++this.#lastHolding : 0;
    this.emit('bus');
  }
}
