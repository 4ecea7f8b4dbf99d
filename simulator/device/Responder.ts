import { decodeMessage, encodeMessage } from './codec.ts';
import type { DeviceMessage } from './conversation.ts';
import type { Device } from './Device.ts';
import { debugMethods } from './debugMethods.ts';
import type { Answer } from './Exchange.ts';
import { Failure, Interruption } from './Failure.ts';
import { findMethod } from './findMethod.ts';
import { HostLink, type HostMessage } from './HostLink.ts';
import { WalletExchange } from './WalletExchange.ts';

const cancelled = new Failure('Failure_ActionCancelled', 'Action cancelled by user');

const unexpected = new Failure('Failure_UnexpectedMessage', 'Unexpected message');

/** Answers the host's messages for the device, one exchange at a time. */
export class Responder {
  readonly #device: Device;
  readonly #link: HostLink;
  readonly #debugLink: HostLink;
  #exchange: WalletExchange | undefined;
  #lastUse = Date.now();

  constructor(device: Device) {
    this.#device = device;
    const state = (): [number, number] => [device.plugged ? device.plugging : 0, device.holding];
    this.#link = new HostLink({
      state,
      opened: () => {
        device.holding = 0;
        this.#stop(new Interruption());
      },
      message: (message) => this.#receive(message),
    });
    this.#debugLink = new HostLink({
      state,
      opened: () => {},
      message: (message) => this.#receiveDebug(message),
    });
    device.on('bus', () => this.#followBus());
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

  /** Forgets a host that has lost the device, and tells the daemon where the device is. */
  #followBus(): void {
    const { plugged, holding } = this.#device;
    if (!plugged) this.#debugLink.drop();
    if (!plugged || holding) {
      this.#link.drop();
      this.#stop(new Interruption());
    }
    this.#link.announce();
  }

  #receive(incoming: HostMessage): void {
    const { awaited, answer: send } = incoming;
    const { armed, stored } = this.#device;
    if (awaited && armed.fail !== undefined) {
      send({ error: armed.fail });
      delete armed.fail;
      return;
    }
    const message = read(incoming);
    if (!message || this.#answerDebug(message, incoming)) return;
    const answer = (reply: DeviceMessage) => {
      const { delay } = armed;
      delete armed.delay;
      const { type, message } = reply;
      const isCut = type === 'Failure' && this.#device.isTerse;
      const bytes = write(isCut ? { type, message: { code: message.code } } : reply);
      if (delay) setTimeout(() => send(bytes), delay);
      else send(bytes);
    };
    const isLockDue = armed.lock === message.type;
    if (isLockDue) delete armed.lock;
    if (isLockDue || Date.now() - this.#lastUse > stored.auto_lock_delay_ms) this.#device.lock();
    this.#lastUse = Date.now();

    if (message.type === 'Cancel') {
      const failure = this.#exchange?.cancellation ?? cancelled;
      const isTold = this.#stop(failure);
      // A host that waits for nothing else is answered, too, whether it reads that or not.
      if (awaited || !isTold) answer(failure.toMessage());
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
    const reply = debugMethods[type]?.(this.#device, message);
    if (reply) answer(awaited || type !== 'DebugLinkDecision' ? write(reply) : undefined);
    return reply !== undefined;
  }

  #start({ type, message }: DeviceMessage, answer: Answer): void {
    const exchange = new WalletExchange(this.#device, answer);
    this.#exchange = exchange;
    void exchange
      .run(async () => {
        const method = await findMethod(type, this.#device.bootloader);
        if (this.#exchange !== exchange) throw cancelled;
        if (!method) throw unexpected;
        return method(exchange, message);
      })
      .finally(() => {
        if (this.#exchange === exchange) this.#exchange = undefined;
      });
  }

  /** Ends what the host asked for last; says whether it was waiting for an answer, and has this one now. */
  #stop(failure: Failure): boolean {
    const told = this.#exchange?.end(failure) ?? false;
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
