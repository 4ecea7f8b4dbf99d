/*
 * Decides whether a transaction may join the ledger, in the way a node decides whether to pass it
 * on. The form, the spent outputs, the fee, dust and lock time come first, then the right to spend
 * each input, and last the rules for replacing waiting transactions. Inputs are checked by
 * bitcore's script interpreter, or by a check of one key and one signature for coins with digests
 * of their own. A failed rule throws a Refusal and leaves the ledger as it was. On success the
 * replaced transactions are dropped and the spent outputs returned, ready for the ledger's add.
 */
import { createRequire } from 'node:module';
import { blake2b } from '@noble/hashes/blake2.js';
import { now } from '../../now.ts';
import { Refusal } from '../chain.ts';
import type { BitcoinCoin } from '../coins.ts';
import { hash160, scripts } from './addresses.ts';
import type { BitcoinLedger, Output } from './BitcoinLedger.ts';
import {
  count,
  outpoint,
  type RawOutput,
  type RawTransaction,
  sha256d,
  u32,
  u64,
  writeOutput,
  writeTransaction,
} from './rawTransaction.ts';

// The library is a CommonJS module without types, and large: it is loaded with the first transaction.
// biome-ignore lint/suspicious/noExplicitAny: see above
let library: any;
const bitcore = () => {
  library ??= createRequire(import.meta.url)('bitcore-lib');
  return library;
};

/**
 * Bytes outside of the witness count four times and witness bytes once, then the sum is divided by
 * four. With 113 bytes without and 222 with the witness: (339 + 222) / 4 = 140.25, rounded up to
 * 141.
 */
const virtualSize = (raw: RawTransaction): number =>
  Math.ceil((3 * writeTransaction(raw, false).length + writeTransaction(raw).length) / 4);

/** Runs both scripts of an input under the rules of bitcoin itself. */
const runScripts = (raw: RawTransaction, spent: Output[], index: number): string | undefined => {
  const { Transaction, Script } = bitcore();
  const { Interpreter } = Script;
  const transaction = new Transaction(writeTransaction(raw));
  // Every input gets its spent output, not just the one checked, because a taproot signature
  // covers the values and scripts of them all.
  transaction.inputs.forEach((input: { output: unknown }, i: number) => {
    const { script, value } = spent[i]!;
    input.output = new Transaction.Output({ script: Script.fromHex(script), satoshis: Number(value) });
  });
  // Rules without their flag are skipped: without the witness flag, for example, a witness program
  // would pass with no signature at all.
  const flags =
    Interpreter.SCRIPT_VERIFY_P2SH |
    Interpreter.SCRIPT_VERIFY_STRICTENC |
    Interpreter.SCRIPT_VERIFY_LOW_S |
    Interpreter.SCRIPT_VERIFY_NULLFAIL |
    Interpreter.SCRIPT_VERIFY_WITNESS |
    Interpreter.SCRIPT_VERIFY_TAPROOT;
  const interpreter = new Interpreter();
  const valid = interpreter.verify(
    Script.fromBuffer(raw.inputs[index]!.script),
    Script.fromHex(spent[index]!.script),
    transaction,
    index,
    flags,
    // The interpreter takes the list apart.
    [...raw.inputs[index]!.witness],
    Number(spent[index]!.value),
  );
  // Undefined means success, as in checkKey.
  return valid ? undefined : interpreter.errstr || 'the scripts fail';
};

/** The digest of BIP 143, which coins with a fork id use for every kind of input. */
const forkDigest = (raw: RawTransaction, index: number, output: Output, code: Buffer, type: number) =>
  sha256d(
    Buffer.concat([
      u32(raw.header),
      sha256d(Buffer.concat(raw.inputs.map(outpoint))),
      sha256d(Buffer.concat(raw.inputs.map(({ sequence }) => u32(sequence)))),
      outpoint(raw.inputs[index]!),
      count(code.length),
      code,
      u64(output.value),
      u32(raw.inputs[index]!.sequence),
      sha256d(Buffer.concat(raw.outputs.map(writeOutput))),
      u32(raw.lockTime),
      u32(type),
    ]),
  );

