/*
 * Checks that transactions of the supported networks come back byte for byte after reading, with
 * the right sizes, ids and hashes. Real transactions and blocks come from a vector file and one
 * segwit sample is compared with another library; the remaining cases are put together from hex
 * fields. Later tests cover damaged or truncated input and the defaults of new transactions.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import * as peer from '@scure/btc-signer';
import { describe, expect, test } from 'vitest';
import { crypto, networks, Transaction, type TransactionOptions } from '../index.ts';
import vectors from '../vectors/transactions.json' with { type: 'json' };

// The signed example of BIP143: one input of each kind
const SEGWIT =
  '01000000000102fff7f7881a8099afa6940d42d1e7f6362bec38171ea3edf433541db4e4ad969f00000000494830450221008b9d1dc26ba6a9cb62127b02742fa9d754cd3bebf337f7a55d114c8e5cdd30be022040529b194ba3f9281a99f2b1c0a19c0489bc22ede944ccf4ecbab4cc618ef3ed01eeffffffef51e1b804cc89d182d279655c3aa89e815b1b309fe287d9b2b55d57b90ec68a0100000000ffffffff02202cb206000000001976a9148280b37df378db99f66f85c95a783a76ac7a6d5988ac9093510d000000001976a9143bde42dbee7e4dbe6a21b2d50ce2f0167faa815988ac000247304402203609e17b84f6a7d30c80bfa610b5b4542f32a8a0d5447a12fb1366d7f01cc44a0220573a954c4518331561406f90300e8f3358f51928d43c212a8caed02de67eebee0121025476c2e83188368da1ce3e292e7acafcdb3566bb0ad253f62fc70f07aeee635711000000';

/**
 * Hashes pairs level by level until one is left. A last hash without a partner is paired with
 * itself: three hashes give the pairs (0, 1) and (2, 2), then one root.
 */
const merkleRoot = (hashes: Uint8Array[]): Uint8Array => {
  if (hashes.length === 1) return hashes[0]!;
  const pairs = Array.from({ length: Math.ceil(hashes.length / 2) }, (_, i) =>
    crypto.hash256(Uint8Array.of(...hashes[2 * i]!, ...(hashes[2 * i + 1] ?? hashes[2 * i]!))),
  );
  return merkleRoot(pairs);
};

test.each(vectors.transactions)('transaction %# is written back as it was read', (hex) => {
  const tx = Transaction.fromHex(hex);
  expect(tx.toHex()).toBe(hex);
  // Two hex digits make one byte, so this compares the computed size with the real one.
  expect(tx.byteLength()).toBe(hex.length / 2);
});

test.each(vectors.blocks)('block %# holds its transactions under their ids', (hex) => {
  const bytes = hexToBytes(hex);
  // The block header takes 80 bytes, and the number of transactions follows it.
  const count = bytes[80]!;
  // Below 0xfd the count is a single byte, which is what lets the first transaction start at 81.
  expect(count).toBeLessThan(0xfd);
  const hashes: Uint8Array[] = [];
  let offset = 81;
  while (offset < bytes.length) {
    // The later transactions still follow in the bytes, so strict reading would refuse this one.
    const tx = Transaction.fromBuffer(bytes.subarray(offset), { nostrict: true });
    // No hash has been collected before the first transaction, which has to be the coinbase, and
    // the others must not be.
    expect(tx.isCoinbase()).toBe(hashes.length === 0);
    hashes.push(tx.getHash());
    // A wrong size would start the next read in the wrong place, so the loop tests byteLength too.
    offset += tx.byteLength();
  }
  expect(hashes).toHaveLength(count);
  // The Merkle root stands in the header after the version of 4 bytes and the previous hash of 32.
  // It is in internal byte order, so it is built from getHash and not from the reversed ids.
  expect(bytesToHex(merkleRoot(hashes))).toBe(bytesToHex(bytes.subarray(36, 68)));
});

