import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { describe, expect, test } from 'vitest';
import { script } from '../index.ts';

const { OPS } = script;
const HASH = '751e76e8199196d454941c45d1b3a323f1433bd6';

test('pushes take their shortest form', () => {
  // Takes data as hexadecimal and opcodes as numbers, so a case reads like the script it makes.
  const compiled = (...chunks: (string | number)[]) =>
    bytesToHex(
      script.compile(chunks.map((chunk) => (typeof chunk === 'string' ? hexToBytes(chunk) : chunk))),
    );
  expect(compiled(OPS.OP_RETURN!, '05')).toBe('6a55');
  // Empty data becomes OP_0, 81 becomes OP_1NEGATE (4f) and 16 becomes OP_16 (60). There is no
  // opcode for 17, so it takes a length byte: 01 11.
  expect(compiled('', '81', '10', '11')).toBe('004f600111');
  // The first length that a direct push can't hold: 76 is 4c, which is also the byte of
  // OP_PUSHDATA1, so 4c appears twice.
  expect(compiled('ab'.repeat(76))).toBe(`4c4c${'ab'.repeat(76)}`);
  expect(script.decompile(hexToBytes('6a55'))).toEqual([OPS.OP_RETURN, OPS.OP_5]);
  // Reading shortens too: the byte 5 pushed with a length comes out as OP_5.
  expect(script.decompile(hexToBytes('0105'))).toEqual([OPS.OP_5]);
  // OP_PUSHDATA1 isn't needed for three bytes, so it is gone after the round trip.
  expect(bytesToHex(script.compile(script.decompile(hexToBytes('4c03aabbcc'))))).toBe('03aabbcc');
  expect(() => script.compile([256])).toThrow(TypeError);
});

// In turn: no length byte, half of a two-byte length, two of three announced bytes, and a length
// of 4294967295 with one byte behind it. The last must fail without any attempt to reserve that
// much memory.
test.each(['4c', '4d01', '03aabb', '4effffffff00'])('the broken script %s has no chunks', (hex) => {
  expect(script.decompile(hexToBytes(hex))).toEqual([]);
});

test('scripts as text', () => {
  const hex = `76a914${HASH}88ac`;
  const text = `OP_DUP OP_HASH160 ${HASH} OP_EQUALVERIFY OP_CHECKSIG`;
  expect(script.toASM(hexToBytes(hex))).toBe(text);
  expect(bytesToHex(script.fromASM(text))).toBe(hex);
  // OP_FALSE, OP_TRUE and OP_NOP2 are second names for opcodes, so text may use either name.
  expect(bytesToHex(script.fromASM('OP_SSTX OP_FALSE OP_TRUE OP_NOP2'))).toBe('ba0051b1');
  // A byte without a name gives empty text instead of an error.
  expect(script.toASM(Uint8Array.of(0xfc))).toBe('');
  // An unknown name, an odd number of digits, and a word that every plain object inherits.
  for (const bad of ['OP_UNKNOWN', 'abc', 'constructor'])
    expect(() => script.fromASM(bad)).toThrow(TypeError);
});

test('the stack after pushes', () => {
  // The pushes are OP_0, OP_1, OP_1NEGATE, OP_16 and two bytes of data. Opcodes must yield the
  // bytes that they stand for on the stack, so OP_16 gives 10.
  const stack = script.toStack(hexToBytes('00514f60021234')).map(bytesToHex);
  expect(stack).toEqual(['', '01', '81', '10', '1234']);
  // OP_DUP is no push, so what it leaves can't be told from the script alone.
  expect(() => script.toStack(hexToBytes('76'))).toThrow(TypeError);
});

describe('script numbers', () => {
  // The values lie around the points where the length changes. 127 fits 7f, but the top bit of 128
  // is taken by the sign, so it needs a second byte: 8000, or 8080 when negative.
  test.each([
    [0, ''],
    [1, '01'],
    [-1, '81'],
    [127, '7f'],
    [128, '8000'],
    [-128, '8080'],
    [255, 'ff00'],
    [-32768, '008080'],
    [2 ** 31 - 1, 'ffffff7f'],
    [2 ** 31, '0000008000'],
    [2 ** 32, '0000000001'],
    [-(2 ** 39 - 1), 'ffffffffff'],
  ])('%d', (value, hex) => {
    expect(bytesToHex(script.number.encode(value))).toBe(hex);
    // The limit is raised to five bytes because values from 2 ** 31 on don't fit the default of
    // four.
    expect(script.number.decode(hexToBytes(hex), 5)).toBe(value);
  });

  // 80 is a negative zero and 00 a zero that should be empty. 0100 and 0180 are 1 and -1 with a
  // last byte that carries nothing but the sign.
  test.each(['80', '00', '0100', '0180'])('%s is longer than needed', (hex) => {
    expect(() => script.number.decode(hexToBytes(hex))).toThrow('Non-minimally encoded script number');
    // Without the strict rule they decode to -0, 0, 1 and -1. The absolute value covers all four
    // in one check.
    expect(Math.abs(script.number.decode(hexToBytes(hex), 4, false))).toBeLessThan(2);
  });

  test('five bytes need to be allowed', () => {
    // These bytes are 2 ** 31 from the table above, this time with the default limit.
    expect(() => script.number.decode(hexToBytes('0000008000'))).toThrow('Script number overflow');
  });
});