/** The digest of ZIP 143 and ZIP 243, for transactions that hold nothing shielded. */
const zcashDigest = (raw: RawTransaction, index: number, output: Output, code: Buffer, branch: number) => {
  // BLAKE2b takes a personalization of exactly 16 bytes, which is why one of the names below lacks
  // a letter. ZcashSigHash has 12 and is filled up with the 4 bytes of the branch.
  const hash = (name: string | Buffer, parts: Buffer[]) =>
    blake2b(Buffer.concat(parts), { dkLen: 32, personalization: Buffer.from(name) });
  // Stands in the places of the hashes over shielded parts, of which there are none.
  const none = Buffer.alloc(32);
  // The top bit of the header is a flag and not part of the version: 0x80000004 gives 4. From that
  // version on, two more hashes and a balance are part of the digest.
  const isSapling = (raw.header & 0x7fffffff) >= 4;
  return hash(Buffer.concat([Buffer.from('ZcashSigHash'), u32(branch)]), [
    u32(raw.header),
    u32(raw.group!),
    Buffer.from(hash('ZcashPrevoutHash', raw.inputs.map(outpoint))),
    Buffer.from(
      hash(
        'ZcashSequencHash',
        raw.inputs.map(({ sequence }) => u32(sequence)),
      ),
    ),
    Buffer.from(hash('ZcashOutputsHash', raw.outputs.map(writeOutput))),
    none,
    ...(isSapling ? [none, none] : []),
    u32(raw.lockTime),
    u32(raw.expiry!),
    ...(isSapling ? [u64(0n)] : []),
    u32(1),
    outpoint(raw.inputs[index]!),
    count(code.length),
    code,
    u64(output.value),
    u32(raw.inputs[index]!.sequence),
  ]);
};

/**
 * The signed input carries the script code, the others are empty, and the hash type follows in
 * four bytes. The inputs are copies, so raw keeps its scripts.
 */
const legacyDigest = (raw: RawTransaction, index: number, code: Buffer) => {
  const inputs = raw.inputs.map((input, i) => ({ ...input, script: i === index ? code : Buffer.alloc(0) }));
  return sha256d(Buffer.concat([writeTransaction({ ...raw, inputs }, false), u32(1)]));
};

/**
 * Reads each byte at a push position as a length, so it suits only scripts of plain pushes of up
 * to 75 bytes. A signature of 71 bytes and a key of 33 start their pushes at 0 and 72 and end at
 * 106.
 */
const pushes = (script: Buffer): Buffer[] => {
  const list: Buffer[] = [];
  for (let at = 0; at < script.length; at += script[at]! + 1)
    list.push(script.subarray(at + 1, at + 1 + script[at]!));
  return list;
};

/** One key, one signature, under the rules of coins that hash their transactions in ways of their own. */
const checkKey = (coin: BitcoinCoin, raw: RawTransaction, spent: Output[], index: number) => {
  const { crypto, PublicKey } = bitcore();
  const output = spent[index]!;
  const input = raw.inputs[index]!;
  const isWitness = input.witness.length > 0;
  const [signature, key] = isWitness ? input.witness : pushes(input.script);
  if (!signature?.length || !key?.length) return 'signature or key is missing';
  const code = scripts.toKeyHash(hash160(key));
  const program = scripts.toWitness(0, hash160(key));
  // Three forms can be spent: a key hash with signature and key in the input script, a witness
  // program with both in the witness, and that program nested in a script hash, where the input
  // script pushes the program.
  const allowed = isWitness
    ? input.script.length > 0
      ? scripts.toScriptHash(hash160(pushes(input.script)[0]!))
      : program
    : code;
  if (allowed.toString('hex') !== output.script) return 'the key owns another output';
  // The output only fixes the hash of the pushed script; this ties the script to the key.
  if (isWitness && input.script.length > 0 && !pushes(input.script)[0]!.equals(program)) {
    return 'the key belongs to another script';
  }

  const type = signature.at(-1)!;
  // The last byte of a signature is its hash type. Only signatures over all inputs and outputs
  // pass, with the extra bit 0x40 for coins with a fork id, since the digests above cover nothing
  // less.
  if (type !== (coin.forkId === undefined ? 0x01 : 0x41)) return `signature type ${type} is not allowed`;
  // The branch goes into the Zcash digest, so a signature holds for one set of network rules.
  const branch = raw.group === undefined ? undefined : coin.branchIds?.[raw.header & 0x7fffffff];
  if (raw.group !== undefined && branch === undefined) return 'unknown transaction version';
  const digest =
    coin.forkId !== undefined
      ? forkDigest(raw, index, output, code, type | (coin.forkId << 8))
      : branch !== undefined
        ? zcashDigest(raw, index, output, code, branch)
        : legacyDigest(raw, index, code);
  // The hash type is cut off, as it is not part of the DER form. What a malformed signature or key
  // throws here becomes the fault in checkTransaction.
  const valid = crypto.ECDSA.verify(
    Buffer.from(digest),
    crypto.Signature.fromDER(signature.subarray(0, -1)),
    PublicKey.fromBuffer(key),
  );
  return valid ? undefined : 'the signature is wrong';
};

