/*
 * Lets the device pull a transaction from the host one item at a time, so it needn't hold it
 * whole. Each question goes out as a TxRequest and waits for its TxAck. Finished output travels
 * the other way on the same messages: handBack stores it, and the next question takes it along.
 * After the last question the caller must call takePiece itself, or the rest is lost.
 */
import { concatBytes } from '@noble/hashes/utils.js';
import type { Conversation, DeviceMessage } from '../../conversation.ts';

type Fields = DeviceMessage['message'];

/** What the device hands back with a question: a piece of the signed transaction and perhaps a signature. */
export interface Piece {
  serialized_tx: Uint8Array;
  /**
   * Tells which input the signature belongs to; set together with signature.
   */
  signature_index?: number;
  signature?: Uint8Array;
}

const chunkSize = 1024;

/** The device's questions about the transaction being signed and, with a hash, about one before it. */
export const openTxStream = (device: Conversation) => {
  // What waits to be sent; undefined when nothing does.
  let piece: Piece | undefined;

  // Empties the store as it reads it, so no bytes are sent twice.
  const takePiece = (): Piece | undefined => {
    const taken = piece;
    piece = undefined;
    return taken;
  };

  // The piece is taken before the wait, so output handed back later goes with a later question.
  const ask = async (request_type: string, details: Fields): Promise<Fields> => {
    const question = { request_type, details, serialized: takePiece() };
    const { message } = await device.ask('TxRequest', question, 'TxAck');
    return message.tx ?? device.fail('Failure_DataError', 'Missing transaction data');
  };

  // The host answers with a list even for a single item, so the first entry is the one asked for.
  // An empty or missing list is refused.
  const askOne = async (list: string, type: string, request_index: number, tx_hash?: Uint8Array) => {
    const tx = await ask(type, { request_index, tx_hash });
    return (
      (tx[list]?.[0] as Fields) ?? device.fail('Failure_DataError', `No answer to ${type} ${request_index}`)
    );
  };

  return {
    /** To be sent along with the next question. */
    handBack: (serialized_tx: Uint8Array, signature?: Omit<Piece, 'serialized_tx'>) => {
      // Bytes add up over several calls, but there is room for one signature: a second one before
      // the next question replaces the first.
      const before = piece?.serialized_tx ?? new Uint8Array();
      piece = { ...piece, ...signature, serialized_tx: concatBytes(before, serialized_tx) };
    },
    /** What no question carried. */
    takePiece,
    // The hash tells which transaction is meant; without it the question is about the one being
    // signed.
    input: (i: number, hash?: Uint8Array) => askOne('inputs', 'TXINPUT', i, hash),
    output: (i: number) => askOne('outputs', 'TXOUTPUT', i),
    previousOutput: (i: number, hash: Uint8Array) => askOne('bin_outputs', 'TXOUTPUT', i, hash),
    originalInput: (i: number, hash: Uint8Array) => askOne('inputs', 'TXORIGINPUT', i, hash),
    originalOutput: (i: number, hash: Uint8Array) => askOne('outputs', 'TXORIGOUTPUT', i, hash),
    head: (hash: Uint8Array) => ask('TXMETA', { tx_hash: hash }),
    extraData: async (length: number, hash: Uint8Array): Promise<Uint8Array> => {
      const data = new Uint8Array(length);
      // A length of 2500 is asked for as 1024, 1024 and 452 bytes, at offsets 0, 1024 and 2048. A
      // length of 0 asks nothing.
      for (let offset = 0; offset < length; offset += chunkSize) {
        const extra_data_len = Math.min(chunkSize, length - offset);
        const tx = await ask('TXEXTRADATA', { tx_hash: hash, extra_data_len, extra_data_offset: offset });
        // A short chunk would leave zeros in the data, and a long one would run into the next.
        if (tx.extra_data?.length !== extra_data_len)
          device.fail('Failure_DataError', 'Wrong extra data length');
        data.set(tx.extra_data, offset);
      }
      return data;
    },
  };
};

export type TxStream = ReturnType<typeof openTxStream>;
