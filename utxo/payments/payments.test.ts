/*
 * Holds the payment forms against known addresses and against scripts spelled out byte by byte. A
 * test gives a form some of its fields, reads others that it derives from them, and compares the
 * result. Because the expected values don't come from the forms themselves, a mistake that reading
 * and writing have in common still shows. Failure cases give missing, malformed or contradicting
 * fields and expect the call itself to throw, except where validation is turned off and the error
 * waits until a field is read.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { describe, expect, test } from 'vitest';
import { bip32, crypto, networks, type Payment, payments } from '../index.ts';

/**
 * Lets undefined through, so an absent field shows up as a failed comparison and not as an error
 * inside the conversion.
 */
const hex = (bytes: Uint8Array | undefined) => bytes && bytesToHex(bytes);
const HASH = '2789d58cfa0957d206f025c2af056fc8a77cebb0';
const hash = hexToBytes(HASH);
/**
 * This is HASH as a key hash address on the Decred main network, so tests can go from either one
 * to the other.
 */
const DECRED_ADDRESS = 'DsUZxxoHJSty8DCfwfartwTYbuhmVct7tJu';

// Seed of the words "abandon" (11 times) and "about", from BIP84 and BIP86
const seed = hexToBytes(
  '5eb00bbddcf069084889a8ab9155568165f5c453ccb85e70811aaed6f6da5fc19a5ac40b389cd370d086206dec8aa6c43daea6690f20ad3d8d48b2d2ce9e38e4',
);
// The path decides the form: paths under 84' expect a key hash address (bc1q), paths under 86' a
// taproot one (bc1p).
test.each([
  ["m/84'/0'/0'/0/0", 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu'],
  ["m/84'/0'/0'/0/1", 'bc1qnjg0jd8228aq7egyzacy8cys3knf9xvrerkf9g'],
  ["m/84'/0'/0'/1/0", 'bc1q8c6fshw2dlwun7ekn9qwf37cu2rn755upcp6el'],
  ["m/86'/0'/0'/0/0", 'bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr'],
  ["m/86'/0'/0'/0/1", 'bc1p4qhjn9zdvkux4e44uhx8tc55attvtyu358kutcqkudyccelu0was9fqzwh'],
  ["m/86'/0'/0'/1/0", 'bc1p3qkhfews2uk44qtvauqyr2ttdsw7svhkl9nkm9s9c3x4ax5h60wqwruhk7'],
])('the key at %s has the published address', (path, address) => {
  const { publicKey } = bip32.fromSeed(seed).derivePath(path);
  const form = path.startsWith("m/86'") ? payments.p2tr : payments.p2wpkh;
  expect(form({ pubkey: publicKey }).address).toBe(address);
  // With both fields given the form also checks one against the other, so this fails if the
  // address and the key lead to different hashes.
  expect(form({ address, pubkey: publicKey }).output).toEqual(form({ pubkey: publicKey }).output);
});

test('taproot tweaks a key as published, with and without its parity byte', () => {
  const pubkey = hexToBytes('d6889cb081036e0faefa3a35157ad71086b123b2b144b649798b494c300a961d');
  const output = '512053a1f6e454df1aa2776a2814a721372d6258050de330b3c6d10ee8f4e0dda343';
  // The output is OP_1 (51), a push of 32 bytes (20) and the tweaked key, which differs from the
  // key that was given.
  expect(hex(payments.p2tr({ pubkey }).output)).toBe(output);
  // The tweak starts from the x coordinate alone, so a leading 3 for an odd y must not change the
  // result.
  expect(hex(payments.p2tr({ pubkey: Uint8Array.of(3, ...pubkey) }).output)).toBe(output);
});

describe('each form gives the same output from hash, output and address', () => {
  // Each script is written out around the hash, so the opcodes before and after it are checked
  // too. The networks vary because the address depends on them while the script doesn't.
  test.each([
    ['p2pkh', networks.bitcoin, `76a914${HASH}88ac`],
    ['p2sh', networks.zcash, `a914${HASH}87`],
    ['p2wpkh', networks.litecoin, `0014${HASH}`],
    ['p2wsh', networks.bitcoin, `0020${'5a'.repeat(32)}`],
    ['sstxpkh', networks.decred, `ba76a914${HASH}88ac`],
    ['sstxsh', networks.decredTest, `baa914${HASH}87`],
    ['sstxchange', networks.decred, `bd76a914${HASH}88ac`],
  ] as const)('%s', (name, network, output) => {
    const form = payments[name];
    // The output is the one value fixed by the table. The address and hash read from it are then
    // fed back in, each alone, and have to lead to the same script.
    const fromOutput = form({ output: hexToBytes(output), network });
    const { address, hash } = fromOutput;
    expect(fromOutput).toMatchObject({ name, network });
    expect(hex(form({ hash, network }).output)).toBe(output);
    expect(hex(form({ address, network }).output)).toBe(output);
    expect(form({ address, hash, output: hexToBytes(output), network }).address).toBe(address);

    // It has the length that the form expects, so it passes the length check and gets as far as
    // the comparison of hashes.
    const other = new Uint8Array(hash!.length);
    expect(() => form({ address, hash: other, network })).toThrow('Hash mismatch');
    expect(() => form({ hash: other, output: hexToBytes(output), network })).toThrow('Hash mismatch');
    // One byte too many at the end must be refused, even though the hash could still be found at
    // its usual place.
    expect(() => form({ output: hexToBytes(`${output}00`), network })).toThrow(`${name} output is invalid`);
    expect(() => form({ network })).toThrow('Not enough data');
  });
});

test('nested segwit hashes the script of the key', () => {
  const redeem = payments.p2wpkh({ hash });
  // The two wrappers hash the same script differently: p2sh takes the 20 bytes of hash160 (push
  // 14), p2wsh the 32 bytes of sha256 (push 20).
  expect(hex(payments.p2sh({ redeem }).output)).toBe(`a914${hex(crypto.hash160(redeem.output!))}87`);
  expect(hex(payments.p2wsh({ redeem }).output)).toBe(`0020${hex(crypto.sha256(redeem.output!))}`);
});

test('a witness payment on a network without segwit addresses has no address', () => {
  const payment = payments.p2wpkh({ hash, network: networks.dash });
  // Only the address needs a prefix from the network. The output must still be there, and reading
  // the address must give undefined instead of throwing.
  expect([payment.address, hex(payment.output)]).toEqual([undefined, `0014${HASH}`]);
});

test('stake forms read an address as a Decred one unless told otherwise', () => {
  // No network is given here, so the address can be read only if the form falls back to Decred.
  expect(hex(payments.sstxpkh({ address: DECRED_ADDRESS }).output)).toBe(`ba76a914${HASH}88ac`);
});

const taproot = 'bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr';
// Each message tells which check has to catch the row. In the embed rows, for example, 6b isn't
// OP_RETURN, and 6a02aabb pushes the two bytes aabb while the data field says aa.
test.each<[string, keyof typeof payments, Partial<Payment>]>([
  ['Invalid prefix or Network mismatch', 'p2tr', { address: taproot, network: networks.litecoin }],
  ['Invalid address version', 'p2tr', { address: 'bc1zw508d6qejxtdg4y5r3zarvaryvaxxpcs' }],
  ['Invalid pubkey for p2tr', 'p2tr', { pubkey: new Uint8Array(32) }],
  ['Hash mismatch', 'p2tr', { address: taproot, output: Uint8Array.of(0x51, 32, ...new Uint8Array(32)) }],
  ['Invalid version or Network mismatch', 'sstxsh', { address: DECRED_ADDRESS }],
  ['Invalid version or Network mismatch', 'p2sh', { address: '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu' }],
  ['Expected 20 bytes', 'p2pkh', { hash: new Uint8Array(32) }],
  ['Expected 33 bytes', 'p2wpkh', { pubkey: new Uint8Array(65) }],
  ['Output is invalid', 'embed', { output: hexToBytes('6a55') }],
  ['Output is invalid', 'embed', { output: hexToBytes('6b') }],
  ['Data mismatch', 'embed', { output: hexToBytes('6a02aabb'), data: [Uint8Array.of(0xaa)] }],
  ['sstxcommitment output is invalid', 'sstxcommitment', { output: new Uint8Array(32) }],
  ['Hash mismatch', 'sstxcommitment', { address: DECRED_ADDRESS, hash: new Uint8Array(20) }],
])('"%s" from %s', (message, name, fields) => {
  // The text only has to occur somewhere in the message. The fields are never read, so the error
  // must come from the call itself.
  expect(() => payments[name](fields)).toThrow(message);
});

test('data outputs hold their pushes in the shortest form', () => {
  const data = [hexToBytes('deadbeef'), new Uint8Array(80).fill(7)];
  const { output } = payments.embed({ data });
  // Four bytes fit a direct push (04). Eighty are more than the 75 that a direct push can hold, so
  // OP_PUSHDATA1 (4c) and the length 50 come first.
  expect(hex(output)).toBe(`6a04deadbeef4c50${'07'.repeat(80)}`);
  expect(payments.embed({ output }).data).toEqual(data);
  // A single byte from 1 to 16 has an opcode of its own: 5 becomes 0x50 + 5 = 55.
  expect(hex(payments.embed({ data: [Uint8Array.of(5)] }).output)).toBe('6a55');
  // OP_RETURN with nothing behind it is a valid data output with an empty list, not a missing one.
  expect(payments.embed({ output: hexToBytes('6a') }).data).toEqual([]);
});

test('a ticket commitment holds hash and amount', () => {
  const { output } = payments.sstxcommitment({ hash, amount: '100000000' });
  // After OP_RETURN, 1e announces 30 bytes: 20 of the hash, 8 of the amount and 2 of limits. The
  // amount 100000000 is 0x05f5e100, which is written little-endian as 00e1f50500000000.
  expect(hex(output)).toBe(`6a1e${HASH}00e1f505000000000058`);
  expect(payments.sstxcommitment({ output }).address).toBe(DECRED_ADDRESS);
  // A hash alone is enough to create the payment, but without an amount the output stays
  // undefined.
  expect(payments.sstxcommitment({ hash }).output).toBeUndefined();
});

test('a hash does not share the memory of the output it was read from', () => {
  const outputs = [payments.p2pkh({ hash }).output!, payments.sstxcommitment({ hash, amount: '1' }).output!];
  for (const [i, form] of [payments.p2pkh, payments.sstxcommitment].entries()) {
    // A Buffer is needed here: its slice shares memory with the original, while that of a plain
    // Uint8Array copies. A form that sliced the Buffer directly would pass with plain bytes and
    // fail here.
    const output = Buffer.from(outputs[i]!);
    const payment = form({ output });
    // This first read fixes the value on the payment. Wiping the output afterwards would still
    // change it if it were a view of the same memory.
    expect(hex(payment.hash)).toBe(HASH);
    output.fill(0);
    expect(hex(payment.hash)).toBe(HASH);
  }
});

test('without validation only the field that cannot be derived fails', () => {
  // The output follows from the hash, so the broken address is never decoded.
  const payment = payments.p2pkh({ hash, address: 'nonsense' }, { validate: false });
  expect(hex(payment.output)).toBe(`76a914${HASH}88ac`);
  // Creating the payment succeeds because fields are derived on reading; the output then needs the
  // hash, and the hash needs the address.
  const broken = payments.p2pkh({ address: 'nonsense' }, { validate: false });
  expect(() => broken.output).toThrow();
});

test('bare keys and multisig', () => {
  const keys = [0, 1, 2].map((index) => bip32.fromSeed(seed).derive(index).publicKey);
  const { output } = payments.p2ms({ m: 2, pubkeys: keys });
  // The script reads OP_2, three pushes of 33 bytes (21), OP_3 and OP_CHECKMULTISIG (ae). The keys
  // stay in the order given.
  expect(hex(output)).toBe(`52${keys.map((key) => `21${hex(key)}`).join('')}53ae`);
  expect(payments.p2ms({ output })).toMatchObject({ m: 2, pubkeys: keys });
  // Four signatures can't come from three keys.
  expect(() => payments.p2ms({ m: 4, pubkeys: keys })).toThrow('p2ms output is invalid');
  const single = payments.p2pk({ pubkey: keys[0] });
  expect(hex(single.output)).toBe(`21${hex(keys[0])}ac`);
  expect(payments.p2pk({ output: single.output }).pubkey).toEqual(keys[0]);
});