test('witnesses count for the size and the witness hash, not for the id', () => {
  const tx = Transaction.fromHex(SEGWIT);
  // An independent implementation supplies the expected id, weight and virtual size.
  const other = peer.Transaction.fromRaw(hexToBytes(SEGWIT));
  expect(tx.toHex()).toBe(SEGWIT);
  expect(tx.getId()).toBe(other.id);
  expect(tx.weight()).toBe(other.weight);
  expect(tx.virtualSize()).toBe(other.vsize);
  // The witness hash covers the complete serialisation, which is the sample itself.
  expect(tx.getHash(true)).toEqual(crypto.hash256(hexToBytes(SEGWIT)));
  // The first input signs in its script and has an empty witness; the second has a signature and a
  // public key.
  expect(tx.ins.map(({ witness }) => witness.length)).toEqual([0, 2]);
  expect(tx.toBuffer(undefined, undefined, false)).toHaveLength(tx.byteLength(false));
});

test('a transaction is written into the bytes of a caller', () => {
  const tx = Transaction.fromHex(SEGWIT);
  // Leaves room for 5 bytes before the transaction and 2 after it.
  const target = new Uint8Array(tx.byteLength() + 7);
  // With an offset the result is just the written part, without the spare bytes on either side.
  expect(bytesToHex(tx.toBuffer(target, 5))).toBe(SEGWIT);
  expect(bytesToHex(target)).toBe(`0000000000${SEGWIT}0000`);
  // Memory that is too small fails instead of receiving a truncated transaction.
  expect(() => tx.toBuffer(new Uint8Array(10))).toThrow(RangeError);
});

test('a transaction that spends a shortened hash is refused, not padded', () => {
  const tx = Transaction.fromHex(SEGWIT);
  // The size counts 32 bytes for a hash, so the writer ends one byte early and toBuffer refuses
  // the result.
  tx.ins[0]!.hash = new Uint8Array(31);
  expect(() => tx.getId()).toThrow('shorter than its format asks for');
});

test('parsed parts do not share the memory they were read from', () => {
  // A Buffer is the harder case, because its slice method shares memory where that of a plain
  // Uint8Array copies.
  const bytes = Buffer.from(SEGWIT, 'hex');
  const tx = Transaction.fromBuffer(bytes);
  // Wipes the source after parsing; a field that still pointed into it would now be written as
  // zeros.
  bytes.fill(0);
  expect(tx.toHex()).toBe(SEGWIT);
});

test('amounts are exact up to 64 bits', () => {
  const tx = new Transaction();
  // The first value is 2^64 - 1 and the second 2^53 + 1, which a number cannot hold. The third is
  // given as a number and comes back as text.
  tx.outs = ['18446744073709551615', '9007199254740993', 5000].map((value) => ({
    value,
    script: Uint8Array.of(0x51),
  }));
  tx.ins = [
    { hash: new Uint8Array(32).fill(1), index: 0, script: new Uint8Array(), sequence: 0, witness: [] },
  ];
  const values = Transaction.fromHex(tx.toHex()).outs.map(({ value }) => value);
  expect(values).toEqual(['18446744073709551615', '9007199254740993', '5000']);
});

/** Fields of a transaction as text: blanks are only for reading. */
const hexOf = (...fields: string[]) => fields.join('').replaceAll(' ', '');
/**
 * The length counts bytes, since the repeated text is one byte of two digits.
 */
const filled = (byte: string, length: number) => byte.repeat(length);

/**
 * One input: a hash of 32 bytes, index 2, a script of 3 bytes and sequence 0xfffffffe.
 */
const INPUTS = hexOf('01', filled('aa', 32), '02000000', '03 010203', 'feffffff');
/**
 * One output: the value is little-endian, 0x05f5e100 = 100000000, and the script is one byte long.
 */
const OUTPUTS = hexOf('01', '00e1f50500000000', '01 51');
const LOCKTIME = '07000000';
/**
 * The three parts of the proof are 48 + 96 + 48 = 192 bytes.
 */
const GROTH16 = filled('c1', 192);
/**
 * The leading bytes of the eight points in order. Some have the low bit set, so both values of
 * yLsb are covered, and 0a marks the one point with an x of 64 bytes.
 */
const PHGR13 = ['02', '03', '0a', '02', '03', '02', '02', '03']
  .map((lead) => lead + filled('d2', lead === '0a' ? 64 : 32))
  .join('');
/**
 * The values 1 and 2 come first. The 288 bytes are nine strings of 32 from the anchor to the macs,
 * and the 1202 after the proof are two ciphertexts of 601.
 */
