import type { MessageInput } from '../../../device/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import {
  addressParametersToProto,
  type CardanoAddressParameters,
  validateAddressParameters,
} from './cardanoAddressParameters.ts';

export interface CardanoAuxiliaryData {
  hash?: string;
  /** To vote with a stake. */
  catalystRegistrationParameters?: {
    votingPublicKey: string;
    stakingPath: string | number[];
    rewardAddressParameters: CardanoAddressParameters;
    nonce: string;
  };
}

export const transformAuxiliaryData = (
  auxiliaryData: CardanoAuxiliaryData,
): MessageInput<'CardanoTxAuxiliaryData'> => {
  validateParams(auxiliaryData, [
    { name: 'hash', type: 'string' },
    { name: 'catalystRegistrationParameters', type: 'object' },
  ]);
  const { hash, catalystRegistrationParameters: registration } = auxiliaryData;
  if (!registration) return { hash };
  validateParams(registration, [
    { name: 'votingPublicKey', type: 'string', obligatory: true },
    { name: 'stakingPath', obligatory: true },
    { name: 'rewardAddressParameters', type: 'object', obligatory: true },
    { name: 'nonce', type: 'amount', obligatory: true },
  ]);
  validateAddressParameters(registration.rewardAddressParameters);
  return {
    hash,
    catalyst_registration_parameters: {
      voting_public_key: registration.votingPublicKey,
      staking_path: pathUtils.validatePath(registration.stakingPath, 3),
      reward_address_parameters: addressParametersToProto(registration.rewardAddressParameters),
      nonce: registration.nonce,
    },
  };
};
