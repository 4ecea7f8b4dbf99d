/*
 * Signs a confirmed transaction and streams it to the host in the order of its serialization:
 * head, inputs, outputs, witnesses, tail. The host is asked for every input and output again, but
 * the second answer is merely compared with the first; what gets signed and written comes from the
 * confirmed data. A cheat makes the simulated device depart from that on purpose, by altering the
 * transaction or the signing key.
 */
import { isDeepStrictEqual } from 'node:util';
import { concatBytes } from '@noble/hashes/utils.js';
import type { Cheat, DeviceMessage } from '../../conversation.ts';
import { u32, u64, varint, withLength } from '../bytes.ts';
import { type Coin, keyHash } from './coins.ts';
import type { OwnInput } from './ownInput.ts';
import { payToKeyHash } from './script.ts';
import { type SignedInput, signInput } from './signInput.ts';
import type { SigningSession } from './signingSession.ts';
import {
  serializeHead,
  serializeInput,
  serializeOutput,
  serializeTail,
  type Transaction,
  type TxOutput,
} from './transaction.ts';

type Fields = DeviceMessage['message'];

/** What the person has confirmed, with the host's records of it. */
export interface Confirmed {
  tx: Transaction;
  /**
   * Runs parallel to the inputs, as do the owners and the input records.
   */
  spent: TxOutput[];
  owners: OwnInput[];
  inputRecords: Fields[];
  outputRecords: Fields[];
}

/**
 * An input without witness items still contributes its count, a zero byte, because the witnesses
 * are matched to inputs by position.
 */
const serializeWitnesses = (signed: SignedInput[]): Uint8Array =>
  concatBytes(
    ...signed.map(({ witness }) => concatBytes(varint(witness.length), ...witness.map(withLength))),
  );

const serializeDecredWitnesses = (signed: SignedInput[], spent: TxOutput[]): Uint8Array => {
  // Height 0 and index 0xffffffff say that the block of the spent output is not given.
  const unknownBlock = concatBytes(u32(0), u32(0xffffffff));
  const witnesses = signed.map(({ script }, i) =>
    concatBytes(u64(spent[i]!.amount), unknownBlock, withLength(script)),
  );
  return concatBytes(varint(signed.length), ...witnesses);
};

/**
 * The first output is redirected to the hash of its own script, or the last input is left out. The
 * change comes before signing, so the signatures fit the altered transaction. At least one output
 * is needed even without a cheat, since the redirected one is built up front.
 */
const spoil = (coin: Coin, tx: Transaction, cheat: Cheat | undefined): Transaction => {
  const [first, ...rest] = tx.outputs;
  const elsewhere = { ...first!, script: payToKeyHash(keyHash(coin, first!.script)) };
  if (cheat === 'output') return { ...tx, outputs: [elsewhere, ...rest] };
  return cheat === 'input' ? { ...tx, inputs: tx.inputs.slice(0, -1) } : tx;
};

/** Reads the transaction once more, which must not have changed, and hands it back signed, piece by piece. */
export const handBackSigned = async (
  { device, coin, wallet, stream }: SigningSession,
  { tx: confirmed, spent, owners, inputRecords, outputRecords }: Confirmed,
  cheat: Cheat | undefined,
): Promise<void> => {
  const tx = spoil(coin, confirmed, cheat);
  // Cut to the inputs that remain, to keep amounts and inputs aligned when the last one was
  // dropped.
  const place = { tx, spent: spent.slice(0, tx.inputs.length) };
  const isDecred = coin.format === 'decred';
  const isSegwit = owners.slice(0, tx.inputs.length).some(({ kind }) => kind !== 'legacy');
  const checkUnchanged = (first: Fields, second: Fields) => {
    if (!isDeepStrictEqual(first, second)) {
      device.fail('Failure_ProcessError', 'Transaction has changed during signing');
    }
  };

  stream.handBack(serializeHead(coin, tx, isSegwit || isDecred));
  const signedInputs: SignedInput[] = [];
  for (const [index, record] of inputRecords.entries()) {
    // Compared before signing, so no signature is made for an input that differs from what was
    // confirmed.
    checkUnchanged(record, await stream.input(index));
    const input = tx.inputs[index];
    // A dropped input is still requested and compared, then passed over without a signature.
    if (!input) continue;
    const { path } = owners[index]!;
    // Flipping the lowest bit of the last step picks the neighbouring key: index 0 becomes 1, and
    // 7 becomes 6.
    const key = wallet(cheat === 'key' ? [...path.slice(0, -1), path.at(-1)! ^ 1] : path);
    const signed = signInput(coin, key, owners[index]!, { ...place, index });
    signedInputs.push(signed);
    stream.handBack(serializeInput(coin, { ...input, script: signed.script }), {
      signature_index: index,
      signature: signed.signature,
    });
  }

  for (const [i, record] of outputRecords.entries()) {
    checkUnchanged(record, await stream.output(i));
    // The output count goes out once, ahead of the first output.
    if (i === 0) stream.handBack(varint(tx.outputs.length));
    stream.handBack(serializeOutput(coin, tx.outputs[i]!));
  }

  if (isSegwit) stream.handBack(serializeWitnesses(signedInputs));
  stream.handBack(serializeTail(coin, tx));
  // Decred puts its witnesses after the tail, where segwit has them before it.
  if (isDecred) stream.handBack(serializeDecredWitnesses(signedInputs, spent));
};
