/*
 * Loads the earlier transactions that a new one replaces and establishes that they are genuine
 * before their outputs and fees are relied on. For each hash named by an input, the head, inputs,
 * outputs and extra data are requested in that order and put together, the id is checked, and the
 * signatures are verified with keys from the wallet. At last the new inputs are matched with the
 * original ones. The result is keyed by the hex of the hash.
 */
import { schnorr, secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import type { DeviceMessage } from '../../conversation.ts';
import { toBigInt } from '../bytes.ts';
import { type OwnInput, readOwnInput } from './ownInput.ts';
import { checkId, readHead, readInput } from './previousTransaction.ts';
import { type Output, readOutput } from './readOutput.ts';
import { taprootKey } from './script.ts';
import { signatureHash } from './signatureHash.ts';
import { scriptCode } from './signInput.ts';
import type { SigningSession } from './signingSession.ts';
import type { Transaction, TxInput, TxOutput } from './transaction.ts';

type Fields = DeviceMessage['message'];

/** A transaction of ours that the new one takes the place of. */
export interface OriginalTransaction {
  inputs: TxInput[];
  outputs: Output[];
  fee: bigint;
}

/** The signature stands first, in the witness (after its item count) or in the script. */
const ownSignature = (record: Fields, { kind }: OwnInput): Uint8Array => {
  const stack: Uint8Array =
    (kind === 'legacy' ? record.script_sig : record.witness?.slice(1)) ?? new Uint8Array();
  // The first byte is the length of the first item: 40 in hex is followed by 64 bytes of
  // signature. A record without script or witness gives an empty result, which the length check of
  // the caller turns into a failure.
  return stack.slice(1, 1 + (stack[0] ?? 0));
};

/** Whoever invents an original transaction could hide what the new one really pays. */
const checkSignatures = (
  { device, coin, wallet }: SigningSession,
  tx: Transaction,
  records: Fields[],
): void => {
  // Keys are derived from the paths in the records, so a signature made by anyone else's key does
  // not pass.
  const owners = records.map((record) => readOwnInput(device, coin, wallet, record));
  const spent: TxOutput[] = owners.map((owner, i) => ({
    amount: toBigInt(records[i]!.amount),
    script: owner.locking,
  }));
  // Runs after the list of spent outputs is complete, because a signature hash can cover the
  // amounts and scripts of the other inputs too.
  owners.forEach((owner, index) => {
    const signature = ownSignature(records[index]!, owner);
    const { kind, publicKey } = owner;
    const code = scriptCode(coin, publicKey, owner);
    const hash = signatureHash(coin, { tx, spent, index, kind, scriptCode: code });
    // The length test comes first and keeps empty signatures away from the curve code. A taproot
    // signature is checked whole against the tweaked key; the others end in a hash type byte,
    // which is cut off before the DER is read. The hash is final, hence no prehash.
    const valid =
      signature.length >= 64 &&
      (kind === 'taproot'
        ? schnorr.verify(signature, hash, taprootKey(publicKey))
        : secp256k1.verify(signature.slice(0, -1), hash, publicKey, { prehash: false, format: 'der' }));
    if (!valid) device.fail('Failure_DataError', 'Invalid signature in the original transaction');
  });
};

const sum = (amounts: bigint[]): bigint => amounts.reduce((total, amount) => total + amount, 0n);

const readOriginalTransaction = async (
  session: SigningSession,
  hash: Uint8Array,
): Promise<OriginalTransaction> => {
  const { device, coin, wallet, stream } = session;
  const head = await stream.head(hash);
  const records: Fields[] = [];
  // Requests go out one after another, so the records end up in the order of the original's
  // inputs.
  for (let i = 0; i < head.inputs_cnt; i += 1) records.push(await stream.originalInput(i, hash));
  const outputs: Output[] = [];
  for (let i = 0; i < head.outputs_cnt; i += 1) {
    outputs.push(readOutput(device, coin, wallet, await stream.originalOutput(i, hash)));
  }
  const extraData = await stream.extraData(head.extra_data_len ?? 0, hash);
  const tx: Transaction = { ...readHead(head), inputs: records.map(readInput), outputs, extraData };
  checkId(device, coin, tx, hash);
  checkSignatures(session, tx, records);
  const fee =
    sum(records.map((record) => toBigInt(record.amount))) - sum(outputs.map(({ amount }) => amount));
  return { inputs: tx.inputs, outputs, fee };
};

/** Reads the transactions that the inputs name as replaced, and checks that each is replaced whole. */
export const readOriginalTransactions = async (
  session: SigningSession,
  records: Fields[],
): Promise<Map<string, OriginalTransaction>> => {
  const originals = new Map<string, OriginalTransaction>();
  for (const { orig_hash } of records) {
    // Several inputs usually name the same original, which is read and verified once.
    if (!orig_hash || originals.has(bytesToHex(orig_hash))) continue;
    const original = await readOriginalTransaction(session, orig_hash);
    const outpoint = ({ hash, index }: TxInput) => `${bytesToHex(hash)}:${index}`;
    // Pairs the claimed position with the outpoint, so naming the right inputs in the wrong places
    // does not match either.
    const replacing = records
      .filter((record) => record.orig_hash && bytesToHex(record.orig_hash) === bytesToHex(orig_hash))
      .map((record) => [record.orig_index, outpoint(readInput(record))]);
    const wanted = original.inputs.map((input, i) => [i, outpoint(input)]);
    // Both lists are sorted the same way, so the new transaction may reorder its inputs. If the
    // original has inputs 0 and 1, a replacement that names just 0, or 0 twice, fails. New inputs
    // without an original hash are not compared and may be added.
    if (replacing.sort().join() !== wanted.sort().join()) {
      session.device.fail('Failure_DataError', 'Inputs do not match those of the original transaction');
    }
    originals.set(bytesToHex(orig_hash), original);
  }
  return originals;
};
