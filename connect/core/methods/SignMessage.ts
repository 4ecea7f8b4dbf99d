/*
 * Signs a message with the key at a path and returns the signature in base64. The constructor does
 * all the preparation: it checks the payload, settles the coin, encodes the message and picks the
 * script type, so bad input fails before run. What is left for run is to send the prepared fields
 * and convert the answer.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { CoinInfo } from '../../data/index.ts';
import type { MessageInput } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { pathUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateCoinPath, validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { encodeMessage } from './helpers/encodeMessage.ts';

export interface SignMessageParams {
  path: string | number[];
  /** Name, shortcut or label; by default that of the path. */
  coin?: string;
  message: string;
  /** The message is given in hexadecimal. */
  hex?: boolean;
  no_script_type?: boolean;
}

export interface MessageSignature {
  address: string;
  /** In base64. */
  signature: string;
}

/** Signs a message with the key of an address. */
export class SignMessage extends AbstractMethod<SignMessageParams, MessageSignature> {
  private readonly params: MessageInput<'SignMessage'>;

  constructor(message: CallMessage<SignMessageParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    const { payload } = message;
    validateParams(payload, [
      { name: 'path', obligatory: true },
      { name: 'coin', type: 'string' },
      { name: 'message', type: 'string', obligatory: true },
      { name: 'hex', type: 'boolean' },
      { name: 'no_script_type', type: 'boolean' },
    ]);
    const { path, coin, hex, no_script_type } = payload;
    const address_n = pathUtils.validatePath(path);
    const named = coin ? CoinInfo.getBitcoinNetwork(coin) : undefined;
    validateCoinPath(named, address_n);
    // The coin may stay unknown without an error; coin_name is then undefined.
    const coinInfo = named ?? CoinInfo.getBitcoinNetwork(address_n);
    this.info = pathUtils.getLabel('Sign #NETWORK message', coinInfo);
    // Signing without a script type has firmware limits of its own, listed under another name.
    const feature = no_script_type ? 'aopp' : this.name;
    this.firmwareRange = getFirmwareRange(feature, coinInfo, this.firmwareRange);

    const scriptType = pathUtils.getScriptType(address_n);
    // A message is signed with one key, so a multisig path is treated as a plain one:
    // SPENDMULTISIG becomes SPENDADDRESS, and SPENDWITNESS stays.
    this.params = {
      address_n,
      message: encodeMessage(payload.message, hex),
      coin_name: coinInfo?.name,
      script_type: scriptType === 'SPENDMULTISIG' ? 'SPENDADDRESS' : scriptType,
      no_script_type,
    };
  }

  async run() {
    const commands = this.device.getCommands();
    const { message } = await commands.typedCall('SignMessage', 'MessageSignature', this.params);
    // The device answers in hexadecimal: '00ff' is the bytes 0 and 255, which give 'AP8='.
    return { address: message.address, signature: base64.encode(hexToBytes(message.signature)) };
  }
}
