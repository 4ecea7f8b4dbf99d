import { bytesToHex } from '@noble/hashes/utils.js';
import type { DeviceTransport } from '@orvel/transport';
import { DEVICE, ERRORS } from '../constants/index.ts';
import type { Payload } from '../message/index.ts';
import { promiseUtils, versionUtils } from '../utils/index.ts';
import type { DeviceState, PassphraseAnswer } from './DeviceState.ts';
import type { MessageInput, MessageName, Messages, Reply } from './messageTypes.ts';

/** Between taking a debug link and using it the device needs a moment. */
const DEBUG_LINK_PAUSE = 501;
/** How long a device that gave an unexpected reply may still send another message. */
const EXTRA_READ_LIMIT = 1000;
/** Up to this version the daemon can't take a message while a call waits. */
const LAST_BRIDGE_WITHOUT_CANCEL = '2.0.28';

/** The fields of a message that is known only by name. */
export type MessageFields = Record<string, Payload>;
type AnyReply = { type: string; message: MessageFields };

/** The device at the other end. */
interface ChannelDevice extends DeviceState {
  /** Frees it from a call that an old daemon can't end. */
  legacyForceRelease(): Promise<void>;
  noticeLoss(error: unknown): void;
}

/** For devices that give a code alone. */
const DEFAULT_FAILURES: Record<string, string> = {
  Failure_UnexpectedMessage: 'The device did not expect this request',
  Failure_ButtonExpected: 'The device waits for its button',
  Failure_DataError: 'The device refused the data',
  Failure_ActionCancelled: 'Action cancelled by user',
  Failure_PinExpected: 'The device waits for its PIN',
  Failure_PinCancelled: 'PIN entry cancelled',
  Failure_PinInvalid: ERRORS.INVALID_PIN_ERROR_MESSAGE,
  Failure_InvalidSignature: 'Invalid signature',
  Failure_NotEnoughFunds: 'Not enough funds',
  Failure_NotInitialized: 'Device not initialized',
  Failure_PinMismatch: 'PIN mismatch',
  Failure_WipeCodeMismatch: 'Wipe code mismatch',
  Failure_InvalidSession: 'Invalid session',
  Failure_FirmwareError: 'Firmware installation failed',
};
const UNKNOWN_FAILURE = 'The device could not complete the request';

const assertType = ({ type }: AnyReply, expected: string) => {
  if (expected.split('|').includes(type)) return;
  throw ERRORS.TypedError(
    'Runtime',
    `assertType: Response of unexpected type: ${type}. Should be ${expected}`,
  );
};

const generateEntropy = () => {
  if (!globalThis.crypto?.getRandomValues) {
    throw ERRORS.TypedError('Runtime', 'generateEntropy: Environment does not support crypto random');
  }
  return bytesToHex(crypto.getRandomValues(new Uint8Array(32)));
};

/**
 * The conversation with a device during one session. What the device asks in the middle of an exchange is
 * answered here; what only a person can answer is asked through the device's events.
 */
export class CommandChannel {
  disposed = false;
  /** The latest exchange: the session isn't given back before its end. */
  callPromise?: Promise<unknown>;
  private isBusy = false;
  private _cancelableRequest?: (error?: Error) => void;

  constructor(
    readonly device: ChannelDevice,
    readonly transport: DeviceTransport,
    readonly sessionId: string,
  ) {}

  dispose() {
    this.disposed = true;
    this._cancelableRequest = undefined;
  }

  isDisposed() {
    return this.disposed;
  }

  private async call(type: string, message: object = {}): Promise<AnyReply> {
    const reply = await this.transport.call(this.sessionId, type, message, false).catch((error) => {
      if (!this.disposed) this.device.noticeLoss(error);
      throw error;
    });
    return this._filterCommonTypes(reply as AnyReply);
  }

  /** Sends a message, answers everything that the device asks on the way, and gives its last reply. */
  async _commonCall(type: string, message?: object): Promise<AnyReply> {
    const exchange = this.call(type, message);
    this.callPromise = exchange;
    this.isBusy = true;
    try {
      return await exchange;
    } finally {
      if (this.callPromise === exchange) this.isBusy = false;
    }
  }

  /** @param expected one message name, or several joined with "|" */
  async typedCall<Name extends MessageName, Expected extends string>(
    type: Name,
    expected: Expected,
    message?: MessageInput<Name>,
  ): Promise<Reply<Expected>> {
    if (this.disposed) {
      throw ERRORS.TypedError('Runtime', 'typedCall: DeviceCommands already disposed');
    }
    const reply = await this._commonCall(type, message);
    try {
      assertType(reply, expected);
    } catch (error) {
      // The device may be one message ahead of us: take that one off, or the next call gets it.
      const read = this.transport.read(this.sessionId, false).catch(() => undefined);
      await promiseUtils.within(read, EXTRA_READ_LIMIT);
      throw error;
    }
    return reply as unknown as Reply<Expected>;
  }

  private async _filterCommonTypes(reply: AnyReply): Promise<AnyReply> {
    const { type, message } = reply;
    switch (type) {
      case 'Failure': {
        const code = message.code ?? undefined;
        throw new ERRORS.BrenikError(code, message.message || DEFAULT_FAILURES[code] || UNKNOWN_FAILURE);
      }
      case 'ButtonRequest':
        return this.acknowledgeButton(message);
      case 'EntropyRequest':
        return this.call('EntropyAck', { entropy: generateEntropy() });
      case 'PinMatrixRequest':
        return this.answerPin(message.type);
      case 'PassphraseRequest':
        return this.answerPassphrase(message);
      case 'Deprecated_PassphraseStateRequest':
        this.device.setInternalState(message.state);
        return this.call('Deprecated_PassphraseStateAck');
      case 'WordRequest':
        return this.answerWord(message.type);
      default:
        return reply;
    }
  }

