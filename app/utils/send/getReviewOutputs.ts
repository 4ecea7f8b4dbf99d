import type { TokenInfo } from '@orvel/connect';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { SendFormValues, TxToSign } from '../../state/wallet/SendState.ts';
import type { NetworkType } from '../../tables/NETWORKS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { networkAmountToBaseUnits } from '../amount/formatNetworkAmount.ts';
import { toPlainHex } from '../transaction/outputData.ts';

/** One question of the device. Amounts are in base units. */
export interface ReviewOutput {
  type:
    | 'regular'
    | 'opreturn'
    | 'data'
    | 'locktime'
    | 'fee'
    | 'destination-tag'
    | 'txid'
    | 'fee-replace'
    | 'reduce-output';
  /** The receiver. */
  label?: string;
  value: string;
  /** After a change by `value`. */
  value2?: string;
  token?: TokenInfo;
}

const getReplacementRows = (tx: TxToSign, { outputs }: SendFormValues, symbol: string): ReviewOutput[] => {
  const { transaction, decreasedOutputId: id = -1 } = tx;
  const rows: ReviewOutput[] = [{ type: 'txid', value: tx.prevTxid ?? '' }];
  const old = outputs[id];
  if (old?.type === 'payment') {
    const { amount = '0' } = transaction.outputs[transaction.outputsPermutation.indexOf(id)]!;
    const decrease = new Decimal(networkAmountToBaseUnits(old.amount, symbol)).minus(amount).toFixed();
    rows.push({ type: 'reduce-output', label: old.address, value: decrease, value2: amount });
  }
  return [...rows, { type: 'fee-replace', value: tx.feeDifference ?? '0', value2: tx.fee }];
};

/** What the device asks about a transaction, in its order. */
export const getReviewOutputs = (
  tx: TxToSign,
  form: SendFormValues,
  { networkType, symbol }: { networkType: NetworkType; symbol: string },
): ReviewOutput[] => {
  const { token } = tx;
  const row = (type: ReviewOutput['type'], value?: string): ReviewOutput[] =>
    value ? [{ type, value }] : [];
  const locktime = row('locktime', form.bitcoinLockTime);
  if (tx.useNativeRbf) return [...getReplacementRows(tx, form, symbol), ...locktime];

  const outputs = tx.transaction.outputs.flatMap(
    ({ address, amount = '0', op_return_data }): ReviewOutput[] =>
      address ? [{ type: 'regular', label: address, value: amount, token }] : row('opreturn', op_return_data),
  );
  const fee = row('fee', tx.fee);
  if (networkType === 'ripple')
    return [...row('destination-tag', form.rippleDestinationTag), ...fee, ...outputs];
  return [...outputs, ...locktime, ...(token ? [] : row('data', toPlainHex(form.ethereumDataHex))), ...fee];
};

/** The device asks whether so high a fee is meant, before it comes to the lock time and to the fee itself. */
export const isWarningOfFee = ({ buttonRequests }: Pick<AppDevice, 'buttonRequests'>): boolean =>
  buttonRequests.at(-1)?.code === 'ButtonRequest_FeeOverThreshold';

/** How many rows the device has asked about. */
export const countConfirmations = (tx: TxToSign, device: AppDevice): number => {
  const { buttonRequests, features } = device;
  const count = (wanted: string) => buttonRequests.filter(({ code }) => code === wanted).length;
  const outputs = count('ButtonRequest_ConfirmOutput');
  // The small screen takes two for a decreased output.
  const isSplit = tx.useNativeRbf && tx.useDecreaseOutput && features?.major_version === 1 && outputs > 1;
  const warnings = isWarningOfFee(device) ? 1 : 0;
  return outputs + count('ButtonRequest_SignTx') + warnings - (isSplit ? 1 : 0);
};
