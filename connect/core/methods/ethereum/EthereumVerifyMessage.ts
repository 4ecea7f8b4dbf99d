/*
 * Sends an address, a signature and a message to the device for verification. The constructor
 * checks that all three are strings and brings them into the device's notation; run makes the
 * single call and returns the content of the Success reply.
 */
import type { MessageInput, Messages } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { formatUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';
import { encodeMessage } from '../helpers/encodeMessage.ts';

export interface EthereumVerifyMessageParams {
  address: string;
  /** In hexadecimal. */
  signature: string;
  message: string;
  /** The message is given in hexadecimal. */
  hex?: boolean;
}

/** Has the device check who signed a message. */
export class EthereumVerifyMessage extends AbstractMethod<EthereumVerifyMessageParams, Messages['Success']> {
  private readonly params: MessageInput<'EthereumVerifyMessage'>;

  constructor(message: CallMessage<EthereumVerifyMessageParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    // A null network, because the request has an address but no path from which to find one.
    this.firmwareRange = getFirmwareRange(this.name, null, this.firmwareRange);
    this.info = 'Verify message';
    const { payload } = message;
    // Has to come first, since the conversions below count on strings.
    validateParams(payload, [
      { name: 'address', type: 'string', obligatory: true },
      { name: 'signature', type: 'string', obligatory: true },
      { name: 'message', type: 'string', obligatory: true },
      { name: 'hex', type: 'boolean' },
    ]);
    // The device gets hexadecimal without "0x". The hex flag must be the same as at signing, or
    // different bytes are verified.
    this.params = {
      address: formatUtils.stripHexPrefix(payload.address),
      signature: formatUtils.stripHexPrefix(payload.signature),
      message: encodeMessage(payload.message, payload.hex),
    };
  }

  async run() {
    const commands = this.device.getCommands();
    return (await commands.typedCall('EthereumVerifyMessage', 'Success', this.params)).message;
  }
}
