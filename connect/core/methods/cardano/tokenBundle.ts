import { validateParams } from '../../../utils/validateParams.ts';

export interface CardanoAssetGroup {
  policyId: string;
  tokenAmounts: {
    assetNameBytes: string;
    /** In outputs. */
    amount?: string;
    /** In a mint; negative to burn. */
    mintAmount?: string;
  }[];
}

/** A group with its tokens as the device gets them. */
export interface AssetGroupWithTokens {
  policyId: string;
  tokens: { asset_name_bytes: string; amount?: string; mint_amount?: string }[];
}

export const validateTokenBundle = (groups: CardanoAssetGroup[]) => {
  for (const group of groups) {
    validateParams(group, [
      { name: 'policyId', type: 'string', obligatory: true },
      { name: 'tokenAmounts', type: 'array', obligatory: true },
    ]);
    for (const token of group.tokenAmounts) {
      validateParams(token, [
        { name: 'assetNameBytes', type: 'string', obligatory: true },
        { name: 'amount', type: 'amount' },
        { name: 'mintAmount', type: 'amount' },
      ]);
    }
  }
};

export const tokenBundleToProto = (groups: CardanoAssetGroup[]): AssetGroupWithTokens[] =>
  groups.map(({ policyId, tokenAmounts }) => ({
    policyId,
    tokens: tokenAmounts.map(({ assetNameBytes, amount, mintAmount }) => ({
      asset_name_bytes: assetNameBytes,
      amount,
      mint_amount: mintAmount,
    })),
  }));