const joinSplit = (proof: string) =>
  hexOf('0100000000000000', '0200000000000000', filled('b0', 288), proof, filled('b1', 1202));
/**
 * The 128 bytes are the four slices of 32, and the last 64 are the signature of the spend.
 */
const SPEND = hexOf(filled('51', 128), GROTH16, filled('52', 64));
/**
 * The slices of an output add up to 32 * 3 + 580 + 80 = 756 bytes.
 */
const OUTPUT = hexOf(filled('61', 756), GROTH16);
/**
 * Key and signature after the JoinSplits: 32 + 64 bytes.
 */
const SIGNED = filled('e5', 96);

// Runs the same checks for three networks. In the Zcash headers the 80 in the fourth byte is the
// overwintered bit above the version. The 11 zero bytes of the empty version 4 are the balance of
// 8 and three list counts. The Dash case with a type but no payload has version 2, below the 3
// that a payload needs.
describe.each<{ name: string; network: TransactionOptions['network']; cases: Record<string, string[]> }>([
  {
    name: 'zcash',
    network: networks.zcash,
    // Each from its first byte to the last; what follows the second item is the extra data
    cases: {
      'version 1': [hexOf('01000000', INPUTS, OUTPUTS, LOCKTIME)],
      'version 2 without JoinSplits': [hexOf('02000000', INPUTS, OUTPUTS, LOCKTIME), '00'],
      'version 2': [
        hexOf('02000000', INPUTS, OUTPUTS, LOCKTIME),
        hexOf('02', joinSplit(PHGR13), joinSplit(PHGR13), SIGNED),
      ],
      'version 3': [
        hexOf('03000080 7082c403', INPUTS, OUTPUTS, LOCKTIME, '09000000'),
        hexOf('01', joinSplit(PHGR13), SIGNED),
      ],
      'version 4 without shielded parts': [
        hexOf('04000080 85202f89', INPUTS, OUTPUTS, LOCKTIME, '09000000'),
        filled('00', 11),
      ],
      'version 4': [
        hexOf('04000080 85202f89', INPUTS, OUTPUTS, LOCKTIME, '09000000'),
        hexOf('f6ffffffffffffff', '01', SPEND, '02', OUTPUT, OUTPUT),
        hexOf('01', joinSplit(GROTH16), SIGNED, filled('f6', 64)),
      ],
    },
  },
  {
    name: 'dash',
    network: networks.dash,
    cases: {
      classic: [hexOf('02000000', INPUTS, OUTPUTS, LOCKTIME)],
      special: [hexOf('03000500', INPUTS, OUTPUTS, LOCKTIME), '03 aabbcc'],
      'special of a later version': [hexOf('04000700', INPUTS, OUTPUTS, LOCKTIME), '03 aabbcc'],
      'special of a later type': [hexOf('03000900', INPUTS, OUTPUTS, LOCKTIME), '03 aabbcc'],
      'type without a payload': [hexOf('02000100', INPUTS, OUTPUTS, LOCKTIME)],
    },
  },
  {
    name: 'peercoin',
    network: networks.peercoin,
    cases: {
      'time stamp': [hexOf('01000000 78563412', INPUTS, OUTPUTS, LOCKTIME)],
      'time stamp 0': [hexOf('01000000 00000000', INPUTS, OUTPUTS, LOCKTIME)],
    },
  },
])('$name', ({ network, cases }) => {
  test.each(Object.entries(cases))('%s', (_name, [common, ...extra]) => {
    const hex = hexOf(common!, ...extra);
    const tx = Transaction.fromHex(hex, { network });
    // The inputs, outputs and locktime are the same in these cases, so one expectation shows that
    // the fields around them were not misread.
    expect(tx).toMatchObject({ locktime: 7, ins: [{ index: 2 }], outs: [{ value: '100000000' }] });
    expect(tx.toHex()).toBe(hex);
    expect(tx.byteLength()).toBe(hex.length / 2);
    // Extra data is what follows the common part, with the length byte in front of a Dash payload;
    // without any it is undefined.
    expect(tx.getExtraData()).toEqual(extra.length > 0 ? hexToBytes(hexOf(...extra)) : undefined);
    // The hash covers the extra data as well, unlike witnesses, which the id leaves out.
    expect(bytesToHex(tx.getHash())).toBe(bytesToHex(crypto.hash256(hexToBytes(hex))));
  });
});

