import type { MessageId } from '@orvel/content';
import { BigNumber } from 'bignumber.js';
import type { FormFeeInfo, FormFeeLevel, NetworkFees } from '../../state/wallet/FeesState.ts';
import type { SendFormValues } from '../../state/wallet/SendState.ts';
import type { RbfParams } from '../../state/wallet/WalletTransaction.ts';
import type { NetworkType } from '../../tables/NETWORKS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { GWEI_DECIMALS } from '../transaction/ethereumFields.ts';
import { toPlainNumber } from '../validation/numbers.ts';

export const FeeLevelLabel: Record<FormFeeLevel['label'], MessageId> = {
  low: 'FEE_LEVEL_LOW',
  economy: 'FEE_LEVEL_ECONOMY',
  normal: 'FEE_LEVEL_NORMAL',
  high: 'FEE_LEVEL_HIGH',
  custom: 'FEE_LEVEL_CUSTOM',
};

const UNITS: Record<NetworkType, string> = { bitcoin: 'sat/B', ethereum: 'GWEI', ripple: 'Drops' };

export const feeUnitLabel = (networkType: NetworkType): string => UNITS[networkType];

/** Until a payment at this level is in a block, about. Not above 0 where the network doesn't tell. */
export const getSecondsToBlock = (
  { blockTime }: Pick<NetworkFees, 'blockTime'>,
  { blocks }: Pick<FormFeeLevel, 'blocks'>,
): number => (blocks > 0 ? blockTime * blocks * 60 : 0);

export const customLevel = (feePerUnit: string, feeLimit?: string): FormFeeLevel => ({
  label: 'custom',
  feePerUnit: toPlainNumber(feePerUnit),
  blocks: -1,
  ...(feeLimit !== undefined && { feeLimit }),
});

const toGwei = (wei: string) =>
  new Decimal(wei).integerValue(BigNumber.ROUND_CEIL).shiftedBy(-GWEI_DECIMALS).toFixed();

/** The levels that a form offers. Ethereum's come in wei and are offered in gwei. */
const buildFormFeeLevels = (networkType: NetworkType, { levels }: NetworkFees): FormFeeLevel[] => {
  const named =
    networkType === 'ethereum'
      ? levels.map((level) => ({ ...level, feePerUnit: toGwei(level.feePerUnit) }))
      : levels;
  return [...named, customLevel('0')];
};

export const getFormFeeInfo = (networkType: NetworkType, fees: NetworkFees): FormFeeInfo => {
  const levels = buildFormFeeLevels(networkType, fees);
  const estimates = levels.slice(0, -1).map(({ feePerUnit }) => feePerUnit);
  // The gas price is often far below the minimum in the coin's record.
  const minFee = networkType === 'ethereum' ? Decimal.min(fees.minFee, ...estimates).toNumber() : fees.minFee;
  return { ...fees, minFee, levels };
};

/** Nodes take a replacement only for a tenth more. */
const ETHEREUM_LEAST_BUMP = '1.1';

/** The levels of a fee bump, with the old rate included. */
export const rbfFeeInfo = (
  networkType: NetworkType,
  fees: NetworkFees,
  { feeRate }: RbfParams,
): FormFeeInfo => {
  const info = getFormFeeInfo(networkType, fees);
  const old = new Decimal(feeRate);
  const raise = (minFee: BigNumber, getRate: (rate: string) => BigNumber) => ({
    ...info,
    minFee: minFee.toNumber(),
    levels: info.levels.map((level) => ({ ...level, feePerUnit: getRate(level.feePerUnit).toFixed() })),
  });
  if (networkType === 'bitcoin') return raise(old.plus(fees.minFee), (rate) => old.plus(rate));
  if (networkType !== 'ethereum') return info;
  const least = old.times(ETHEREUM_LEAST_BUMP).decimalPlaces(GWEI_DECIMALS, BigNumber.ROUND_CEIL);
  return raise(least, (rate) => Decimal.max(rate, least));
};

/** The named levels, and the custom one when it is chosen. */
export const getLevelsToCompose = (
  { selectedFee, feePerUnit, feeLimit }: SendFormValues,
  { levels }: FormFeeInfo,
): FormFeeLevel[] => [
  ...levels.filter(({ label }) => label !== 'custom'),
  ...(selectedFee === 'custom' ? [customLevel(feePerUnit, feeLimit)] : []),
];