/**
 * Lock times below 500,000,000 are heights, others are times. At height 100 a lock time of 100
 * passes, because the next block is 101, while 101 has to wait. If all sequences are at their
 * maximum, the lock time has no effect.
 */
const isFinal = (raw: RawTransaction, height: number): boolean =>
  raw.lockTime === 0 ||
  raw.lockTime < (raw.lockTime < 500_000_000 ? height + 1 : now()) ||
  raw.inputs.every(({ sequence }) => sequence === 0xffffffff);

/** In virtual bytes. Only miners themselves can bring in larger ones. */
const LARGEST = 100_000;

/** OP_RETURN, a push, and 80 bytes of data. */
const LONGEST_NOTE = 83;
/**
 * Per byte, for coins that set neither a dust rate nor a fixed least output.
 */
const USUAL_DUST_RATE = 3;

/** Less than it would cost to make and to spend the output. */
const isDust = (coin: BitcoinCoin, output: RawOutput): boolean => {
  const [version = 0xff, length] = output.script;
  const isWitness =
    (version === 0 || (version > 0x50 && version <= 0x60)) && length === output.script.length - 2;
  // The size of the output plus that of an input to spend it, which is smaller with a witness. At
  // the usual rate a native key hash needs (31 + 67) * 3 = 294, and an old one (34 + 148) * 3 =
  // 546.
  const size = writeOutput(output).length + (isWitness ? 67 : 148);
  return output.value < (coin.leastOutput ?? (coin.dustRate ?? USUAL_DUST_RATE) * size);
};

const checkOutputs = (coin: BitcoinCoin, outputs: RawOutput[]): void => {
  for (const [index, output] of outputs.entries()) {
    // Outputs that begin with OP_RETURN can't be spent, so dust doesn't matter there and only
    // their length is limited.
    if (output.script[0] !== 0x6a) {
      if (isDust(coin, output)) throw new Refusal(`Output ${index} is dust.`);
    } else if (output.script.length > LONGEST_NOTE) {
      throw new Refusal(`Output ${index} holds more than 80 bytes of data.`);
    }
  }
};

/**
 * The coin's rate is for 1,000 virtual bytes and the result is rounded down: at a rate of 1,000,
 * 141 bytes need 141.
 */
const leastFee = (coin: BitcoinCoin, raw: RawTransaction): bigint =>
  BigInt(Math.floor((virtualSize(raw) * coin.leastFee) / 1000));

const placeOf = ({ txid, vout }: { txid: string; vout: number }) => `${txid}:${vout}`;