  private acknowledgeButton(request: MessageFields) {
    const code =
      request.code === '_Deprecated_ButtonRequest_PassphraseType'
        ? 'ButtonRequest_PassphraseType'
        : request.code;
    if (code === 'ButtonRequest_PassphraseEntry') {
      this.device.emit(DEVICE.PASSPHRASE_ON_DEVICE, this.device);
    } else {
      this.device.emit(DEVICE.BUTTON, this.device, { ...request, code });
    }
    return this.call('ButtonAck');
  }

  private async answerPin(type: string) {
    const pin = await this._promptPin(type).catch(() => undefined);
    return pin === undefined ? this.call('Cancel') : this.call('PinMatrixAck', { pin });
  }

  private async answerWord(type: string) {
    const word = await this._promptWord(type).catch(() => undefined);
    return word === undefined ? this.call('Cancel') : this.call('WordAck', { word });
  }

  private async answerPassphrase(request: MessageFields) {
    const { device } = this;
    const legacy = device.useLegacyPassphrase();
    const legacyK1 = legacy && device.isK1();
    const internal = device.getInternalState();

    if (legacyK1 && typeof internal === 'string') {
      return this.call('PassphraseAck', { passphrase: internal });
    }
    if (legacy && request._on_device) {
      device.emit(DEVICE.PASSPHRASE_ON_DEVICE, device);
      return this.call('PassphraseAck', { _state: internal });
    }

    let answer: PassphraseAnswer;
    try {
      answer = await this._promptPassphrase();
    } catch (refusal) {
      try {
        return await this.call('Cancel');
      } catch (error) {
        throw refusal ?? error;
      }
    }

    const { passphrase, passphraseOnDevice, cache } = answer;
    if (legacyK1) {
      device.setInternalState(cache ? passphrase : undefined);
      return this.call('PassphraseAck', { passphrase });
    }
    if (legacy) return this.call('PassphraseAck', { passphrase, _state: internal });
    return this.call('PassphraseAck', passphraseOnDevice ? { on_device: true } : { passphrase });
  }

  /** Asks the person through the device's listeners; rejects without an error when the request is cancelled. */
  private prompt<Answer>(
    event: 'pin' | 'passphrase' | 'word',
    name: string,
    ask: (answer: (value: Answer | null | undefined, error?: Error | null) => void) => void,
  ): Promise<Answer> {
    if (this.device.listenerCount(event) === 0) {
      console.warn(`[DeviceCommands] [call] ${name} callback not configured, cancelling request`);
      const text = `_prompt${name[0]}${name.slice(1).toLowerCase()}: ${name} callback not configured`;
      return Promise.reject(ERRORS.TypedError('Runtime', text));
    }
    return new Promise((resolve, reject) => {
      this._cancelableRequest = reject;
      ask((value, error) => {
        this._cancelableRequest = undefined;
        if (error || value === null || value === undefined) reject(error ?? undefined);
        else resolve(value);
      });
    });
  }

  _promptPin(type: string) {
    return this.prompt<string>(DEVICE.PIN, 'PIN', (answer) =>
      this.device.emit(DEVICE.PIN, this.device, type, (error, pin) => answer(pin, error)),
    );
  }

  _promptPassphrase() {
    return this.prompt<PassphraseAnswer>(DEVICE.PASSPHRASE, 'Passphrase', (answer) =>
      this.device.emit(DEVICE.PASSPHRASE, this.device, answer),
    );
  }

  _promptWord(type: string) {
    return this.prompt<string>(DEVICE.WORD, 'Word', (answer) =>
      this.device.emit(DEVICE.WORD, this.device, type, (error, word) => answer(word?.toLowerCase(), error)),
    );
  }

  private async withDebugLink<Result>(work: (session: string) => Promise<Result>): Promise<Result> {
    const { path, debugSession } = this.device.originalDescriptor;
    const session = await this.transport.acquire({ path, previous: debugSession ?? null }, true);
    try {
      await promiseUtils.resolveAfter(DEBUG_LINK_PAUSE);
      return await work(session);
    } finally {
      await this.transport.release(session, true, true);
      this.device.originalDescriptor.debugSession = null;
      await promiseUtils.resolveAfter(DEBUG_LINK_PAUSE);
    }
  }

  async debugLinkGetState(): Promise<Messages['DebugLinkState']> {
    return this.withDebugLink(async (session) => {
      const reply = (await this.transport.call(session, 'DebugLinkGetState', {}, true)) as AnyReply;
      assertType(reply, 'DebugLinkState');
      return reply.message as Messages['DebugLinkState'];
    });
  }

  async debugLinkDecision(message: object) {
    await this.withDebugLink((session) => this.transport.post(session, 'DebugLinkDecision', message, true));
  }

  /** Ends what the device is asking or showing now. */
  async cancel() {
    if (this._cancelableRequest) {
      const refuse = this._cancelableRequest;
      this._cancelableRequest = undefined;
      refuse();
      return;
    }
    if (!this.isBusy) return;
    const { activeName, version } = this.transport;
    if (
      activeName === 'BridgeTransport' &&
      versionUtils.versionCompare(version, LAST_BRIDGE_WITHOUT_CANCEL) <= 0
    ) {
      await this.device.legacyForceRelease();
    }
    // The reply goes to the call that waits for the device.
    this.transport.post(this.sessionId, 'Cancel', {}, false).catch(() => undefined);
  }
}
