/*
 * Signs one NEM transaction on the device. The constructor checks the payload and has `createTx`
 * build the whole device message, so input that it refuses throws before `run` sends anything.
 * `run` then needs a single call and returns the device's message unchanged.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { MessageInput, Messages } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';
import { createTx, type NEMTransaction } from './nemSignTx.ts';

export interface NEMSignTransactionParams {
  path: string | number[];
  transaction: NEMTransaction;
}

export class NEMSignTransaction extends AbstractMethod<NEMSignTransactionParams, Messages['NEMSignedTx']> {
  private readonly params: MessageInput<'NEMSignTx'>;

  constructor(message: CallMessage<NEMSignTransactionParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('NEM'), this.firmwareRange);
    this.info = 'Sign NEM transaction';
    const { payload } = message;
    validateParams(payload, [
      { name: 'path', obligatory: true },
      { name: 'transaction', type: 'object', obligatory: true },
    ]);
    // Has to follow the checks above, because `createTx` reads the type off the transaction at
    // once. A path such as m/44'/43'/0' has the three components asked for.
    this.params = createTx(payload.transaction, pathUtils.validatePath(payload.path, 3));
  }

  async run() {
    const commands = this.device.getCommands();
    return (await commands.typedCall('NEMSignTx', 'NEMSignedTx', this.params)).message;
  }
}