// From the reference client
const NONCANONICAL = [
  ['too short', '30050201ff020001'],
  [
    'too long',
    '30470221005990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba6105022200002d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01',
  ],
  [
    'hashtype',
    '304402205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba610502202d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed11',
  ],
  [
    'type',
    '314402205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba610502202d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01',
  ],
  [
    'total length',
    '304502205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba610502202d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01',
  ],
  ['S len oob', '301f01205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb101'],
  [
    'R+S',
    '304502205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba610502202d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed0001',
  ],
  [
    'R type',
    '304401205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba610502202d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01',
  ],
  ['R len = 0', '3024020002202d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01'],
  [
    'R<0',
    '304402208990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba610502202d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01',
  ],
  [
    'R padded',
    '30450221005990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba610502202d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01',
  ],
  [
    'S type',
    '304402205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba610501202d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01',
  ],
  ['S len = 0', '302402205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba6105020001'],
  [
    'S<0',
    '304402205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba61050220fd5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01',
  ],
  [
    'S padded',
    '304502205990e0584b2b238e1dfaad8d6ed69ecc1a4a13ac85fc0b31d0df395eb1ba61050221002d5876262c288beb511d061691bf26777344b702b00f8fe28621fe4e566695ed01',
  ],
];

describe('signatures', () => {
  // From the reference client
  const canonical = [
    '304402203932c892e2e550f3af8ee4ce9c215a87f9bb831dcac87b2838e2c2eaa891df0c022030b61dd36543125d56b9f9f3a1f9353189e5af33cdda8d77a5209aec03978fa001',
    '30450220076045be6f9eca28ff1ec606b833d0b87e70b2a630f5e3a496b110967a40f90a0221008fffd599910eefe00bc803c688c2eca1d2ba7f6b180620eaa03488e6585db6ba01',
    '3046022100876045be6f9eca28ff1ec606b833d0b87e70b2a630f5e3a496b110967a40f90a0221008fffd599910eefe00bc803c688c2eca1d2ba7f6b180620eaa03488e6585db6ba01',
    '300602010002010001',
  ];
  // The last of them has zero for both numbers: the check concerns only the encoding, not whether
  // a signature could be valid.
  test.each(canonical)('%s', (hex) => {
    const bytes = hexToBytes(hex);
    const { signature, hashType } = script.signature.decode(bytes);
    // Both numbers are filled up to 32 bytes, however short they are in the script.
    expect(signature).toHaveLength(64);
    // Encoding must drop that filling and put back a leading 00 where the top bit is set, or the
    // bytes would differ.
    expect(bytesToHex(script.signature.encode(signature, hashType))).toBe(hex);
    expect(script.isCanonicalScriptSignature(bytes)).toBe(true);
  });

  // The first column only labels the case in the test's name.
  test.each(NONCANONICAL)('%s: %s', (_fault, hex) => {
    expect(script.isCanonicalScriptSignature(hexToBytes(hex))).toBe(false);
    // The check answers with false where decoding the same bytes throws.
    expect(() => script.signature.decode(hexToBytes(hex))).toThrow();
  });

  test('only defined hash types', () => {
    // Replaces the last byte, the hash type, and leaves the rest of a valid signature alone, so
    // nothing else can cause the error.
    const withType = (type: string) => hexToBytes(canonical[0]!.slice(0, -2) + type);
    expect(() => script.signature.decode(withType('41'))).toThrow('Invalid hashType 65');
    expect(script.signature.decode(withType('81')).hashType).toBe(129);
    expect(() => script.signature.encode(new Uint8Array(64), 4)).toThrow('Invalid hashType 4');
    // The hash type is valid here, so it is the length of 63 that must be refused.
    expect(() => script.signature.encode(new Uint8Array(63), 1)).toThrow(TypeError);
  });
});
