/*
 * Signs a Tezos operation with a single message to the device. The constructor checks the payload
 * and lets createTx build the complete message, so run has only to send it and unwrap the answer.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { MessageInput, Messages } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';
import { createTx, type TezosOperation } from './tezosSignTx.ts';

export interface TezosSignTransactionParams {
  path: string | number[];
  /** The block after which the operation may come. */
  branch: string;
  operation: TezosOperation;
}

export class TezosSignTransaction extends AbstractMethod<
  TezosSignTransactionParams,
  Messages['TezosSignedTx']
> {
  /**
   * Ready once the constructor is done. run sends it unchanged.
   */
  private readonly params: MessageInput<'TezosSignTx'>;

  constructor(message: CallMessage<TezosSignTransactionParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('Tezos'), this.firmwareRange);
    this.info = 'Sign Tezos transaction';
    const { payload } = message;
    // Looks only at the outer values. The fields inside operation are checked by createTx, part by
    // part.
    validateParams(payload, [
      { name: 'path', obligatory: true },
      { name: 'branch', type: 'string', obligatory: true },
      { name: 'operation', type: 'object', obligatory: true },
    ]);
    const address_n = pathUtils.validatePath(payload.path, 3);
    // Throws on a mistyped address, key or branch, so such a request fails before a device is
    // involved.
    this.params = createTx(address_n, payload.branch, payload.operation);
  }

  async run() {
    const commands = this.device.getCommands();
    return (await commands.typedCall('TezosSignTx', 'TezosSignedTx', this.params)).message;
  }
}