/** The rules of BIP 125. */
const checkReplacement = (ledger: BitcoinLedger, raw: RawTransaction, fee: bigint, rivals: Set<string>) => {
  // Everything that would vanish with the rivals. Without rivals this is empty, and the rest of
  // the function asks no more than the least fee already checked.
  const removed = new Set([...rivals].flatMap((txid) => ledger.withDescendants(txid)));
  for (const { txid } of removed) {
    if (raw.inputs.some((input) => input.txid === txid))
      throw new Refusal(`It spends from ${txid}, which it replaces.`);
  }
  const spentBefore = new Set(
    [...rivals].flatMap((txid) => ledger.transactions.get(txid)!.raw.inputs.map(placeOf)),
  );
  for (const input of rivals.size ? raw.inputs : []) {
    // The lookup can't fail, because checkTransaction has found the outputs of all inputs before.
    if (!spentBefore.has(placeOf(input)) && !ledger.transactions.get(input.txid)!.height)
      throw new Refusal(`A replacement must not add ${placeOf(input)}, which is unconfirmed itself.`);
  }
  for (const txid of rivals) {
    const rival = ledger.transactions.get(txid)!;
    if (rival.height > 0) throw new Refusal(`Missing input: ${txid} has spent it.`);
    // One input with a sequence below 0xfffffffe is enough to allow replacement.
    if (!rival.raw.inputs.some(({ sequence }) => sequence < 0xfffffffe)) {
      throw new Refusal(`An input is spent by ${txid}, which allows no replacement.`);
    }
    // Compares fees per byte by multiplying crosswise, which avoids rounding. A rival with 200 for
    // 100 bytes against 390 for 200 bytes gives 39,000 against 40,000, a refusal. An exact copy of
    // the rival gives equal products and is refused too.
    if (fee * BigInt(virtualSize(rival.raw)) <= rival.fee * BigInt(virtualSize(raw))) {
      throw new Refusal(`A replacement of ${txid} must pay more for each byte.`);
    }
  }
  // Replacing transactions with fees of 200 and 300 by one that needs 141 for itself takes at
  // least 641.
  const least = [...removed].reduce((total, other) => total + other.fee, leastFee(ledger.coin, raw));
  if (fee < least)
    throw new Refusal(`A replacement must pay more: ${least}, for all that it removes and for itself.`);
};

/** Checks all that a node checks before it passes a transaction on; gives the outputs that it spends. */
export const checkTransaction = (ledger: BitcoinLedger, raw: RawTransaction): Output[] => {
  const { coin } = ledger;
  if (raw.inputs.length === 0 || raw.outputs.length === 0) throw new Refusal('No inputs or no outputs.');
  const size = virtualSize(raw);
  if (size > LARGEST) throw new Refusal(`Its ${size} virtual bytes are too many to be passed on.`);
  const places = raw.inputs.map(placeOf);
  if (new Set(places).size < places.length) throw new Refusal('An output is spent twice.');

  const spent = raw.inputs.map(({ txid, vout }) => {
    // The map also holds waiting transactions, so unconfirmed outputs can be spent.
    const output = ledger.transactions.get(txid)?.outputs[vout];
    if (!output) throw new Refusal(`Missing input: there is no output ${txid}:${vout}.`);
    return output;
  });
  const sum = (list: { value: bigint }[]) => list.reduce((total, { value }) => total + value, 0n);
  const fee = sum(spent) - sum(raw.outputs);
  if (fee < 0n) throw new Refusal('The outputs are worth more than the inputs.');
  if (fee < leastFee(coin, raw)) throw new Refusal(`The fee of ${fee} is too low to be passed on.`);
  checkOutputs(coin, raw.outputs);
  if (!isFinal(raw, ledger.blocks.height)) throw new Refusal('The transaction is locked until later.');

  // These coins sign digests that the interpreter doesn't compute, so only the single-key forms of
  // checkKey work for them.
  const isForked = coin.forkId !== undefined || coin.format === 'peercoin' || raw.group !== undefined;
  raw.inputs.forEach((_, index) => {
    let fault: string | undefined;
    try {
      fault = isForked ? checkKey(coin, raw, spent, index) : runScripts(raw, spent, index);
    } catch (error) {
      fault = (error as Error).message;
    }
    if (fault) throw new Refusal(`Input ${index} must not spend its output: ${fault}.`);
  });

  // A set, since one rival may have spent several of these outputs.
  const rivals = new Set(spent.flatMap(({ spentBy }) => spentBy ?? []));
  checkReplacement(ledger, raw, fee, rivals);
  // Nothing may be dropped before all checks have passed. Dropping also clears spentBy on the
  // returned outputs, which add then sets anew.
  for (const txid of rivals) {
    const rival = ledger.transactions.get(txid);
    // A rival that spends from another rival is already gone with it.
    if (rival) ledger.drop(rival);
  }
  return spent;
};
