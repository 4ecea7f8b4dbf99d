/*
 * Turns a send form into a Bitcoin payment for each fee level by asking the connect library.
 * `composeLevels` does one round for all levels and, where a lower fee is needed, looks for a rate
 * that it adds as `custom`. A replacement goes through it up to twice: first with the account
 * paying the increase, then with a receiver's amount reduced, and the second round only fills
 * levels that the first could not pay. Undefined means that there was nothing to compose or that
 * the library's call failed.
 */
import type { PrecomposedTransaction } from '@orvel/connect';
import { BigNumber } from 'bignumber.js';
import type { FormFeeLevel } from '../../state/wallet/FeesState.ts';
import type {
  ComposedLevels,
  ComposeState,
  FailedTx,
  PrecomposedTx,
  SendFormValues,
} from '../../state/wallet/SendState.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { formatNetworkAmount } from '../../utils/amount/formatNetworkAmount.ts';
import { getPayableLevel, needsLowerFee } from '../../utils/send/composedLevels.ts';
import { customLevel, getLevelsToCompose } from '../../utils/send/feeLevels.ts';
import { findHighestFee } from '../../utils/send/findHighestFee.ts';
import { getBitcoinRequests } from '../../utils/send/getBitcoinRequests.ts';
import { NOT_ENOUGH } from '../../utils/send/singleOutput.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/**
 * BIP 125 takes a sequence below 0xfffffffe as a sign that the transaction may be replaced.
 */
const REPLACEABLE = 0xfffffffd;
/** A lock time counts only while an input is below the final sequence. */
const LOCKABLE = 0xfffffffe;
const WIDE_STEP = 1000;
/** Nodes pass on no larger transaction. */
const MAX_BYTES = 100_000;
const TOO_LARGE: FailedTx = {
  type: 'error',
  error: 'AMOUNT_NEEDS_PARTS',
  errorMessage: { id: 'AMOUNT_NEEDS_PARTS' },
};

/**
 * The replaceable sequence goes first because it is below the final one as well: a payment with
 * both options stays replaceable and keeps its lock time.
 */
const getSequence = ({ options, bitcoinLockTime }: SendFormValues) => {
  if (options.includes('bitcoinRBF')) return REPLACEABLE;
  return bitcoinLockTime ? LOCKABLE : 0;
};

const toResult = (
  result: PrecomposedTransaction,
  level: FormFeeLevel,
  { rbfParams }: SendFormValues,
  symbol: string,
): PrecomposedTx => {
  if (result.type === 'error')
    return result.error === 'NOT-ENOUGH-FUNDS' ? { ...NOT_ENOUGH, ...result } : result;
  if (result.bytes > MAX_BYTES) return TOO_LARGE;
  // The library's rate is cut to a whole number, so 4.7 becomes '4', while a custom rate stays as
  // it was entered.
  return {
    ...result,
    feePerByte:
      // A replacement may have to pay more than its rate: that is no rate to start another one from.
      level.label === 'custom' || rbfParams
        ? level.feePerUnit
        : new Decimal(result.feePerByte).toFixed(0, BigNumber.ROUND_FLOOR),
    max: result.max && formatNetworkAmount(result.max, symbol),
  };
};

