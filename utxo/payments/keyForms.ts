import type { Bytes } from '../bytes.ts';
import { equalBytes } from '../bytes.ts';
import { bitcoin } from '../networks.ts';
import { type Chunk, compile, decompile, isCanonicalPubKey, OPS } from '../script/index.ts';
import { assertBytes, assertSource, createPayment, type PaymentForm } from './payment.ts';

const OP_RESERVED = OPS.OP_RESERVED!;

const isKey = (chunk: Chunk | undefined): chunk is Bytes =>
  chunk instanceof Uint8Array && isCanonicalPubKey(chunk);

/** An output that names the public key itself. */
export const p2pk: PaymentForm = (fields, { validate = true } = {}) => {
  assertSource(fields, ['pubkey', 'output']);
  assertBytes(fields.output);
  assertBytes(fields.pubkey, 33, 65);
  const { pubkey, output, network = bitcoin } = fields;
  const read = (script: Bytes) => decompile(script)[0] as Bytes;
  const write = (key: Bytes) => compile([key, OPS.OP_CHECKSIG!]);

  if (validate) {
    const key = pubkey ?? read(output!);
    if (!isKey(key)) throw new TypeError('Invalid pubkey');
    if (output && !equalBytes(output, write(key))) throw new TypeError('p2pk output is invalid');
  }
  return createPayment({ name: 'p2pk', network }, fields, {
    pubkey: () => output && read(output),
    output: () => pubkey && write(pubkey),
  });
};

/** An output that m of the named keys can spend together. */
export const p2ms: PaymentForm = (fields, { validate = true } = {}) => {
  assertSource(fields, ['pubkeys', 'output']);
  assertBytes(fields.output);
  const { output, network = bitcoin } = fields;
  const payment = createPayment({ name: 'p2ms', network }, fields, {
    m: () => output && (decompile(output)[0] as number) - OP_RESERVED,
    pubkeys: () => output && (decompile(output).slice(1, -2) as Bytes[]),
    output: ({ m, pubkeys }) =>
      m === undefined || !pubkeys
        ? undefined
        : compile([OP_RESERVED + m, ...pubkeys, OP_RESERVED + pubkeys.length, OPS.OP_CHECKMULTISIG!]),
  });

  if (validate) {
    const { m = 0, pubkeys = [] } = payment;
    if (!pubkeys.every(isKey)) throw new TypeError('Invalid pubkey');
    const isPossible = Number.isInteger(m) && m >= 1 && m <= pubkeys.length && pubkeys.length <= 16;
    const isSame = !output || equalBytes(output, p2ms({ m, pubkeys }, { validate: false }).output!);
    if (!isPossible || !isSame) throw new TypeError('p2ms output is invalid');
  }
  return payment;
};
