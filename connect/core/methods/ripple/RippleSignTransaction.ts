/*
 * Signs one Ripple payment on the device. The constructor checks the payload from the outside in
 * and stores the finished device message in `params`, so bad input throws before the device is
 * involved. `run` sends that message and renames the fields of the answer for the caller.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { MessageInput } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';

/** Amounts are in drops, as decimal text. */
export interface RippleTransaction {
  fee?: string;
  flags?: number;
  sequence?: number;
  /** The last ledger that may hold the payment. */
  maxLedgerVersion?: number;
  payment: {
    amount: string;
    destination: string;
    destinationTag?: number;
  };
}

export interface RippleSignTransactionParams {
  path: string | number[];
  transaction: RippleTransaction;
}

export interface RippleSignedTx {
  serializedTx: string;
  signature: string;
}

export class RippleSignTransaction extends AbstractMethod<RippleSignTransactionParams, RippleSignedTx> {
  private readonly params: MessageInput<'RippleSignTx'>;

  constructor(message: CallMessage<RippleSignTransactionParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('Ripple'), this.firmwareRange);
    this.info = 'Sign Ripple transaction';

    const { payload } = message;
    validateParams(payload, [
      { name: 'path', obligatory: true },
      { name: 'transaction', type: 'object', obligatory: true },
    ]);
    const address_n = pathUtils.validatePath(payload.path, 5);
    const { fee, flags, sequence, maxLedgerVersion, payment } = payload.transaction;
    // Has to come before the check of the payment's own fields, which needs `payment` to be an
    // object.
    validateParams(payload.transaction, [
      { name: 'fee', type: 'string' },
      { name: 'flags', type: 'number' },
      { name: 'sequence', type: 'number' },
      { name: 'maxLedgerVersion', type: 'number' },
      { name: 'payment', type: 'object', obligatory: true },
    ]);
    // Amounts must be text: 5 is refused, '5' is accepted.
    validateParams(payment, [
      { name: 'amount', type: 'string', obligatory: true },
      { name: 'destination', type: 'string', obligatory: true },
      { name: 'destinationTag', type: 'number' },
    ]);
    // Optional fields get no default here and stay undefined when absent, which keeps a
    // destination tag of 0 distinct from no tag.
    this.params = {
      address_n,
      fee,
      flags,
      sequence,
      last_ledger_sequence: maxLedgerVersion,
      payment: {
        amount: payment.amount,
        destination: payment.destination,
        destination_tag: payment.destinationTag,
      },
    };
  }

  async run() {
    const commands = this.device.getCommands();
    const { message } = await commands.typedCall('RippleSignTx', 'RippleSignedTx', this.params);
    // `serializedTx` is the complete signed transaction, which can be pushed to the network as it
    // is.
    return { serializedTx: message.serialized_tx, signature: message.signature };
  }
}
