import type { FormFeeLevel } from '../../state/wallet/FeesState.ts';
import type {
  ComposedLevels,
  ComposeState,
  PrecomposedTx,
  SendFormValues,
} from '../../state/wallet/SendState.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { needsLowerFee } from '../../utils/send/composedLevels.ts';
import { customLevel, getBaseFee, getLevelsToCompose } from '../../utils/send/feeLevels.ts';
import { findHighestFee } from '../../utils/send/findHighestFee.ts';
import { getSpendableEther } from '../../utils/send/getSpendableEther.ts';
import {
  FAILS_ON_CHAIN,
  getTokenBalance,
  LACKS_GAS_LIMIT,
  precomposeEthereumLevel,
  precomposeRippleLevel,
  singleOutputRequest,
} from '../../utils/send/singleOutput.ts';
import { ETHEREUM_BASE_GAS_LIMIT, getEthereumCall } from '../../utils/transaction/ethereumFields.ts';
import type { Thunk } from '../Thunk.ts';
import { estimateGas } from './estimateGas.ts';

type Compose = (values: SendFormValues, state: ComposeState) => Thunk<Promise<ComposedLevels | undefined>>;

/** For a contract call without an estimate. Hardly any needs more. */
const CALL_GAS_LIMIT = '200000';
/** Added to the estimate: the transfer costs more if its receiver has no tokens left by then. */
const TOKEN_GAS_MARGIN = 20_000;
/** The part of the balance that gas is estimated for when all is sent: the rest is for the fee. */
const SENDABLE_PART = '0.9';

const composeLevels = async (
  levels: FormFeeLevel[],
  { network, feeInfo }: ComposeState,
  compose: (level: FormFeeLevel) => PrecomposedTx,
): Promise<ComposedLevels> => {
  const composed: ComposedLevels = Object.fromEntries(levels.map((level) => [level.label, compose(level)]));
  const dearest = levels.at(-1);
  if (!dearest || !needsLowerFee(composed)) return composed;
  // Who is short of funds couldn't raise the fee of a payment that no block takes.
  const minFee = Decimal.max(feeInfo.minFee, getBaseFee(network, feeInfo)).toNumber();
  const custom = await findHighestFee({ top: dearest.feePerUnit, minFee }, (rate) =>
    compose(customLevel(rate, levels[0]?.feeLimit)),
  );
  return custom ? { ...composed, custom } : composed;
};

export const composeEthereumTransaction: Compose = (values, state) => async (dispatch, getState) => {
  const { account, feeInfo } = state;
  const output = singleOutputRequest(values, state);
  if (!output) return undefined;
  const { address, token, amount = token ? getTokenBalance(token) : undefined } = output;
  const known = getAccountTransactions(getState().wallet.transactions.transactions, account);
  // A bump's form keeps the account as it was when it opened, with what could be spent then.
  const payer = values.rbfParams
    ? account
    : { ...account, availableBalance: getSpendableEther(account, known) };

  const getCall = (value: string) => ({
    from: account.descriptor,
    data: '',
    ...getEthereumCall(address || account.descriptor, value, token, values.ethereumDataHex),
  });
  // Without an amount, the second question is for nearly all: contracts may refuse a tiny payment.
  const most = new Decimal(payer.availableBalance).times(SENDABLE_PART).toFixed(0, Decimal.ROUND_FLOOR);
  const { limit: estimated, problem } = await dispatch(
    estimateGas(account.symbol, getCall(amount ?? '1'), getCall(amount ?? most)),
  );
  let gasLimit = token && CALL_GAS_LIMIT;
  if (estimated) {
    gasLimit = new Decimal(estimated)
      .times(values.ethereumAdjustGasLimit || 1)
      .plus(token ? TOKEN_GAS_MARGIN : 0)
      .toFixed(0);
  }
  // A call may fail its estimate just because its original is pending, and would then run out of gas.
  const replacedLimit = values.rbfParams?.ethereumGasLimit;
  if (replacedLimit) gasLimit = Decimal.max(estimated ?? 0, replacedLimit).toFixed();
  const isJudged = !!address && !values.rbfParams;
  const fails = isJudged && problem === 'fails';
  const isUnknown = problem === 'refused' || (problem === 'unanswered' && !token);
  const lacksLimit = isJudged && isUnknown && !(values.selectedFee === 'custom' && values.feeLimit);

  const levels = getLevelsToCompose(values, feeInfo).map((level) => {
    const typed = level.label === 'custom' && level.feeLimit;
    // The limit may have been typed for an earlier payment, which needed less.
    if (typed) return { ...level, feeLimit: Decimal.max(typed, (estimated && gasLimit) || 0).toFixed() };
    const usual = values.ethereumDataHex ? CALL_GAS_LIMIT : level.feeLimit || ETHEREUM_BASE_GAS_LIMIT;
    return { ...level, feeLimit: gasLimit || usual };
  });
  return composeLevels(levels, state, (level) => {
    const result = precomposeEthereumLevel(payer, output, level);
    if (result.type === 'error') return result;
    if (fails) return FAILS_ON_CHAIN;
    return lacksLimit ? LACKS_GAS_LIMIT : { ...result, estimatedFeeLimit: gasLimit };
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
    return composeLevels(getLevelsToCompose(values, feeInfo), state, (level) =>
      precomposeRippleLevel(account, output, level, reserve),
    );
  };
