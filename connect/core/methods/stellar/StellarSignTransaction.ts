/*
 * Takes a Stellar signing request from its raw payload to a public key and signature. The
 * constructor checks the outer shape of the payload and the path, which needs no device. Once a
 * device is there, run first makes sure that it supports the operations used, then leaves the
 * conversation with it to stellarSignTx.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';
import { ensureFeatureIsSupported } from '../helpers/features.ts';
import { type StellarTransaction, stellarSignTx } from './stellarSignTx.ts';

export interface StellarSignTransactionParams {
  path: string | number[];
  networkPassphrase: string;
  transaction: StellarTransaction;
}

export interface StellarSignedTx {
  publicKey: string;
  signature: string;
}

/** Operations that came later than the rest. */
const FEATURES = Object.freeze({
  manageBuyOffer: ['1.10.4', '2.4.3'],
  pathPaymentStrictSend: ['1.10.4', '2.4.3'],
} as const);

export class StellarSignTransaction extends AbstractMethod<StellarSignTransactionParams, StellarSignedTx> {
  private readonly path: number[];
  private readonly networkPassphrase: string;
  private readonly transaction: StellarTransaction;

  constructor(message: CallMessage<StellarSignTransactionParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('Stellar'), this.firmwareRange);
    this.info = 'Sign Stellar transaction';
    const { payload } = message;
    // Only the presence and type of the three values are checked here. The contents of the
    // transaction are checked by stellarSignTx.
    validateParams(payload, [
      { name: 'path', obligatory: true },
      { name: 'networkPassphrase', type: 'string', obligatory: true },
      { name: 'transaction', type: 'object', obligatory: true },
    ]);
    this.path = pathUtils.validatePath(payload.path, 3);
    this.networkPassphrase = payload.networkPassphrase;
    this.transaction = payload.transaction;
  }

  /**
   * Needs this.device, so it is called from run and not from the constructor. It comes before the
   * first message, so an unsupported operation fails before the user is asked to confirm anything.
   */
  private ensureFirmwareSupportsParams() {
    for (const name of ['manageBuyOffer', 'pathPaymentStrictSend'] as const) {
      // The list itself is checked only later, in stellarSignTx, so a missing one is passed over
      // here.
      if (this.transaction.operations?.some(({ type }) => type === name)) {
        ensureFeatureIsSupported(this.device, FEATURES, name);
      }
    }
  }

  async run() {
    this.ensureFirmwareSupportsParams();
    const commands = this.device.getCommands();
    const signed = await stellarSignTx(commands, this.path, this.networkPassphrase, this.transaction);
    return { publicKey: signed.public_key, signature: signed.signature };
  }
}