/** @param withSearch look for a lower rate when no level can be paid */
const composeLevels =
  (
    values: SendFormValues,
    { account, feeInfo }: ComposeState,
    withSearch = true,
  ): Thunk<Promise<ComposedLevels | undefined>> =>
  async (dispatch, getState, { connect }) => {
    const { path, addresses, utxo, symbol } = account;
    const outputs = getBitcoinRequests(values, symbol);
    if (!addresses || !utxo || !outputs.length) return undefined;
    // A replacement also pays for all that it removes, even where its rate alone would come to less.
    const { feeRate = '0', baseFee: oldFee = 0, chainedFee = 0 } = values.rbfParams ?? {};
    // Replacing a payment with a fee of 200 whose followers paid 150 starts from 350.
    const baseFee = oldFee + chainedFee;

    const compose = async (levels: FormFeeLevel[]): Promise<ComposedLevels | undefined> => {
      const response = await connect.composeTransaction({
        account: { path, addresses, utxo },
        feeLevels: levels.map(({ feePerUnit }) => ({
          feePerUnit: new Decimal(feePerUnit).toFixed(0, BigNumber.ROUND_FLOOR),
        })),
        baseFee,
        baseRate: Number(feeRate),
        sequence: getSequence(values),
        outputs,
        skipPermutation: baseFee > 0,
        coin: symbol,
      });
      // A failed call gives one error, a good one an error for each level that failed. The set
      // below shows equal errors once, and missing funds raise no toast because the level's result
      // tells of them.
      const errors = response.success
        ? response.payload.flatMap((result) => (result.type === 'error' ? [result.error] : []))
        : [response.payload.error];
      // While a payment is being sent, the user would take the form's error for that payment's.
      const { isPushing } = getState().wallet.send;
      for (const error of new Set(errors))
        if (error !== 'NOT-ENOUGH-FUNDS' && !isPushing) dispatch(addToast({ type: 'sign-tx-error', error }));
      if (!response.success) return undefined;
      // Results are matched to their levels by position, so both lists must keep the same order.
      return Object.fromEntries(
        levels.map((level, i) => [level.label, toResult(response.payload[i]!, level, values, symbol)]),
      );
    };

    const levels = getLevelsToCompose(values, feeInfo);
    const composed = await compose(levels);
    if (!composed || !withSearch || !needsLowerFee(composed)) return composed;
    const { minFee } = feeInfo;
    const top = levels.at(-1)?.feePerUnit ?? '0';
    // Each rate tried is a call to the library, so a wide range gets a coarse step: with a top of
    // 2500 and a minimum of 1 it is 1000, with a top of 50 it is 1.
    const step = Number(top) - minFee > WIDE_STEP ? WIDE_STEP : 1;
    const custom = await findHighestFee(
      { top, minFee, step },
      async (rate) => (await compose([customLevel(rate)]))?.custom,
    );
    return custom ? { ...composed, custom } : composed;
  };

/** Only at levels that the account can't pay does a receiver pay the increase, and never gets more than before. */
const composeReplacement =
  (values: SendFormValues, state: ComposeState): Thunk<Promise<ComposedLevels | undefined>> =>
  async (dispatch) => {
    const whole = await dispatch(composeLevels({ ...values, setMaxOutputId: undefined }, state));
    // Without a chosen output the first payment is the one to shrink. If there is none, the index
    // is -1 and the first round's result stands.
    const id = values.setMaxOutputId ?? values.outputs.findIndex(({ type }) => type === 'payment');
    const output = values.outputs[id];
    if (!whole || output?.type !== 'payment' || !Object.values(whole).some(({ type }) => type === 'error')) {
      return whole;
    }

    // The search for a lower rate is repeated only where the first round needed it too.
    const decreased = await dispatch(
      composeLevels({ ...values, setMaxOutputId: id }, state, needsLowerFee(whole)),
    );
    const levels = { ...whole };
    for (const label of Object.keys(decreased ?? {}) as FormFeeLevel['label'][]) {
      const result = getPayableLevel(decreased, label);
      // If the receiver had 0.5, a reduced 0.4998 is taken and 0.51 is not. Both are in the coin's
      // units, as `toResult` has formatted `max`.
      if (!getPayableLevel(whole, label) && result?.max && new Decimal(result.max).lt(output.amount)) {
        levels[label] = { ...result, decreasedOutputId: id };
      }
    }
    return levels;
  };

export const composeBitcoinTransaction = (values: SendFormValues, state: ComposeState) =>
  values.rbfParams ? composeReplacement(values, state) : composeLevels(values, state);
