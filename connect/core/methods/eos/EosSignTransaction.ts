/*
 * Signs one EOS transaction. The constructor checks the parameters and serialises the whole
 * transaction, and run then passes the prepared path and actions to signTx, which holds the
 * dialogue with the device.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { Messages } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';
import { type EosTransaction, signTx, type ValidTransaction, validate } from './eosSignTx.ts';

export interface EosSignTransactionParams {
  path: string | number[];
  transaction: EosTransaction;
}

export class EosSignTransaction extends AbstractMethod<EosSignTransactionParams, Messages['EosSignedTx']> {
  private readonly path: number[];
  private readonly transaction: ValidTransaction;

  constructor(message: CallMessage<EosSignTransactionParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('EOS'), this.firmwareRange);
    this.info = 'Sign EOS transaction';
    const { payload } = message;
    validateParams(payload, [
      { name: 'path', obligatory: true },
      { name: 'transaction', type: 'object', obligatory: true },
    ]);
    this.path = pathUtils.validatePath(payload.path, 3);
    // Names, amounts and keys are converted here, so a mistyped one throws in the constructor,
    // before run sends anything to the device.
    this.transaction = validate(payload.transaction);
  }

  async run() {
    const { signature } = await signTx(this.device.getCommands(), this.path, this.transaction);
    // Picks out the signature, so any other field of the device's reply stays behind.
    return { signature };
  }
}
