/*
 * Checks base58 and cash addresses in both directions and the errors for damaged or mismatched
 * text. The first table goes through version and hash, while the published vectors are compared as
 * raw payloads. The invalid ones go through `toOutputScript`, so they must fail as segwit
 * addresses too.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { expect, test } from 'vitest';
import { address, bs58check, networks } from './index.ts';
import vectors from './vectors/base58.json' with { type: 'json' };

const { decodeAddress, encodeAddress } = bs58check;
const { bitcoin, bitcoincash, bitcoincashTest, decred, zcash } = networks;

// The Zcash and Decred versions, 0x1cb8 and 0x73f, are above 255 and take two bytes. The cash rows
// share one hash, so only version and prefix change the text.
test.each([
  ['1AGNa15ZQXAZUgFiqJ2i7Z2DPU2J6hW62i', 0, '65a16059864a2fdbc7c99a4723a8395bc6f188eb', bitcoin],
  ['3CMNFxN1oHBc4R1EpboAL5yzHGgE611Xou', 5, '74f209f6ea907e2ea48f74fae05782ae8a665257', bitcoin],
  ['mo9ncXisMeAoXwqcV5EWuyncbmCcQN4rVs', 111, '53c0307d6851aa0ce7825ba883c6bd9ad242b486', networks.testnet],
  ['2N2JD6wb56AfK4tfmM6PwdVmoYk2dCKf4Br', 196, '6349a418fc4578d10a372b54b45c280cc8c4382f', networks.testnet],
  ['t1XVXWCvpMgBvUaed4XDqWtgQgJSu1Ghz7F', 0x1cb8, '9564d9fed247986b15a2f57d0b3b032eeb28476c', zcash],
  ['DsUZxxoHJSty8DCfwfartwTYbuhmVct7tJu', 0x73f, '2789d58cfa0957d206f025c2af056fc8a77cebb0', decred],
  [
    'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a',
    0,
    '76a04053bda0a88bda5177b86a15c3b29f559873',
    bitcoincash,
  ],
  [
    'bitcoincash:ppm2qsznhks23z7629mms6s4cwef74vcwvn0h829pq',
    5,
    '76a04053bda0a88bda5177b86a15c3b29f559873',
    bitcoincash,
  ],
  [
    'bchtest:qpm2qsznhks23z7629mms6s4cwef74vcwvqcw003ap',
    111,
    '76a04053bda0a88bda5177b86a15c3b29f559873',
    bitcoincashTest,
  ],
])('%s reads and writes', (text, version, hex, network) => {
  const hash = hexToBytes(hex);
  expect(decodeAddress(text, network)).toEqual({ version, hash });
  expect(encodeAddress(hash, version, network)).toBe(text);
});

test.each(vectors.valid)('published: %s', (row) => {
  // A row holds the text, the version in hex and the payload in hex; the last two joined are the
  // encoded bytes.
  const [text, version, payload] = row.split(' ') as [string, string, string];
  expect(bytesToHex(bs58check.decode(text))).toBe(version + payload);
  expect(bs58check.encode(hexToBytes(version + payload))).toBe(text);
});

test.each(vectors.invalid)('published as no address: %s', (text) => {
  for (const network of [bitcoin, networks.testnet]) {
    expect(() => address.toOutputScript(text, network)).toThrow('has no matching Script');
  }
});

test('a cash address reads without its prefix and in capitals, but not with both cases', () => {
  const text = 'qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a';
  expect(decodeAddress(text, bitcoincash).version).toBe(0);
  expect(decodeAddress(text.toUpperCase(), bitcoincash).version).toBe(0);
  expect(() => decodeAddress(`Q${text.slice(1)}`, bitcoincash)).toThrow('upper and lower case');
  // The prefix goes into the checksum, so the same characters under bchtest don't fit.
  expect(() => decodeAddress(`bchtest:${text}`, bitcoincash)).toThrow('checksum');
});

/**
 * The checksum of this text is valid, so the length is what gets it refused.
 */
const payloadOf = (length: number) => bs58check.encode(new Uint8Array(length));

// Payloads of 21 and 22 bytes are accepted, so 20 and 23 lie just outside. Decred text is measured
// before its checksum is looked at: here 25 bytes where 26 are due.
test.each([
  ['1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu', bitcoincash, ' is not a cash address'],
  ['1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggv', bitcoin, 'invalid checksum'],
  ['DsUZxxoHJSty8DCfwfartwTYbuhmVct7tJv', decred, ' invalid checksum'],
  [base58.encode(new Uint8Array(25)), decred, ' invalid address length'],
  [payloadOf(20), bitcoin, ' is too short'],
  [payloadOf(23), bitcoin, ' is too long'],
  ['', bitcoin, 'invalid checksum'],
])('%s is refused', (text, network, message) => {
  // A message that begins with a space follows the address; the others stand alone.
  expect(() => decodeAddress(text, network)).toThrow(message.startsWith(' ') ? text + message : message);
});
