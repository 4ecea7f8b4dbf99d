import type { MessageInput } from '../../../device/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import {
  addressParametersToProto,
  type CardanoAddressParameters,
  validateAddressParameters,
} from './cardanoAddressParameters.ts';
import {
  type AssetGroupWithTokens,
  type CardanoAssetGroup,
  tokenBundleToProto,
  validateTokenBundle,
} from './tokenBundle.ts';

export interface CardanoOutput {
  address?: string;
  /** In place of the address, for the user's own: the device doesn't ask to confirm it. */
  addressParameters?: CardanoAddressParameters;
  amount: string;
  tokenBundle?: CardanoAssetGroup[];
}

export interface OutputWithTokens {
  output: MessageInput<'CardanoTxOutput'>;
  tokenBundle?: AssetGroupWithTokens[];
}

export const transformOutput = (output: CardanoOutput): OutputWithTokens => {
  validateParams(output, [
    { name: 'address', type: 'string' },
    { name: 'amount', type: 'amount', obligatory: true },
    { name: 'tokenBundle', type: 'array', allowEmpty: true },
  ]);
  const { address, addressParameters, amount, tokenBundle } = output;
  if (addressParameters) validateAddressParameters(addressParameters);
  if (tokenBundle) validateTokenBundle(tokenBundle);
  return {
    output: {
      amount,
      asset_groups_count: tokenBundle?.length ?? 0,
      ...(addressParameters
        ? { address_parameters: addressParametersToProto(addressParameters) }
        : { address }),
    },
    tokenBundle: tokenBundle && tokenBundleToProto(tokenBundle),
  };
};
