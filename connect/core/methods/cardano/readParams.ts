import { ERRORS, PROTO } from '../../../constants/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import type { CardanoParams } from './CardanoParams.ts';
import { gatherWitnessPaths } from './gatherWitnessPaths.ts';
import { type CardanoAssetGroup, tokenBundleToProto, validateTokenBundle } from './tokenBundle.ts';
import { type CardanoAuxiliaryData, transformAuxiliaryData } from './transformAuxiliaryData.ts';
import { type CardanoCertificate, transformCertificate } from './transformCertificate.ts';
import { type CardanoOutput, transformOutput } from './transformOutput.ts';

type Path = string | number[];

/** Amounts and slots are decimal text; hashes and keys are in hexadecimal. */
export interface CardanoSignTransactionParams {
  /** One of `CARDANO.CardanoTxSigningMode`. */
  signingMode: number;
  inputs: { prev_hash: string; prev_index: number; path?: Path }[];
  outputs: CardanoOutput[];
  fee: string;
  ttl?: string;
  certificates?: CardanoCertificate[];
  withdrawals?: { path?: Path; scriptHash?: string; amount: string }[];
  mint?: CardanoAssetGroup[];
  validityIntervalStart?: string;
  protocolMagic: number;
  networkId: number;
  /** Keys that sign although no part of the transaction shows that they have to. */
  additionalWitnessRequests?: Path[];
  /** One of `PROTO.Enum_CardanoDerivationType`. */
  derivationType?: number;
  auxiliaryData?: CardanoAuxiliaryData;
}

const readInput = (input: CardanoSignTransactionParams['inputs'][number]) => {
  validateParams(input, [
    { name: 'prev_hash', type: 'string', obligatory: true },
    { name: 'prev_index', type: 'number', obligatory: true },
  ]);
  const { prev_hash, prev_index, path } = input;
  return { input: { prev_hash, prev_index }, path: path ? pathUtils.validatePath(path, 5) : undefined };
};

const readWithdrawal = (
  withdrawal: NonNullable<CardanoSignTransactionParams['withdrawals']>[number],
): CardanoParams['withdrawals'][number] => {
  validateParams(withdrawal, [
    { name: 'amount', type: 'amount', obligatory: true },
    { name: 'scriptHash', type: 'string' },
  ]);
  const { path, amount, scriptHash } = withdrawal;
  return { path: path ? pathUtils.validatePath(path, 5) : undefined, amount, script_hash: scriptHash };
};

export const readParams = (payload: CardanoSignTransactionParams): CardanoParams => {
  if (Object.hasOwn(payload, 'metadata')) {
    throw ERRORS.invalidParameter('Metadata field has been replaced by auxiliaryData.');
  }
  if (payload.auxiliaryData && Object.hasOwn(payload.auxiliaryData, 'blob')) {
    throw ERRORS.invalidParameter('Auxiliary data can now only be sent as a hash.');
  }
  validateParams(payload, [
    { name: 'signingMode', type: 'number', obligatory: true },
    { name: 'inputs', type: 'array', obligatory: true },
    { name: 'outputs', type: 'array', obligatory: true, allowEmpty: true },
    { name: 'fee', type: 'amount', obligatory: true },
    { name: 'ttl', type: 'amount' },
    { name: 'certificates', type: 'array', allowEmpty: true },
    { name: 'withdrawals', type: 'array', allowEmpty: true },
    { name: 'mint', type: 'array', allowEmpty: true },
    { name: 'validityIntervalStart', type: 'amount' },
    { name: 'protocolMagic', type: 'number', obligatory: true },
    { name: 'networkId', type: 'number', obligatory: true },
    { name: 'additionalWitnessRequests', type: 'array', allowEmpty: true },
    { name: 'derivationType', type: 'number' },
    { name: 'auxiliaryData', type: 'object' },
  ]);

  const { signingMode, mint = [], auxiliaryData } = payload;
  validateTokenBundle(mint);
  const signers = {
    inputsWithPath: payload.inputs.map(readInput),
    outputsWithTokens: payload.outputs.map(transformOutput),
    certificatesWithPoolOwnersAndRelays: (payload.certificates ?? []).map(transformCertificate),
    withdrawals: (payload.withdrawals ?? []).map(readWithdrawal),
    additionalWitnessRequests: (payload.additionalWitnessRequests ?? []).map((path) =>
      pathUtils.validatePath(path, 3),
    ),
  };
  return {
    ...signers,
    signingMode,
    fee: payload.fee,
    ttl: payload.ttl,
    mint: tokenBundleToProto(mint),
    auxiliaryData: auxiliaryData && transformAuxiliaryData(auxiliaryData),
    validityIntervalStart: payload.validityIntervalStart,
    protocolMagic: payload.protocolMagic,
    networkId: payload.networkId,
    witnessPaths: gatherWitnessPaths(signers, signingMode),
    derivationType: payload.derivationType ?? PROTO.Enum_CardanoDerivationType.ICARUS_BRENIK,
  };
};
