/*
 * Passes messages from the host to the device in a loop and hands each reply back until the host
 * releases the device. The constructor fills the first message, and run sends it, posts the reply
 * to the host and waits for an answer, which becomes the next message. The schema given by the
 * host is copied once and offered through getCustomMessages.
 */
import { ERRORS, UI } from '../../constants/index.ts';
import { type CallMessage, type Payload, UiMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { ensureRunning } from './helpers/ensureRunning.ts';

export interface CustomMessageParams {
  message: string;
  params: object;
  /** The protocol schema of the device's firmware. */
  messages?: object;
}

/** What official firmware gives as its vendor: such a device has no messages but the known ones. */
const OFFICIAL_VENDORS = ['brenik.example', 'vexlon.example'];

/**
 * The round trip through JSON gives a copy of plain data, independent of the host's object.
 * Whatever JSON can't express as a whole, such as an object that contains itself, throws here and
 * is reported as an invalid parameter.
 */
const toPlain = (messages: object): object => {
  try {
    return JSON.parse(JSON.stringify(messages));
  } catch {
    throw ERRORS.invalidParameter('Parameter "messages" has invalid type. JSON expected.');
  }
};

/** Lets the host speak with firmware of its own making, one message after the other. */
export class CustomMessage extends AbstractMethod<CustomMessageParams, { type: string; message: Payload }> {
  private params: { message: string; params: object };
  private readonly messages: object | null;

  constructor(message: CallMessage<CustomMessageParams>) {
    super(message);
    this.requiredPermissions = ['custom-message', 'read', 'write'];
    this.info = 'Custom message';

    const { payload } = message;
    validateParams(payload, [
      { name: 'message', type: 'string', obligatory: true },
      { name: 'params', type: 'object', obligatory: true },
    ]);
    this.messages = payload.messages ? toPlain(payload.messages) : null;
    this.params = { message: payload.message, params: payload.params };
  }

  override getCustomMessages() {
    return this.messages;
  }

  async run() {
    const commands = this.device.getCommands();
    for (;;) {
      // Checked in every round, before the message goes out, with the features the device has at
      // that moment.
      if (OFFICIAL_VENDORS.includes(this.device.features?.vendor ?? '')) {
        throw ERRORS.TypedError(
          'Runtime',
          'Cannot use custom message on device with official firmware. Change device "vendor" field.',
        );
      }
      const { message, params } = this.params;
      const reply = await commands._commonCall(message, params);
      ensureRunning(commands);

      // The promise has to exist before the request is posted, or a quick answer would find nobody
      // waiting.
      const wait = this.createUiPromise(UI.CUSTOM_MESSAGE_RESPONSE, this.device);
      this.postMessage(UiMessage(UI.CUSTOM_MESSAGE_REQUEST, reply));
      const answer = (await wait.promise).payload ?? {};

      validateParams(answer, [{ name: 'message', type: 'string', obligatory: true }]);
      // Compared before params are demanded, so a release needs none, and "Release" counts too.
      // The call then returns the reply to the last message sent.
      if (answer.message.toLowerCase() === 'release') return reply;
      validateParams(answer, [{ name: 'params', type: 'object', obligatory: true }]);
      this.params = answer;
    }
  }
}
