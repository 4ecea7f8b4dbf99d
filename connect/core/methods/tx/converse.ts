/*
 * Runs the signing dialogue with the device: it sends the counts, then answers one request after
 * another until the device says it is finished. The loop leaves the form of the replies to the
 * `answer` function it is given, which can look things up with the helpers here for the new
 * transaction and for previous ones. Along the way, signatures and pieces of the serialized
 * transaction are gathered into one result. An error thrown while answering ends the dialogue, and
 * no partial result is returned.
 */
import { ERRORS } from '../../../constants/index.ts';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import type { DeviceCommands, MessageInput, Messages } from '../../../device/index.ts';
import type {
  RefTransaction,
  SignedTransaction,
  SigningOptions,
  TxInputType,
  TxOutputType,
} from './types.ts';

type TypedCall = DeviceCommands['typedCall'];
export type Question = Messages['TxRequest'];

/** Everything that the device may ask for. */
export interface Material {
  inputs: TxInputType[];
  outputs: TxOutputType[];
  /** By id in lower case. */
  refTxs: Map<string, RefTransaction>;
}

type AnswerName =
  | 'TxAck'
  | 'TxAckInput'
  | 'TxAckOutput'
  | 'TxAckPrevMeta'
  | 'TxAckPrevInput'
  | 'TxAckPrevOutput'
  | 'TxAckPrevExtraData';

export interface Answer {
  type: AnswerName;
  tx: object;
}

export const failure = (message: string) => ERRORS.TypedError('Runtime', message);

/**
 * Adds what one request carries to the result. The hex pieces are appended in the order they
 * arrive, so requests must be processed strictly in sequence, while signatures are placed by their
 * index.
 */
const saveTxSignatures = (serialized: Question['serialized'], signed: SignedTransaction) => {
  if (!serialized) return;
  const { serialized_tx, signature_index, signature } = serialized;
  if (serialized_tx) signed.serializedTx += serialized_tx;
  // Index 0 is a valid first signature, so the type is tested and not the truth of the value.
  if (typeof signature_index !== 'number') return;
  if (!signature) {
    throw failure('saveTxSignatures: Unexpected null in brenik:TxRequestSerialized signature.');
  }
  signed.signatures[signature_index] = signature;
};

/**
 * Lets the device ask for the transaction, piece by piece, until it has handed all of it back signed.
 * @param answer puts what the device asks for in the form that its firmware reads
 */
export const converse =
  (answer: (question: Question, material: Material) => Answer) =>
  async (
    typedCall: TypedCall,
    inputs: TxInputType[],
    outputs: TxOutputType[],
    refTxs: RefTransaction[],
    options: SigningOptions,
    coinInfo: BitcoinCoinInfo,
  ): Promise<SignedTransaction> => {
    const signed: SignedTransaction = { signatures: [], serializedTx: '' };
    const material = { inputs, outputs, refTxs: new Map(refTxs.map((tx) => [tx.hash.toLowerCase(), tx])) };
    // The options are spread first, so the counts and the coin name set here win over any of the
    // same name. The counts must match the arrays in `material`, from which later requests are
    // answered by index.
    let { message: question } = await typedCall('SignTx', 'TxRequest', {
      ...options,
      inputs_count: inputs.length,
      outputs_count: outputs.length,
      coin_name: coinInfo.name,
    });
    for (;;) {
      // Saving comes before the check for the end, because the finishing request can itself carry
      // the last piece of the transaction or a signature.
      saveTxSignatures(question.serialized, signed);
      if (question.request_type === 'TXFINISHED') return signed;
      const { type, tx } = answer(question, material);
      const reply = await typedCall(type, 'TxRequest', { tx } as MessageInput<AnswerName>);
      question = reply.message;
    }
  };

/** The input or output of the new transaction that the device asks for. */
export const requestSignedTxInfo = (
  { request_type: type, details }: Question,
  { inputs, outputs }: Material,
): { input: TxInputType | undefined } | { output: TxOutputType | undefined } => {
  // A request without an index means the first item. An index beyond the list is not refused here:
  // the result then holds undefined, and the caller has to deal with it.
  const index = details?.request_index ?? 0;
  switch (type) {
    case 'TXINPUT':
      return { input: inputs[index] };
    case 'TXOUTPUT':
      return { output: outputs[index] };
    case 'TXMETA':
    case 'TXEXTRADATA':
      throw failure(`requestSignedTxInfo: Cannot read ${type} from signed transaction`);
    default:
      throw failure(`requestSignedTxInfo: Unknown request type: ${type}`);
  }
};

export const findRefTx = (hash: string, { refTxs }: Material): RefTransaction => {
  // The map's keys are in lower case, so the hash is lowered as well; otherwise a request in
  // capitals would miss.
  const tx = refTxs.get(hash.toLowerCase());
  if (!tx) throw failure(`requestPrevTxInfo: Requested unknown tx: ${hash}`);
  return tx;
};

/** The head of a previous transaction, but for the numbers of its inputs and outputs. */
export const readPrevHead = ({
  version,
  lock_time,
  timestamp,
  version_group_id,
  expiry,
  branch_id,
  extra_data,
}: RefTransaction) => ({
  version,
  lock_time,
  timestamp,
  version_group_id,
  expiry,
  branch_id,
  extra_data_len: extra_data ? extra_data.length / 2 : undefined,
});

export const readExtraData = ({ hash, extra_data }: RefTransaction, details: Question['details']): string => {
  const { extra_data_len: length, extra_data_offset: offset } = details ?? {};
  if (typeof length !== 'number') throw failure('requestPrevTxInfo: Missing extra_data_len');
  if (typeof offset !== 'number') throw failure('requestPrevTxInfo: Missing extra_data_offset');
  if (typeof extra_data !== 'string') {
    throw failure(`requestPrevTxInfo: No extra data for transaction ${hash}`);
  }
  // Offset and length count bytes, while the data is hex with two digits for each byte. For
  // '01aa', offset 1 and length 1 give slice(2, 4), which is 'aa'. A range past the end yields a
  // shorter string.
  return extra_data.slice(2 * offset, 2 * (offset + length));
};
