/*
 * Signs Cardano transactions in the way that the connected firmware understands. The constructor
 * turns the payload into `CardanoParams`, which needs no device. `run` then compares the features
 * that the transaction uses with the firmware, and hands the parameters to the streaming or the
 * legacy signer.
 */
import { CARDANO } from '../../../constants/index.ts';
import { CoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { getFirmwareRange } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';
import { ensureFeatureIsSupported, isFeatureSupported } from '../helpers/features.ts';
import type { CardanoParams } from './CardanoParams.ts';
import { type CardanoSignTransactionParams, readParams } from './readParams.ts';
import { type CardanoSignedTxData, signTx } from './signTx.ts';
import { signTxLegacy } from './signTxLegacy.ts';

const FEATURES = Object.freeze({
  SignStakePoolRegistrationAsOwner: ['0', '2.3.5'],
  ValidityIntervalStart: ['0', '2.3.5'],
  MultiassetOutputs: ['0', '2.3.5'],
  AuxiliaryData: ['0', '2.3.7'],
  ZeroTTL: ['0', '2.4.2'],
  ZeroValidityIntervalStart: ['0', '2.4.2'],
  TransactionStreaming: ['0', '2.4.2'],
  AuxiliaryDataHash: ['0', '2.4.2'],
  TokenMinting: ['0', '2.4.3'],
  Multisig: ['0', '2.4.3'],
} as const);

const { STAKE_POOL_REGISTRATION } = CARDANO.CardanoCertificateType;

/** The features that a transaction uses, in the order in which their lack is reported. */
const getUsedFeatures = (params: CardanoParams) => {
  // Some values count as two features: a `validityIntervalStart` of `0` is both
  // `ValidityIntervalStart` and `ZeroValidityIntervalStart`, and a hash as auxiliary data also
  // counts as `AuxiliaryData`. The more general one stands first. Empty token bundles and an empty
  // `mint` count as unused.
  const uses: [feature: keyof typeof FEATURES, isUsed: boolean][] = [
    [
      'SignStakePoolRegistrationAsOwner',
      params.certificatesWithPoolOwnersAndRelays.some(
        ({ certificate }) => certificate.type === STAKE_POOL_REGISTRATION,
      ),
    ],
    ['ValidityIntervalStart', params.validityIntervalStart !== undefined],
    ['MultiassetOutputs', params.outputsWithTokens.some(({ tokenBundle }) => tokenBundle?.length)],
    ['AuxiliaryData', params.auxiliaryData !== undefined],
    ['ZeroTTL', params.ttl === '0'],
    ['ZeroValidityIntervalStart', params.validityIntervalStart === '0'],
    ['AuxiliaryDataHash', Boolean(params.auxiliaryData?.hash)],
    ['TokenMinting', params.mint.length > 0],
    [
      'Multisig',
      params.additionalWitnessRequests.length > 0 ||
        params.signingMode === CARDANO.CardanoTxSigningMode.MULTISIG_TRANSACTION,
    ],
  ];
  return uses.filter(([, isUsed]) => isUsed).map(([feature]) => feature);
};

export class CardanoSignTransaction extends AbstractMethod<
  CardanoSignTransactionParams,
  CardanoSignedTxData
> {
  private readonly params: CardanoParams;

  constructor(message: CallMessage<CardanoSignTransactionParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('Cardano'), this.firmwareRange);
    this.info = 'Sign Cardano transaction';
    // Unusable parameters throw here, before the device is involved.
    this.params = readParams(message.payload);
  }

  async run() {
    // This has to come before signing, so that an unsupported transaction fails with the first
    // lacking feature and nothing has been sent.
    for (const feature of getUsedFeatures(this.params)) {
      ensureFeatureIsSupported(this.device, FEATURES, feature);
    }
    // Firmware 2.4.1 takes the legacy way, 2.4.2 and later the stream. By then the loop has
    // refused minting and multisig for the legacy signer, as they need 2.4.3.
    const sign = isFeatureSupported(this.device, FEATURES, 'TransactionStreaming') ? signTx : signTxLegacy;
    return sign(this.device.getCommands(), this.params);
  }
}