test('Zcash fields are read where they stand', () => {
  // The balance f6ff…ff is -10 in two's complement, and the two zeros are the empty lists of
  // spends and outputs. With both empty no binding signature follows, so the text ends after the
  // key and signature of the JoinSplit.
  const hex = hexOf('04000080 85202f89', INPUTS, OUTPUTS, LOCKTIME, '09000000', 'f6ffffffffffffff 00 00');
  const tx = Transaction.fromHex(hexOf(hex, '01', joinSplit(GROTH16), SIGNED), { network: networks.zcash });
  expect(tx).toMatchObject({ version: 4, expiry: 9 });
  // The first four bytes, 04000080, split into version 4 and the overwintered bit; the next four
  // are the group id in little-endian order.
  expect(tx.getSpecificData()).toMatchObject({
    overwintered: 1,
    versionGroupId: 0x892f2085,
    valueBalance: -10,
    joinsplits: [{ vpubOld: 1, vpubNew: 2, zkproof: { type: 'sapling' } }],
  });
});

describe('decred', () => {
  const network = networks.decred;
  // The byte 01 between index and sequence is the tree; the input has no script here, as that
  // belongs to the witness.
  const inputs = hexOf('01', filled('aa', 32), '02000000', '01', 'feffffff');
  // The two zero bytes after the value are the script version.
  const outputs = hexOf('01', '00e1f50500000000', '0000', '01 51');
  const prefix = hexOf(inputs, outputs, LOCKTIME, '09000000');
  // One witness: value 5000000000, height 10, block index 11 and a script of two bytes.
  const witness = hexOf('01', '00f2052a01000000', '0a000000', '0b000000', '02 5152');

  test('a full transaction has the id of its prefix', () => {
    // The header holds version 1 and type 0, the type with witnesses.
    const hex = hexOf('01000000', prefix, witness);
    const tx = Transaction.fromHex(hex, { network });
    expect(tx).toMatchObject({ version: 1, type: 0, locktime: 7, expiry: 9 });
    expect(tx.ins[0]).toMatchObject({
      decredTree: 1,
      sequence: 0xfffffffe,
      decredWitness: { value: '5000000000', height: 10, blockIndex: 11, script: Uint8Array.of(0x51, 0x52) },
    });
    expect(tx.toHex()).toBe(hex);
    // The weight is the plain number of bytes, witnesses included.
    expect(tx.weight()).toBe(hex.length / 2);
    // The same prefix under type 1. The writer has to change the type when it leaves out the
    // witnesses, otherwise the id would differ.
    const prefixBytes = hexToBytes(hexOf('01000100', prefix));
    expect(tx.toBuffer(undefined, undefined, false)).toEqual(prefixBytes);
    expect(tx.byteLength(false)).toBe(prefixBytes.length);
    expect(tx.getHash()).toEqual(crypto.blake256(prefixBytes));
  });

  test('a prefix reads alone', () => {
    const tx = Transaction.fromHex(hexOf('01000100', prefix), { network });
    // Type 1 alone settles this, so toHex, which asks for witnesses, still adds none.
    expect(tx.hasWitnesses()).toBe(false);
    expect(tx.toHex()).toBe(hexOf('01000100', prefix));
  });

  // Each row breaks one rule of the reader, and the title doubles as the expected message. The
  // last row stops at the script version, so nothing has to follow it.
  test.each([
    ['Unsupported Decred transaction version', hexOf('02000000', prefix, witness)],
    ['Unsupported Decred transaction type', hexOf('01000200', prefix, witness)],
    ['Non equal number of ins and witnesses', hexOf('01000000', prefix, '00')],
    ['Unsupported Decred script version', hexOf('01000100', inputs, '01', filled('00', 8), '0100')],
  ])('%s', (message, hex) => {
    expect(() => Transaction.fromHex(hex, { network })).toThrow(message);
  });
});

