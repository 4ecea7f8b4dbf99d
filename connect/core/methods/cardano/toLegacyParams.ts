import { ERRORS } from '../../../constants/index.ts';
import type { MessageInput } from '../../../device/index.ts';
import type { CardanoParams } from './CardanoParams.ts';
import type { AssetGroupWithTokens } from './tokenBundle.ts';

const toLegacyTokens = (groups: AssetGroupWithTokens[]) =>
  groups.map(({ policyId, tokens }) => ({
    policy_id: policyId,
    tokens: tokens.map(({ asset_name_bytes, amount }) => {
      if (!amount) throw ERRORS.invalidParameter('Tokens must contain an amount for legacy firmware');
      return { asset_name_bytes, amount };
    }),
  }));

/** The whole transaction in the one message that older firmware takes. */
export const toLegacyParams = (params: CardanoParams): MessageInput<'CardanoSignTx'> => ({
  inputs: params.inputsWithPath.map(({ input, path }) => ({ ...input, address_n: path })),
  outputs: params.outputsWithTokens.map(({ output, tokenBundle = [] }) => ({
    amount: output.amount,
    address: output.address,
    address_parameters: output.address_parameters,
    token_bundle: toLegacyTokens(tokenBundle),
  })),
  fee: params.fee,
  ttl: params.ttl,
  certificates: params.certificatesWithPoolOwnersAndRelays.map(
    ({ certificate: { type, path, pool, pool_parameters }, poolOwners, poolRelays }) => ({
      type,
      path,
      pool,
      pool_parameters: pool_parameters && { ...pool_parameters, owners: poolOwners, relays: poolRelays },
    }),
  ),
  withdrawals: params.withdrawals.map(({ path, amount }) => {
    if (!path) throw ERRORS.invalidParameter('Withdrawal must contain a path for legacy firmware');
    return { path, amount };
  }),
  auxiliary_data: params.auxiliaryData && {
    catalyst_registration_parameters: params.auxiliaryData.catalyst_registration_parameters,
  },
  validity_interval_start: params.validityIntervalStart,
  protocol_magic: params.protocolMagic,
  network_id: params.networkId,
});
