/*
 * Plays the computer's side of a Bitcoin signing for tests. fund makes an earlier transaction to
 * spend from, in the form in which the device asks for it. signOver starts SignTx, answers each
 * TxRequest from the request's lists and its map of transactions, and gathers the signatures and
 * serialized pieces that come along. sign does this with a device in memory and adds what that
 * device showed.
 */
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import bitcore from 'bitcore-lib';
import type { DeviceMessage } from '../../conversation.ts';
import { testDevice } from '../testDevice.ts';

type Fields = DeviceMessage['message'];

/** A transaction as the host describes it; `outputs` in place of `bin_outputs` when it is being replaced. */
export interface Described {
  /**
   * Spread into the answer to TXMETA, which takes the counts from the lists below.
   */
  head: Fields;
  inputs: Fields[];
  bin_outputs?: Fields[];
  outputs?: Fields[];
  extra_data?: Uint8Array;
}

/**
 * Parses the hex instead of reading the object that fund built, so the description matches the
 * serialized bytes.
 */
const bitcoreForm = (hex: string): Described => {
  const tx = new bitcore.Transaction(hex);
  return {
    head: { version: tx.version, lock_time: tx.nLockTime },
    inputs: tx.inputs.map((input: Fields) => ({
      prev_hash: new Uint8Array(input.prevTxId),
      prev_index: input.outputIndex,
      script_sig: new Uint8Array(input.script.toBuffer()),
      sequence: input.sequenceNumber,
    })),
    bin_outputs: tx.outputs.map((output: Fields) => ({
      amount: output.satoshis,
      script_pubkey: new Uint8Array(output.script.toBuffer()),
    })),
  };
};

/** A transaction that pays these amounts to the scripts; its `number` makes it differ from its likes. */
export const fund = (payments: [amount: number, script: string][], number = 0) => {
  // The unchecked calls skip bitcore's tests for a known previous output, signatures and a
  // sensible fee; this transaction has none of them.
  const tx = new bitcore.Transaction();
  // The number becomes the input's output index. Two transactions with the same payments but
  // different numbers therefore get different ids.
  tx.uncheckedAddInput(
    new bitcore.Transaction.Input({
      prevTxId: '11'.repeat(32),
      outputIndex: number,
      script: bitcore.Script.empty(),
    }),
  );
  for (const [satoshis, script] of payments)
    tx.addOutput(new bitcore.Transaction.Output({ satoshis, script }));
  const hex: string = tx.uncheckedSerialize();
  return { id: hexToBytes(tx.id), described: bitcoreForm(hex) };
};

/** Something that takes a request and asks back until its last reply. */
export type Connect = (answer: (asked: DeviceMessage) => DeviceMessage) => {
  call(type: string, message: Fields): Promise<Fields>;
};

interface Request {
  inputs: Fields[];
  outputs: Fields[];
  /**
   * Keyed by the transaction's id in hex, in the byte order in which the device sends tx_hash.
   */
  transactions: Map<string, Described>;
  head?: Fields;
}

/** Plays the host of one signing and collects what the device hands back. */
export const signOver = async (connect: Connect, { inputs, outputs, transactions, head }: Request) => {
  // Filled by signature_index, so a signature lands at its input's place whatever the order of
  // arrival, and inputs without one leave holes.
  const signatures: string[] = [];
  const chunks: Uint8Array[] = [];
  const asked: string[] = [];

  const collect = (serialized?: Fields) => {
    // Only the signature is tested, not its index, because index 0 is falsy.
    if (serialized?.signature) signatures[serialized.signature_index] = bytesToHex(serialized.signature);
    if (serialized?.serialized_tx) chunks.push(serialized.serialized_tx);
  };

  const answer = ({ message }: DeviceMessage): DeviceMessage => {
    const { request_type: type, details } = message;
    // Each question may carry a piece of the result, so it is collected before the answer is made.
    // The chunks are joined in this order of arrival.
    collect(message.serialized);
    asked.push(type);
    // Undefined without a hash, which means that the question is about the transaction being
    // signed.
    const tx = details.tx_hash && transactions.get(bytesToHex(details.tx_hash));
    const i = details.request_index;
    const from = details.extra_data_offset;
    // Functions, not values: most of these entries would throw for a question they don't belong
    // to, for example on reading tx.inputs when there is no tx.
    const answers: Record<string, () => Fields> = {
      TXMETA: () => ({
        ...tx.head,
        inputs_cnt: tx.inputs.length,
        outputs_cnt: (tx.outputs ?? tx.bin_outputs).length,
        extra_data_len: tx.extra_data?.length,
      }),
      TXINPUT: () => ({ inputs: [(tx ?? { inputs }).inputs[i]] }),
      TXOUTPUT: () => (tx ? { bin_outputs: [tx.bin_outputs[i]] } : { outputs: [outputs[i]] }),
      TXORIGINPUT: () => ({ inputs: [tx.inputs[i]] }),
      TXORIGOUTPUT: () => ({ outputs: [tx.outputs[i]] }),
      TXEXTRADATA: () => ({ extra_data: tx.extra_data.slice(from, from + details.extra_data_len) }),
    };
    return { type: 'TxAck', message: { tx: answers[type]!() } };
  };

  // The head comes last, so it can add fields or override the counts.
  const last = await connect(answer).call('SignTx', {
    inputs_count: inputs.length,
    outputs_count: outputs.length,
    ...head,
  });
  // The final reply carries the last piece and doesn't pass through answer, so it is collected
  // here. Its type is not in asked.
  collect(last.serialized);
  return { signatures, serializedTx: bytesToHex(concatBytes(...chunks)), asked };
};

/** Signs with a device in memory. */
export const sign = async (request: Request, options: Parameters<typeof testDevice>[0] = {}) => {
  // signOver returns only the signing's result, so the list of screens is picked up while the
  // device is being made.
  let shown: string[][] = [];
  const result = await signOver((answer) => {
    const device = testDevice({ ...options, answer });
    shown = device.shown;
    return device;
  }, request);
  return { ...result, shown };
};
