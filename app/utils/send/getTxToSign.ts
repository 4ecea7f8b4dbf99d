import type { AppDevice } from '../../state/AppDevice.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { FinalTx, SendFormValues, TxToSign } from '../../state/wallet/SendState.ts';
import type { RbfParams } from '../../state/wallet/WalletTransaction.ts';
import { Decimal } from '../amount/Decimal.ts';
import { findOriginals } from './findOriginals.ts';

/** Points each input and output at its original, and puts the outputs in the originals' order. */
const linkToReplaced = (
  { inputs, outputs, outputsPermutation }: FinalTx['transaction'],
  replaced: RbfParams,
): FinalTx['transaction'] => {
  const { txid, utxo } = replaced;
  const places = findOriginals(outputs, replaced);
  const linked = outputs
    .map((output, i) => {
      const place = places[i]!;
      const asked = outputsPermutation[i]!;
      if (place < 0) return { output, asked, place: replaced.outputs.length };
      return { output: { ...output, orig_hash: txid, orig_index: place }, asked, place };
    })
    .sort((a, b) => a.place - b.place);
  return {
    inputs: inputs.map((input, i) =>
      i < utxo.length ? { ...input, orig_hash: txid, orig_index: i } : input,
    ),
    outputs: linked.map(({ output }) => output),
    outputsPermutation: linked.map(({ asked }) => asked),
  };
};

/** A composed transaction as it will be signed, with what the review and a fee bump need to know of it. */
export const getTxToSign = (
  { options, rbfParams }: SendFormValues,
  composed: FinalTx,
  { networkType }: Account,
  { unavailableCapabilities = {} }: AppDevice,
): TxToSign => {
  const tx = { ...composed, rbf: options.includes('bitcoinRBF') };
  if (!rbfParams) return tx;
  const useDecreaseOutput = composed.decreasedOutputId !== undefined;
  const useNativeRbf =
    networkType === 'bitcoin' &&
    !unavailableCapabilities[useDecreaseOutput ? 'decreaseOutput' : 'replaceTransaction'];
  return {
    ...tx,
    transaction: useNativeRbf ? linkToReplaced(tx.transaction, rbfParams) : tx.transaction,
    prevTxid: rbfParams.txid,
    // Whatever was chosen: it may pay more, for what it removes or with too little for a change.
    feePerByte: networkType === 'bitcoin' ? new Decimal(tx.fee).div(tx.bytes).toFixed() : tx.feePerByte,
    feeDifference: new Decimal(tx.fee).minus(rbfParams.baseFee).toFixed(),
    useNativeRbf,
    useDecreaseOutput,
  };
};
