import type { Cheat, DeviceMessage } from './conversation.ts';
import type { Device } from './Device.ts';
import { Failure } from './Failure.ts';
import { type Act, type Clues, Refusal } from './Person.ts';

type Fields = DeviceMessage['message'];
export type Answer = (message: DeviceMessage) => void;

interface Awaited {
  expected: string[];
  resolve(message: DeviceMessage): void;
  reject(error: Error): void;
}

/** A method that works on the device itself: the request in, the last reply out. */
export type DeviceMethod = (exchange: Exchange, request: Fields) => Promise<DeviceMessage>;

/** One request of the host and all that the device asks until its last reply. */
export class Exchange {
  readonly device: Device;
  /** Answers the host's last message; absent while the host has the word. */
  #answer: Answer | undefined;
  #awaited: Awaited | undefined;
  #ended: Failure | undefined;
  #entersPin = false;

  constructor(device: Device, answer: Answer) {
    this.device = device;
    this.#answer = answer;
  }

  get model() {
    return this.device.stored.model;
  }

  get firmware() {
    return this.device.stored.firmware!;
  }

  async confirm(code: string, ...lines: string[]): Promise<void> {
    await this.enter('press', code, lines);
  }

  /** Asks a question that has two good answers. */
  async decide(code: string, lines: string[]): Promise<boolean> {
    this.show(lines);
    await this.ask('ButtonRequest', { code }, 'ButtonAck');
    return this.device.person.wait('press').then(
      () => true,
      (error) => {
        if (error instanceof Refusal) return false;
        throw error;
      },
    );
  }

  /** Shows the lines and waits for this act; gives the text that was typed. */
  async enter(act: Act, code: string, lines: string[], clues?: Partial<Clues>): Promise<string> {
    this.show(lines, clues);
    await this.ask('ButtonRequest', { code }, 'ButtonAck');
    try {
      return await this.device.person.wait(act);
    } catch (error) {
      throw error instanceof Refusal ? this.cancellation : error;
    }
  }

  show(lines: string[], clues?: Partial<Clues>): void {
    if (this.#ended) throw this.#ended;
    this.device.person.show(lines, clues);
  }

  ask(type: string, message: Fields, ...expected: string[]): Promise<DeviceMessage> {
    if (this.#ended) throw this.#ended;
    this.#entersPin = type === 'PinMatrixRequest' || message.code === 'ButtonRequest_PinEntry';
    const next = new Promise<DeviceMessage>((resolve, reject) => {
      this.#awaited = { expected, resolve, reject };
    });
    this.#reply({ type, message });
    return next;
  }

  takeCheat(): Cheat | undefined {
    const { cheat } = this.device.armed;
    delete this.device.armed.cheat;
    return cheat;
  }

  fail(code: string, text: string): never {
    throw new Failure(code, text);
  }

  /** What the host is told when it or the person gives up here. */
  get cancellation(): Failure {
    return this.#entersPin
      ? new Failure('Failure_PinCancelled', 'PIN entry cancelled')
      : new Failure('Failure_ActionCancelled', 'Action cancelled by user');
  }

  /** Takes the host's next message, if it is one that the device asked for. */
  take(message: DeviceMessage, answer: Answer): boolean {
    const awaited = this.#awaited;
    if (!awaited?.expected.includes(message.type)) return false;
    this.#awaited = undefined;
    this.#answer = answer;
    awaited.resolve(message);
    return true;
  }

  /** Stops whatever is under way; says whether the host was told. */
  end(failure: Failure): boolean {
    const told = this.#answer !== undefined;
    this.#ended = failure;
    this.#awaited?.reject(failure);
    this.device.person.dismiss(failure);
    this.#reply(failure.toMessage());
    return told;
  }

  async run(work: () => Promise<DeviceMessage>): Promise<void> {
    let last: DeviceMessage;
    try {
      last = await work();
    } catch (error) {
      if (!(error instanceof Failure)) console.error(error);
      const failure =
        error instanceof Failure ? error : new Failure('Failure_ProcessError', (error as Error).message);
      last = failure.toMessage();
    }
    if (this.#ended) return;
    this.device.person.dismiss(this.cancellation);
    this.#reply(last);
  }

  #reply(message: DeviceMessage): void {
    const answer = this.#answer;
    this.#answer = undefined;
    answer?.(message);
  }
}
