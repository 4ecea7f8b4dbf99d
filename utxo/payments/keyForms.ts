/*
 * Defines the two payment forms whose output holds public keys directly instead of a hash. Each
 * derives keys from the script or the script from the keys. Validation rebuilds the script from
 * the derived values and compares it byte for byte, which also catches surplus or unusual opcodes.
 */
import { type Bytes, equalBytes } from '../bytes.ts';
import { bitcoin } from '../networks.ts';
import { type Chunk, compile, decompile, isCanonicalPubKey, OPS } from '../script/index.ts';
import { assertBytes, assertSource, createPayment, type PaymentForm } from './payment.ts';
import { assertSpending, deriveSpending, SPENDING } from './spending.ts';

/**
 * The opcode just before OP_1, so adding a number from 1 to 16 gives that number's opcode.
 */
const OP_RESERVED = OPS.OP_RESERVED!;

/**
 * Refuses opcodes and missing chunks as well as malformed keys.
 */
const isKey = (chunk: Chunk | undefined): chunk is Bytes =>
  chunk instanceof Uint8Array && isCanonicalPubKey(chunk);

/** An output that names the public key itself. */
export const p2pk: PaymentForm = (fields, { validate = true } = {}) => {
  assertSource(fields, ['pubkey', 'output']);
  assertBytes(fields.output);
  assertBytes(fields.pubkey, 33, 65);
  const { output, network = bitcoin } = fields;
  const write = (key: Bytes) => compile([key, OPS.OP_CHECKSIG!]);
  const payment = createPayment({ name: 'p2pk', network }, fields, {
    ...deriveSpending(SPENDING.p2pk, fields),
    // The cast proves nothing; isKey rejects an opcode here during validation.
    pubkey: () => output && (decompile(output)[0] as Bytes),
    output: ({ pubkey }) => pubkey && write(pubkey),
  });

  if (validate) {
    const { pubkey } = payment;
    if (!isKey(pubkey)) throw new TypeError('Invalid pubkey');
    if (output && !equalBytes(output, write(pubkey))) throw new TypeError('p2pk output is invalid');
    assertSpending(SPENDING.p2pk, fields, payment);
  }
  return payment;
};

/** An output that m of the named keys can spend together. */
export const p2ms: PaymentForm = (fields, { validate = true } = {}) => {
  assertSource(fields, ['pubkeys', 'output']);
  assertBytes(fields.output);
  const { output, network = bitcoin } = fields;
  // For 2 of 3 this writes OP_2, the three keys, OP_3 and OP_CHECKMULTISIG.
  const write = (m: number, keys: Bytes[]) =>
    compile([OP_RESERVED + m, ...keys, OP_RESERVED + keys.length, OPS.OP_CHECKMULTISIG!]);
  const payment = createPayment({ name: 'p2ms', network }, fields, {
    ...deriveSpending(SPENDING.p2ms, fields),
    m: () => output && (decompile(output)[0] as number) - OP_RESERVED,
    // Drops m in front, and n and the final opcode at the end.
    pubkeys: () => output && (decompile(output).slice(1, -2) as Bytes[]),
    // Counted from the keys; a different n inside the script fails the byte comparison.
    n: ({ pubkeys }) => pubkeys?.length,
    output: ({ m, pubkeys }) => (m === undefined || !pubkeys ? undefined : write(m, pubkeys)),
  });

  if (validate) {
    // A missing m becomes 0, which the range check below refuses.
    const { m = 0, n, pubkeys = [], signatures } = payment;
    if (!pubkeys.every(isKey)) throw new TypeError('Invalid pubkey');
    const isPossible =
      Number.isInteger(m) && m >= 1 && m <= pubkeys.length && pubkeys.length <= 16 && n === pubkeys.length;
    if (!isPossible || (output && !equalBytes(output, write(m, pubkeys)))) {
      throw new TypeError('p2ms output is invalid');
    }
    if (signatures && signatures.length !== m) throw new TypeError(`Expected ${m} signatures`);
    assertSpending(SPENDING.p2ms, fields, payment);
  }
  return payment;
};
