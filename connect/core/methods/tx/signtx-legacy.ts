/*
 * Answers what an older device asks while it signs. A question that carries a transaction hash is
 * looked up in that reference transaction, any other in the transaction being signed.
 */
import {
  converse,
  failure,
  findRefTx,
  type Material,
  type Question,
  readExtraData,
  readPrevHead,
  requestSignedTxInfo,
} from './converse.ts';

const requestPrevTxInfo = ({ request_type: type, details }: Question, material: Material) => {
  const hash = details!.tx_hash!;
  const index = details!.request_index ?? 0;
  const tx = findRefTx(hash, material);
  const { inputs, bin_outputs } = tx;
  // An original transaction has `outputs` instead, so it is refused before the type of question
  // matters.
  if (!bin_outputs) throw failure(`requestPrevTxInfo: bin_outputs not set tx: ${hash}`);

  switch (type) {
    case 'TXINPUT':
      return { inputs: [inputs[index]] };
    case 'TXOUTPUT':
      return { bin_outputs: [bin_outputs[index]] };
    case 'TXEXTRADATA':
      return { extra_data: readExtraData(tx, details) };
    case 'TXMETA':
      return { ...readPrevHead(tx), inputs_cnt: inputs.length, outputs_cnt: bin_outputs.length };
    default:
      throw failure(`requestPrevTxInfo: Unknown request type: ${type}`);
  }
};

/** Signs on a device with older firmware: every answer is a part of one record. */
export const signtxLegacy = converse((question, material) => {
  if (question.details?.tx_hash) return { type: 'TxAck', tx: requestPrevTxInfo(question, material) };
  const tx = requestSignedTxInfo(question, material);
  // The shared lookup gives a single `input` or `output`, but this record takes lists: { input: x
  // } goes out as { inputs: [x] }.
  return { type: 'TxAck', tx: 'input' in tx ? { inputs: [tx.input] } : { outputs: [tx.output] } };
});
