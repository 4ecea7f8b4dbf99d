import { PROTO } from '../../../constants/index.ts';
import type { DeviceCommands, MessageInput, MessageName } from '../../../device/index.ts';
import type { CardanoParams } from './CardanoParams.ts';
import type { AssetGroupWithTokens } from './tokenBundle.ts';

export interface CardanoWitness {
  /** One of `CARDANO.CardanoTxWitnessType`. */
  type: number;
  pubKey: string;
  signature: string;
  /** Only of keys of the Byron era. */
  chainCode: string | null;
}

export interface CardanoSignedTxData {
  hash: string;
  witnesses: CardanoWitness[];
  /** What the device has added to a voting registration. */
  auxiliaryDataSupplement?: {
    /** One of `PROTO.Enum_CardanoTxAuxiliaryDataSupplementType`. */
    type: number;
    auxiliaryDataHash: string;
    catalystSignature: string;
  };
}

/** Signs with the device of today, which gets the transaction item by item. */
export const signTx = async (
  commands: DeviceCommands,
  params: CardanoParams,
): Promise<CardanoSignedTxData> => {
  const send = <Name extends MessageName>(type: Name, message: MessageInput<Name>) =>
    commands.typedCall(type, 'CardanoTxItemAck', message);

  const sendTokens = async (groups: AssetGroupWithTokens[]) => {
    for (const { policyId, tokens } of groups) {
      await send('CardanoAssetGroup', { policy_id: policyId, tokens_count: tokens.length });
      for (const token of tokens) await send('CardanoToken', token);
    }
  };

  const { auxiliaryData, mint } = params;
  await send('CardanoSignTxInit', {
    signing_mode: params.signingMode,
    protocol_magic: params.protocolMagic,
    network_id: params.networkId,
    inputs_count: params.inputsWithPath.length,
    outputs_count: params.outputsWithTokens.length,
    fee: params.fee,
    ttl: params.ttl,
    certificates_count: params.certificatesWithPoolOwnersAndRelays.length,
    withdrawals_count: params.withdrawals.length,
    has_auxiliary_data: Boolean(auxiliaryData),
    validity_interval_start: params.validityIntervalStart,
    witness_requests_count: params.witnessPaths.length,
    minting_asset_groups_count: mint.length,
    derivation_type: params.derivationType,
  });

  for (const { input } of params.inputsWithPath) await send('CardanoTxInput', input);
  for (const { output, tokenBundle } of params.outputsWithTokens) {
    await send('CardanoTxOutput', output);
    await sendTokens(tokenBundle ?? []);
  }
  for (const item of params.certificatesWithPoolOwnersAndRelays) {
    await send('CardanoTxCertificate', item.certificate);
    for (const owner of item.poolOwners) await send('CardanoPoolOwner', owner);
    for (const relay of item.poolRelays) await send('CardanoPoolRelayParameters', relay);
  }
  for (const withdrawal of params.withdrawals) await send('CardanoTxWithdrawal', withdrawal);

  const signed: Omit<CardanoSignedTxData, 'hash'> = { witnesses: [] };
  if (auxiliaryData) {
    const reply = await commands.typedCall(
      'CardanoTxAuxiliaryData',
      'CardanoTxAuxiliaryDataSupplement',
      auxiliaryData,
    );
    const { type, auxiliary_data_hash, catalyst_signature } = reply.message;
    if (type !== 'NONE') {
      signed.auxiliaryDataSupplement = {
        type: PROTO.Enum_CardanoTxAuxiliaryDataSupplementType[type],
        auxiliaryDataHash: auxiliary_data_hash!,
        catalystSignature: catalyst_signature!,
      };
    }
    await send('CardanoTxHostAck', {});
  }
  if (mint.length) {
    await send('CardanoTxMint', { asset_groups_count: mint.length });
    await sendTokens(mint);
  }

  for (const path of params.witnessPaths) {
    const reply = await commands.typedCall('CardanoTxWitnessRequest', 'CardanoTxWitnessResponse', { path });
    const { type, pub_key, signature, chain_code } = reply.message;
    signed.witnesses.push({
      type: PROTO.Enum_CardanoTxWitnessType[type],
      pubKey: pub_key,
      signature,
      chainCode: chain_code,
    });
  }
  const { message } = await commands.typedCall('CardanoTxHostAck', 'CardanoTxBodyHash', {});
  await commands.typedCall('CardanoTxHostAck', 'CardanoSignTxFinished', {});
  return { hash: message.tx_hash, ...signed };
};
