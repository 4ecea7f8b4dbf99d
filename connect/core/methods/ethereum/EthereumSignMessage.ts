/*
 * Signs a message with the key at an Ethereum path. The constructor validates the payload, finds
 * the network from the path and prepares the complete device message; run sends it and formats the
 * address in the reply.
 */
import { CoinInfo, type EthereumCoinInfo } from '../../../data/index.ts';
import type { MessageInput, Messages } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { ethereumUtils, pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';
import { encodeMessage } from '../helpers/encodeMessage.ts';

export interface EthereumSignMessageParams {
  path: string | number[];
  message: string;
  /** The message is given in hexadecimal. */
  hex?: boolean;
}

export class EthereumSignMessage extends AbstractMethod<
  EthereumSignMessageParams,
  Messages['EthereumMessageSignature']
> {
  private readonly params: MessageInput<'EthereumSignMessage'>;
  /**
   * Stays undefined when the path matches no known network.
   */
  private readonly coinInfo?: EthereumCoinInfo;

  constructor(message: CallMessage<EthereumSignMessageParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    const { payload } = message;
    validateParams(payload, [
      { name: 'path', obligatory: true },
      { name: 'message', type: 'string', obligatory: true },
      { name: 'hex', type: 'boolean' },
    ]);
    // Comes before the network lookup, which needs the path as an array of numbers, while the
    // payload may give it as a string.
    const address_n = pathUtils.validatePath(payload.path, 3);
    this.coinInfo = CoinInfo.getEthereumNetwork(address_n);
    this.firmwareRange = getFirmwareRange(this.name, this.coinInfo, this.firmwareRange);
    this.info = ethereumUtils.getNetworkLabel('Sign #NETWORK message', this.coinInfo);
    // The hex flag tells encodeMessage how to read the text: "6869" is two bytes with it and four
    // characters without.
    this.params = { address_n, message: encodeMessage(payload.message, payload.hex) };
  }

  async run() {
    const commands = this.device.getCommands();
    const reply = await commands.typedCall('EthereumSignMessage', 'EthereumMessageSignature', this.params);
    const { signature, address } = reply.message;
    // The address gets its checksum capitals, for which the network is passed along, while the
    // signature is returned as the device gave it.
    return { signature, address: ethereumUtils.toChecksumAddress(address, this.coinInfo) };
  }
}
