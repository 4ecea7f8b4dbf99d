/*
 * Signs a Binance transaction on the device. The constructor checks the path and the transaction
 * and keeps them in their valid form; run then hands both to signTx, which talks to the device.
 * Bad parameters therefore fail before any message is sent.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { Messages } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';
import { type BinanceTransaction, signTx, type ValidTransaction, validate } from './binanceSignTx.ts';

export interface BinanceSignTransactionParams {
  path: string;
  transaction: BinanceTransaction;
}

export class BinanceSignTransaction extends AbstractMethod<
  BinanceSignTransactionParams,
  Messages['BinanceSignedTx']
> {
  private readonly path: number[];
  private readonly transaction: ValidTransaction;

  constructor(message: CallMessage<BinanceSignTransactionParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('BNB'), this.firmwareRange);
    this.info = 'Sign Binance transaction';
    const { payload } = message;
    // Has to come before validate, which takes fields out of the transaction and needs it to be
    // there.
    validateParams(payload, [
      { name: 'path', type: 'string', obligatory: true },
      { name: 'transaction', type: 'object', obligatory: true },
    ]);
    this.path = pathUtils.validatePath(payload.path, 3);
    // Keeps the ordered list of messages, not the object that the caller sent.
    this.transaction = validate(payload.transaction);
  }

  async run() {
    return signTx(this.device.getCommands(), this.path, this.transaction);
  }
}
