import * as peer from '@scure/btc-signer';
import { describe, expect, test } from 'vitest';
import { type Bytes, bip32, type Payment, payments, Transaction } from '../index.ts';

/**
 * Fixed seeds keep the keys the same in every run. Forms for one key use the first node, the
 * multisig uses all three.
 */
const nodes = [1, 2, 3].map((byte) => bip32.fromSeed(new Uint8Array(32).fill(byte)));
const keys = nodes.map(({ publicKey }) => publicKey);
const key = keys[0]!;
const shared = peer.p2ms(2, keys);

/** What a transaction that another library has signed carries for an output. */
function spend(locked: { script: Bytes }, signers: number): Partial<Payment> {
  // The option lets the library sign inputs without segwit from script and amount alone, so no
  // full previous transaction has to be made up.
  const tx = new peer.Transaction({ allowLegacyWitnessUtxo: true });
  const witnessUtxo = { script: locked.script, amount: 10_000n };
  tx.addInput({ ...locked, txid: 'ab'.repeat(32), index: 0, witnessUtxo });
  tx.addOutputAddress('bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu', 9000n);
  // Keys sign from the first one on, so two signers satisfy the 2-of-3 script.
  for (const { privateKey } of nodes.slice(0, signers)) tx.sign(privateKey!);
  tx.finalize();
  const [input] = Transaction.fromBuffer(tx.extract()).ins;
  return { input: input!.script, witness: input!.witness };
}

type Form = keyof typeof payments;

/** Takes a payment apart down to its keys and signatures, and puts it together again. */
function rebuild([form, ...inner]: Form[], fields: Partial<Payment>): Payment {
  // Input, witness and output are left behind on purpose: the second call has to derive them from
  // the parts alone.
  const { m, pubkeys, signatures, signature, pubkey, redeem } = payments[form!](fields);
  const parts = { m, pubkeys, signatures, signature, pubkey };
  // Each level of nesting uses up one form. For p2sh, p2wsh, p2ms the redeem payment goes to
  // p2wsh, and that one's to p2ms, which has no redeem and ends the recursion.
  return payments[form!]({ ...parts, redeem: redeem && rebuild(inner, redeem) });
}

describe('an output follows from what spends it, and what spends it from its parts', () => {
  test.each<[Form[], { script: Bytes }]>([
    [['p2pkh'], peer.p2pkh(key)],
    [['p2wpkh'], peer.p2wpkh(key)],
    [['p2sh', 'p2pk'], peer.p2sh(peer.p2pk(key))],
    [['p2sh', 'p2wpkh'], peer.p2sh(peer.p2wpkh(key))],
    [['p2sh', 'p2ms'], peer.p2sh(shared)],
    [['p2wsh', 'p2ms'], peer.p2wsh(shared)],
    [['p2sh', 'p2wsh', 'p2ms'], peer.p2sh(peer.p2wsh(shared))],
  ])('%s', (forms, locked) => {
    const unlocking = spend(locked, forms.includes('p2ms') ? 2 : 1);
    const rebuilt = rebuild(forms, unlocking);
    // The unlocking fields don't contain the output, so it must follow from the revealed key or
    // script.
    expect(rebuilt.output).toEqual(locked.script);
    expect(rebuilt.input).toEqual(unlocking.input);
    expect(rebuilt.witness).toEqual(unlocking.witness);
  });
});

const byKey = spend(peer.p2pkh(key), 1);
const byWitness = spend(peer.p2wpkh(key), 1);
const byScript = spend(peer.p2sh(shared), 2);
/**
 * The witness of a key hash holds the signature first, then the key.
 */
const [signature, pubkey] = byWitness.witness!;
// Faults include an item too many, an empty input, a field that contradicts the input, and data in
// the wrong place, such as a witness for p2pkh. The input 03 01 announces three bytes but holds
// one; it must not be taken for an empty script.
test.each<[string, Form, Partial<Payment>]>([
  ['p2pkh input is invalid', 'p2pkh', { pubkey, input: Uint8Array.of(...byKey.input!, 0x51) }],
  ['p2pkh input is invalid', 'p2pkh', { pubkey, input: new Uint8Array() }],
  ['p2pkh input is invalid', 'p2pkh', { ...byKey, signature }],
  ['p2pkh input is invalid', 'p2pkh', { pubkey, witness: byWitness.witness }],
  ['p2wpkh input is invalid', 'p2wpkh', { ...byWitness, input: byKey.input }],
  ['p2wpkh input is invalid', 'p2wpkh', { witness: [...byWitness.witness!, pubkey!] }],
  ['Invalid signature', 'p2pkh', { pubkey, signature: signature!.slice(1) }],
  ['Hash mismatch', 'p2wpkh', { ...byWitness, hash: new Uint8Array(20) }],
  ['Hash mismatch', 'p2sh', { ...byScript, redeem: payments.p2wpkh({ pubkey }) }],
  ['shortest form', 'p2sh', { input: Uint8Array.of(3, 1) }],
  ['Expected 2 signatures', 'p2ms', { m: 2, pubkeys: keys, signatures: [signature!] }],
  ['Expected bytes', 'p2pkh', { pubkey, input: '00' as unknown as Bytes }],
])('"%s" from %s', (message, form, fields) => {
  expect(() => payments[form](fields)).toThrow(message);
});

test('an output that nobody has signed for has no input yet', () => {
  // The key is known but no signature is, so both fields must stay undefined. Empty bytes would
  // look like a finished input.
  const payment = payments.p2sh({ redeem: payments.p2wpkh({ pubkey }) });
  expect(payment.input).toBeUndefined();
  expect(payment.witness).toBeUndefined();
});
