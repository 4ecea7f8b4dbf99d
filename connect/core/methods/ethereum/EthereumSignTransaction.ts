/*
 * Signs an Ethereum transaction, legacy or EIP-1559. The constructor decides the type from the fee
 * fields, and that choice governs the firmware range, the validation rules and, through the type
 * tag stored in tx, the signing function that run calls. Values are checked in the caller's
 * notation first and normalised to bare hexadecimal afterwards.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { ethereumUtils, formatUtils, pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, type ParamSchemaEntry, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';
import { needed } from '../helpers/needed.ts';
import {
  type Eip1559Fields,
  type EthereumSignature,
  ethereumSignTx,
  ethereumSignTxEIP1559,
  type LegacyFields,
} from './ethereumSignTx.ts';

/** Every quantity in hexadecimal, with or without "0x". */
export interface EthereumTransaction extends LegacyFields {
  /**
   * Declared as undefined so that a legacy transaction can't carry the fee, and so that isEip1559
   * may read the field on either type.
   */
  maxFeePerGas?: undefined;
  maxPriorityFeePerGas?: undefined;
}

export interface EthereumTransactionEIP1559 extends Eip1559Fields {
  /**
   * Tolerated but without effect: the EIP-1559 rules don't check it, and it isn't sent.
   */
  gasPrice?: string;
}

export interface EthereumSignTransactionParams {
  path: string | number[];
  transaction: EthereumTransaction | EthereumTransactionEIP1559;
}

/**
 * The chainId is optional here, as a legacy signature can do without one; EIP-1559 requires it.
 */
const LEGACY_RULES: ParamSchemaEntry[] = [
  ...needed('string', 'to', 'value', 'gasLimit', 'gasPrice', 'nonce'),
  { name: 'data', type: 'string' },
  { name: 'chainId', type: 'number' },
  { name: 'txType', type: 'number' },
];

const EIP1559_RULES: ParamSchemaEntry[] = [
  ...needed('string', 'to', 'value', 'gasLimit', 'maxFeePerGas', 'maxPriorityFeePerGas', 'nonce'),
  { name: 'data', type: 'string' },
  ...needed('number', 'chainId'),
];

/**
 * Both fees must be non-empty. "0x0" counts as given, since it is a non-empty string, but with one
 * fee missing the legacy rules apply.
 */
const isEip1559 = (tx: EthereumSignTransactionParams['transaction']): tx is EthereumTransactionEIP1559 =>
  Boolean(tx.maxFeePerGas && tx.maxPriorityFeePerGas);

/** Whole bytes without prefix. A digit is never added to an address: that would make it another's. */
const strip = (value: unknown, name?: string): unknown => {
  if (typeof value === 'string') {
    const digits = formatUtils.stripHexPrefix(value);
    // "0x05208" becomes "005208" and "0x0" becomes "00"; the leading zero bytes are dropped again
    // when the message is built. An address short of a digit stays odd and gets refused.
    return digits.length % 2 && name !== 'to' && name !== 'address' ? `0${digits}` : digits;
  }
  // Items have no name, so storage keys are padded like quantities. Objects in the list go through
  // their entries, where "address" is recognised.
  if (Array.isArray(value)) return value.map((item) => strip(item));
  // Numbers such as chainId pass through unchanged.
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, strip(field, key)]));
};

/** Has a transaction signed; who asked for it puts the signature into it. */
export class EthereumSignTransaction extends AbstractMethod<
  EthereumSignTransactionParams,
  EthereumSignature
> {
  private readonly path: number[];
  private readonly tx: (LegacyFields & { type: 'legacy' }) | (Eip1559Fields & { type: 'eip1559' });

  constructor(message: CallMessage<EthereumSignTransactionParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    const { payload } = message;
    validateParams(payload, [
      { name: 'path', obligatory: true },
      { name: 'transaction', type: 'object', obligatory: true },
    ]);
    this.path = pathUtils.validatePath(payload.path, 3);
    const network = CoinInfo.getEthereumNetwork(this.path);
    this.info = ethereumUtils.getNetworkLabel('Sign #NETWORK transaction', network);

    const { transaction } = payload;
    const type = isEip1559(transaction) ? 'eip1559' : 'legacy';
    // EIP-1559 has a firmware range of its own, looked up by that name instead of the method's.
    const feature = type === 'eip1559' ? type : this.name;
    this.firmwareRange = getFirmwareRange(feature, network, this.firmwareRange);
    // Must precede strip, which lets values of a wrong type through without complaint.
    validateParams(transaction, type === 'eip1559' ? EIP1559_RULES : LEGACY_RULES);
    // Reached by legacy transactions alone, because the EIP-1559 rules have already thrown.
    if (transaction.chainId === undefined) {
      console.warn('BrenikConnect.ethereumSignTransaction: Missing chainId parameter!');
    }
    // The type comes last in the spread, so a field of that name in the caller's transaction can't
    // override it.
    this.tx = { ...(strip(transaction) as LegacyFields & Eip1559Fields), type };
  }

  async run() {
    const commands = this.device.getCommands();
    return this.tx.type === 'eip1559'
      ? ethereumSignTxEIP1559(commands, this.path, this.tx)
      : ethereumSignTx(commands, this.path, this.tx);
  }
}
