import type { FormFeeInfo, FormFeeLevel } from '../../state/wallet/FeesState.ts';
import type {
  ComposedLevels,
  ComposeState,
  PrecomposedTx,
  SendFormValues,
} from '../../state/wallet/SendState.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { needsLowerFee } from '../../utils/send/composedLevels.ts';
import { customLevel, getLevelsToCompose } from '../../utils/send/feeLevels.ts';
import { findHighestFee } from '../../utils/send/findHighestFee.ts';
import {
  getTokenBalance,
  precomposeEthereumLevel,
  precomposeRippleLevel,
  singleOutputRequest,
} from '../../utils/send/singleOutput.ts';
import { ETHEREUM_BASE_GAS_LIMIT, getEthereumCall } from '../../utils/transaction/ethereumFields.ts';
import type { Thunk } from '../Thunk.ts';

type Compose = (values: SendFormValues, state: ComposeState) => Thunk<Promise<ComposedLevels | undefined>>;

/** Until the backend has a better guess. */
const TOKEN_GAS_LIMIT = '200000';

const composeLevels = async (
  levels: FormFeeLevel[],
  { minFee }: FormFeeInfo,
  compose: (level: FormFeeLevel) => PrecomposedTx,
): Promise<ComposedLevels> => {
  const composed: ComposedLevels = Object.fromEntries(levels.map((level) => [level.label, compose(level)]));
  const dearest = levels.at(-1);
  if (!dearest || !needsLowerFee(composed)) return composed;
  const custom = await findHighestFee({ top: dearest.feePerUnit, minFee }, (rate) =>
    compose(customLevel(rate, levels[0]?.feeLimit)),
  );
  return custom ? { ...composed, custom } : composed;
};

export const composeEthereumTransaction: Compose =
  (values, state) =>
  async (_dispatch, _getState, { connect }) => {
    const { account, feeInfo } = state;
    const output = singleOutputRequest(values, state);
    if (!output) return undefined;
    const { address, token, amount = token ? getTokenBalance(token) : '1' } = output;

    const call = getEthereumCall(address || account.descriptor, amount, token, values.ethereumDataHex);
    const estimate = await connect.blockchainEstimateFee({
      coin: account.symbol,
      request: { blocks: [2], specific: { from: account.descriptor, data: '', ...call } },
    });
    const estimated = estimate.success ? estimate.payload.levels[0]?.feeLimit : undefined;
    let gasLimit = token && TOKEN_GAS_LIMIT;
    if (estimated) gasLimit = new Decimal(estimated).times(values.ethereumAdjustGasLimit || 1).toFixed(0);
    // A call may fail its estimate just because its original is pending, and would then run out of gas.
    const replacedLimit = values.rbfParams?.ethereumGasLimit;
    if (replacedLimit) gasLimit = Decimal.max(estimated ?? 0, replacedLimit).toFixed();

    const levels = getLevelsToCompose(values, feeInfo).map((level) => ({
      ...level,
      feeLimit:
        (level.label === 'custom' && level.feeLimit) || gasLimit || level.feeLimit || ETHEREUM_BASE_GAS_LIMIT,
    }));
    return composeLevels(levels, feeInfo, (level) => {
      const result = precomposeEthereumLevel(account, output, level);
      return result.type === 'error' ? result : { ...result, estimatedFeeLimit: gasLimit };
    });
  };

export const composeRippleTransaction: Compose =
  (values, state) =>
  async (_dispatch, _getState, { connect }) => {
    const { account, feeInfo } = state;
    const output = singleOutputRequest(values, state);
    if (!output) return undefined;

    const receiver = output.address
      ? await connect.getAccountInfo({ descriptor: output.address, coin: account.symbol })
      : undefined;
    const reserve = receiver?.success && receiver.payload.empty ? receiver.payload.misc?.reserve : undefined;
    return composeLevels(getLevelsToCompose(values, feeInfo), feeInfo, (level) =>
      precomposeRippleLevel(account, output, level, reserve),
    );
  };
