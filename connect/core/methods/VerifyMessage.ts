/*
 * Has the device check a signature against an address and a message. The constructor checks the
 * payload, finds the coin and brings signature and message into the form that the device takes, so
 * a malformed signature fails before run. All that run does is send these fields and return the
 * content of the answer.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { ERRORS } from '../../constants/index.ts';
import { CoinInfo } from '../../data/index.ts';
import type { MessageInput, Messages } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { pathUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { encodeMessage } from './helpers/encodeMessage.ts';

export interface VerifyMessageParams {
  address: string;
  /** In base64. */
  signature: string;
  message: string;
  /** Name, shortcut or label. */
  coin: string;
  /** The message is given in hexadecimal. */
  hex?: boolean;
}

/**
 * Turns base64 into the hexadecimal that the device takes: 'AP8=' with a line end after it becomes
 * '00ff'. A decoding error is turned into one that names the parameter.
 */
const readSignature = (text: string) => {
  try {
    // People who paste a signature often paste line ends with it.
    return bytesToHex(base64.decode(text.replace(/\s/g, '')));
  } catch {
    throw ERRORS.invalidParameter('Parameter "signature" is not valid base64.');
  }
};

/** Has the device check who signed a message. */
export class VerifyMessage extends AbstractMethod<VerifyMessageParams, Messages['Success']> {
  private readonly params: MessageInput<'VerifyMessage'>;

  constructor(message: CallMessage<VerifyMessageParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    const { payload } = message;
    validateParams(payload, [
      { name: 'address', type: 'string', obligatory: true },
      { name: 'signature', type: 'string', obligatory: true },
      { name: 'message', type: 'string', obligatory: true },
      { name: 'coin', type: 'string', obligatory: true },
      { name: 'hex', type: 'boolean' },
    ]);
    const coinInfo = CoinInfo.getBitcoinNetwork(payload.coin);
    // There is no path here from which the coin could be told, so the name has to find one.
    if (!coinInfo) throw ERRORS.TypedError('Method_UnknownCoin');
    this.firmwareRange = getFirmwareRange(this.name, coinInfo, this.firmwareRange);
    this.info = pathUtils.getLabel('Verify #NETWORK message', coinInfo);
    // The message goes through the same encodeMessage as in SignMessage; if the two differed, a
    // good signature would no longer match.
    this.params = {
      address: payload.address,
      signature: readSignature(payload.signature),
      message: encodeMessage(payload.message, payload.hex),
      coin_name: coinInfo.name,
    };
  }

  async run() {
    // Success is the one answer expected, so callers get no false for a signature that doesn't
    // fit.
    return (await this.device.getCommands().typedCall('VerifyMessage', 'Success', this.params)).message;
  }
}
