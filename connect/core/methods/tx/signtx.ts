/*
 * Answers what a device asks while it signs, each time with a message type that fits the question.
 * Questions with a transaction hash go to the reference transactions, the others to the
 * transaction being signed.
 */
import {
  type Answer,
  converse,
  failure,
  findRefTx,
  type Material,
  type Question,
  readExtraData,
  readPrevHead,
  requestSignedTxInfo,
} from './converse.ts';

const requestPrevTxInfo = ({ request_type: type, details }: Question, material: Material): Answer => {
  const hash = details!.tx_hash!;
  const index = details!.request_index ?? 0;
  const tx = findRefTx(hash, material);
  const unknown = () => failure(`requestPrevTxInfo: Requested unknown ${type}: ${hash}`);

  switch (type) {
    case 'TXMETA': {
      // Either kind of reference has a head, so this question is open to both; the counts come
      // from whichever output list is there.
      const outputs = tx.outputs ?? tx.bin_outputs;
      const counts = { inputs_count: tx.inputs.length, outputs_count: outputs.length };
      return { type: 'TxAckPrevMeta', tx: { ...readPrevHead(tx), ...counts } };
    }
    case 'TXINPUT':
      // Previous and original transactions hold their inputs in different shapes, so the output
      // list tells which kind this is. TXINPUT needs a previous one, TXORIGINPUT an original one.
      if (!tx.bin_outputs) throw unknown();
      return { type: 'TxAckPrevInput', tx: { input: tx.inputs[index] } };
    case 'TXOUTPUT':
      if (!tx.bin_outputs) throw unknown();
      return { type: 'TxAckPrevOutput', tx: { output: tx.bin_outputs[index] } };
    case 'TXORIGINPUT':
      if (!tx.outputs) throw unknown();
      return { type: 'TxAckInput', tx: { input: tx.inputs[index] } };
    case 'TXORIGOUTPUT':
      if (!tx.outputs) throw unknown();
      return { type: 'TxAckOutput', tx: { output: tx.outputs[index] } };
    case 'TXEXTRADATA':
      return { type: 'TxAckPrevExtraData', tx: { extra_data_chunk: readExtraData(tx, details) } };
    default:
      throw failure(`requestPrevTxInfo: Unknown request type: ${type}`);
  }
};

/** Signs on a device that can replace transactions: every answer has a message of its own. */
export const signtx = converse((question, material) => {
  // A null or missing hash means the transaction being signed.
  if (question.details?.tx_hash) return requestPrevTxInfo(question, material);
  const tx = requestSignedTxInfo(question, material);
  return { type: 'input' in tx ? 'TxAckInput' : 'TxAckOutput', tx };
});