// Each row pairs part of an error message with bytes that cause it. The superfluous witness is a
// flag followed by one empty list. The counts feffffffff and ff ffffffffffffffff announce far more
// inputs than there are bytes. fd0100 is a count of 1 in three bytes where one would do. Eight
// bytes of 7f make a balance beyond the exact range of a number. The Litecoin row has 01 where an
// absent extension block has 00.
test.each<[string, string, TransactionOptions['network']]>([
  ['Transaction has unexpected data', `${SEGWIT}00`, networks.bitcoin],
  [
    'Transaction has superfluous witness data',
    hexOf('01000000 0001', INPUTS, OUTPUTS, '00', LOCKTIME),
    networks.bitcoin,
  ],
  ['past the end', hexOf('01000000 feffffffff'), networks.bitcoin],
  ['past the end', hexOf('01000000 01', filled('aa', 36), 'fe ffffff7f 00'), networks.bitcoin],
  ['value out of range', hexOf('01000000 ff ffffffffffffffff'), networks.bitcoin],
  ['shortest form', hexOf('01000000 fd0100', INPUTS.slice(2), OUTPUTS, LOCKTIME), networks.bitcoin],
  ['Unsupported Zcash transaction', hexOf('05000080', INPUTS), networks.zcash],
  ['Unsupported Zcash transaction', hexOf('05000000', INPUTS), networks.zcash],
  [
    'Unsupported Zcash transaction',
    hexOf('01000000', INPUTS),
    { ...networks.zcash, consensusBranchId: undefined },
  ],
  [
    'value out of range',
    hexOf('04000080 85202f89', INPUTS, OUTPUTS, LOCKTIME, '00000000', filled('7f', 8)),
    networks.zcash,
  ],
  [
    'until it is confirmed',
    hexOf('02000000 0008', INPUTS, OUTPUTS, '01 aabbcc', LOCKTIME),
    networks.litecoin,
  ],
])('"%s" ends the reading', (message, hex, network) => {
  expect(() => Transaction.fromHex(hex, { network })).toThrow(message);
});

// The flag 08 and the single zero byte are dropped on reading, and the writer never puts them out,
// so both texts lead to the same bytes and the same id.
test("Litecoin's payments out of the extension block have the id of their plain form", () => {
  const network = networks.litecoin;
  const plain = hexOf('02000000', INPUTS, OUTPUTS, LOCKTIME);
  const tx = Transaction.fromHex(hexOf('02000000 0008', INPUTS, OUTPUTS, '00', LOCKTIME), { network });
  expect(tx).toMatchObject({ locktime: 7, ins: [{ index: 2 }], outs: [{ value: '100000000' }] });
  expect(tx.getId()).toBe(Transaction.fromHex(plain, { network }).getId());
});

// Covers a witness, a payload and the shielded part, each of which ends differently.
test('a transaction cut off anywhere is refused', () => {
  const samples: [string, TransactionOptions['network']][] = [
    [SEGWIT, networks.bitcoin],
    [hexOf('03000500', INPUTS, OUTPUTS, LOCKTIME, '03 aabbcc'), networks.dash],
    [hexOf('04000080 85202f89', INPUTS, OUTPUTS, LOCKTIME, '09000000', filled('00', 11)), networks.zcash],
  ];
  for (const [hex, network] of samples) {
    // Steps by one byte, from empty input up to one byte less than the whole.
    for (let length = 0; length < hex.length; length += 2) {
      // No message is given, because the cut can fall into different fields and trip different
      // checks.
      expect(() => Transaction.fromHex(hex.slice(0, length), { network })).toThrow();
    }
  }
});

test('new transactions start with the defaults of their network', () => {
  expect(new Transaction()).toMatchObject({ version: 1, locktime: 0, ins: [], outs: [] });
  expect(new Transaction({ network: networks.peercoin })).toMatchObject({ timestamp: 0 });
  expect(new Transaction({ network: networks.dash }).getSpecificData()).toEqual({ type: 'dash' });
  const zcash = new Transaction({ network: networks.zcash });
  expect(zcash.getSpecificData()).toMatchObject({ type: 'zcash', joinsplits: [] });
  // One object goes through the versions in turn, as the version alone decides which Zcash parts
  // are counted and written.
  for (const version of [1, 2, 3, 4]) {
    zcash.version = version;
    // toBuffer allocates byteLength bytes itself and throws if the writer leaves some of them
    // unfilled, so a size that is too large for a version fails inside that call.
    expect(zcash.byteLength()).toBe(zcash.toBuffer().length);
  }
});
