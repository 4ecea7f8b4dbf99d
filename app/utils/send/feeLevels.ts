import type { MessageId } from '@orvel/content';
import { BigNumber } from 'bignumber.js';
import type { FormFeeInfo, FormFeeLevel, NetworkFees } from '../../state/wallet/FeesState.ts';
import type { SendFormValues } from '../../state/wallet/SendState.ts';
import type { RbfParams } from '../../state/wallet/WalletTransaction.ts';
import type { NetworkEntry, NetworkType } from '../../tables/NETWORKS.ts';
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

type FeeRules = Pick<NetworkEntry, 'networkType' | 'hasBaseFee'>;

const toGwei = (wei: BigNumber.Value) =>
  new Decimal(wei).integerValue(BigNumber.ROUND_CEIL).shiftedBy(-GWEI_DECIMALS);

/** The estimate is the base fee of an earlier block. At that price, every other payment would miss the next one. */
const BASE_FEE_MARGIN = '1.25';
/** Estimates are exact to the wei, which nobody wants to read. */
const OFFERED_DIGITS = 4;

/** The levels that a form offers. Ethereum's come in wei and are offered in gwei. */
export const getFormFeeInfo = ({ networkType, hasBaseFee }: FeeRules, fees: NetworkFees): FormFeeInfo => {
  if (networkType !== 'ethereum') return { ...fees, levels: [...fees.levels, customLevel('0')] };
  const offer = (estimate: string) => {
    const price = toGwei(new Decimal(estimate).times(hasBaseFee ? BASE_FEE_MARGIN : 1));
    return Decimal.min(price.precision(OFFERED_DIGITS, BigNumber.ROUND_CEIL), fees.maxFee).toFixed();
  };
  // The gas price is often far below the minimum in the coin's record.
  const minFee = Decimal.min(fees.minFee, ...fees.levels.map(({ feePerUnit }) => toGwei(feePerUnit)));
  return {
    ...fees,
    minFee: minFee.toNumber(),
    levels: [
      ...fees.levels.map((level) => ({ ...level, feePerUnit: offer(level.feePerUnit) })),
      customLevel('0'),
    ],
  };
};

/** The estimate behind a form's levels, in its unit: at a lower rate, a payment waits for as long as fees stay. */
export const getBaseFee = ({ hasBaseFee }: FeeRules, { levels }: FormFeeInfo): BigNumber =>
  new Decimal((hasBaseFee && levels[0]?.feePerUnit) || 0)
    .div(BASE_FEE_MARGIN)
    .decimalPlaces(GWEI_DECIMALS, BigNumber.ROUND_CEIL);

/** Nodes take a replacement only for a tenth more. */
const ETHEREUM_LEAST_BUMP = '1.1';

/** The levels of a fee bump, with the old rate included. */
export const rbfFeeInfo = (network: FeeRules, fees: NetworkFees, { feeRate }: RbfParams): FormFeeInfo => {
  const { networkType } = network;
  const info = getFormFeeInfo(network, fees);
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
