/*
 * Rebuilds the transactions that a signing run spends from, using the pieces the host streams, and
 * hashes them to see that they are what the host claims. openPreviousOutputs returns a lookup by
 * hash and output index. Behind it, the head, the inputs, the outputs and the extra data are
 * requested in that order, gathered into one Transaction and put through checkId before any output
 * is handed out. The smaller readers take plain message fields, so signTx can use them for the new
 * transaction too.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import type { Conversation, DeviceMessage } from '../../conversation.ts';
import { equal, reversed, toBigInt } from '../bytes.ts';
import type { Coin } from './coins.ts';
import { type Transaction, type TxOutput, transactionId } from './transaction.ts';
import type { TxStream } from './txStream.ts';

type Fields = DeviceMessage['message'];

/** The common fields of a transaction that the host describes. */
export const readHead = (fields: Fields): Omit<Transaction, 'inputs' | 'outputs' | 'extraData'> => ({
  version: fields.version ?? 1,
  lockTime: fields.lock_time ?? 0,
  timestamp: fields.timestamp ?? undefined,
  expiry: fields.expiry ?? undefined,
  versionGroupId: fields.version_group_id ?? undefined,
  branchId: fields.branch_id ?? undefined,
});

/**
 * The hash is turned into the opposite byte order from the one the host sends. A missing sequence
 * becomes 0xffffffff, the final sequence number, and a missing script becomes an empty one.
 */
export const readInput = (fields: Fields) => ({
  hash: reversed(fields.prev_hash),
  index: fields.prev_index as number,
  script: (fields.script_sig as Uint8Array) ?? new Uint8Array(),
  sequence: (fields.sequence as number) ?? 0xffffffff,
  decredTree: (fields.decred_tree as number) ?? 0,
});

/** Fails unless the transaction that the host described is the one with this id. */
export const checkId = (device: Conversation, coin: Coin, tx: Transaction, hash: Uint8Array): void => {
  if (!equal(transactionId(coin, tx), hash)) {
    device.fail('Failure_DataError', `Encountered invalid prevhash: ${bytesToHex(hash)}`);
  }
};

/** Reads previous transactions, each once, and proves their outputs by their ids. */
export const openPreviousOutputs = (device: Conversation, coin: Coin, stream: TxStream) => {
  const known = new Map<string, TxOutput[]>();

  const read = async (hash: Uint8Array): Promise<TxOutput[]> => {
    const head = await stream.head(hash);
    const tx: Transaction = { ...readHead(head), inputs: [], outputs: [], extraData: new Uint8Array() };
    for (let i = 0; i < head.inputs_cnt; i += 1) tx.inputs.push(readInput(await stream.input(i, hash)));
    for (let i = 0; i < head.outputs_cnt; i += 1) {
      const output = await stream.previousOutput(i, hash);
      tx.outputs.push({
        amount: toBigInt(output.amount),
        script: output.script_pubkey,
        decredVersion: output.decred_script_version ?? 0,
      });
    }
    tx.extraData = await stream.extraData(head.extra_data_len ?? 0, hash);
    // Has to run before the return: amounts and scripts are only the host's word until the id
    // computed from them equals the requested hash.
    checkId(device, coin, tx, hash);
    return tx.outputs;
  };

  return async (hash: Uint8Array, index: number): Promise<TxOutput> => {
    const id = bytesToHex(hash);
    // Two inputs that spend outputs 0 and 3 of one transaction cause a single read. The entry is
    // stored only after read has succeeded, so a transaction that fails its id check never gets
    // into the map.
    const outputs = known.get(id) ?? (await read(hash));
    known.set(id, outputs);
    return outputs[index] ?? device.fail('Failure_DataError', 'Not enough outputs in previous transaction.');
  };
};
