/*
 * Checks the conversion between addresses and output scripts in both directions, and the errors
 * for text or scripts that have no counterpart. The tables hold Bitcoin and testnet cases, with
 * the network picked from the text; the block over `networks` then builds scripts from one hash
 * and takes them through every network. Error texts are compared because they tell a foreign
 * prefix, a wrong encoding and an unmatched address apart.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { describe, expect, test } from 'vitest';
import { address, networks } from './index.ts';

const { bitcoin, bitcoincash, litecoin, testnet } = networks;
/**
 * Texts that begin with tb in either case go to testnet; the rest, the empty text and the tc one
 * included, are read as Bitcoin.
 */
const networkOf = (text: string) => (/^tb/i.test(text) ? testnet : bitcoin);

// From BIP173 and BIP350
test.each([
  ['BC1QW508D6QEJXTDG4Y5R3ZARVARY0C5XW7KV8F3T4', '0014751e76e8199196d454941c45d1b3a323f1433bd6'],
  [
    'tb1qrp33g0q5c5txsp9arysrx4k6zdkfs4nce4xj0gdcccefvpysxf3q0sl5k7',
    '00201863143c14c5166804bd19203356da136c985678cd4d27a1b8c6329604903262',
  ],
  [
    'bc1pw508d6qejxtdg4y5r3zarvary0c5xw7kw508d6qejxtdg4y5r3zarvary0c5xw7kt5nd6y',
    '5128751e76e8199196d454941c45d1b3a323f1433bd6751e76e8199196d454941c45d1b3a323f1433bd6',
  ],
  ['BC1SW50QGDZ25J', '6002751e'],
  ['bc1zw508d6qejxtdg4y5r3zarvaryvaxxpcs', '5210751e76e8199196d454941c45d1b3a323'],
  [
    'tb1qqqqqp399et2xygdj5xreqhjjvcmzhxw4aywxecjdzew6hylgvsesrxh6hy',
    '0020000000c4a5cad46221b2a187905e5266362b99d5e91c6ce24d165dab93e86433',
  ],
  [
    'tb1pqqqqp399et2xygdj5xreqhjjvcmzhxw4aywxecjdzew6hylgvsesf3hn0c',
    '5120000000c4a5cad46221b2a187905e5266362b99d5e91c6ce24d165dab93e86433',
  ],
  [
    'bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqzk5jj0',
    '512079be667ef9dcbbac55a06295ce870b07029bfcdb2dce28d959f2815b16f81798',
  ],
])('%s pays its script', (text, script) => {
  expect(bytesToHex(address.toOutputScript(text, networkOf(text)))).toBe(script);
  // Segwit addresses are written in lower case, so the ones in capitals come back lowered.
  expect(address.fromOutputScript(hexToBytes(script), networkOf(text))).toBe(text.toLowerCase());
});

// Only the first row gets as far as a foreign prefix. For the others `toOutputScript` swallows the
// decoding errors, so a broken checksum, a program of one byte and version 17 all end in the same
// message.
test.each([
  ['tc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vq5zuyut', ' has an invalid prefix'],
  ['bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqh2y7hd', ' has no matching Script'],
  ['tb1z0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqglt7rf', ' has no matching Script'],
  ['BC1S0XLXVLHEMJA6C4DQV22UAPCTQUPFHLXM9H8Z3K2E72Q4K9HCZ7VQ54WELL', ' has no matching Script'],
  ['bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kemeawh', ' has no matching Script'],
  ['tb1q0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vq24jc47', ' has no matching Script'],
  ['bc1p38j9r5y49hruaue7wxjce0updqjuyyx0kh56v8s25huc6995vvpql3jow4', ' has no matching Script'],
  ['BC130XLXVLHEMJA6C4DQV22UAPCTQUPFHLXM9H8Z3K2E72Q4K9HCZ7VQ7ZWS8R', ' has no matching Script'],
  ['bc1pw5dgrnzv', ' has no matching Script'],
  ['bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7v8n0nx0muaewav253zgeav', ' has no matching Script'],
  ['BC1QR508D6QEJXTDG4Y5R3ZARVARYV98GJ9P', ' has no matching Script'],
  ['tb1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vq47Zagq', ' has no matching Script'],
  ['bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7v07qwwzcrf', ' has no matching Script'],
  ['tb1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vpggkg4j', ' has no matching Script'],
  ['bc1gmk9yu', ' has no matching Script'],
  ['', ' has no matching Script'],
])('%s is refused', (text, message) => {
  expect(() => address.toOutputScript(text, networkOf(text))).toThrow(text + message);
});

test('an address of another network is refused', () => {
  const segwit = 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4';
  const legacy = '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu';
  // Base58 can't read this text, so it is read as bech32 and its prefix bc is compared with
  // Litecoin's.
  expect(() => address.toOutputScript(segwit, litecoin)).toThrow(`${segwit} has an invalid prefix`);
  // This one is valid base58, so bech32 is not tried, and its version 0 belongs to neither kind of
  // Litecoin script.
  expect(() => address.toOutputScript(legacy, litecoin)).toThrow(`${legacy} has no matching Script`);
  // The cash network refuses a base58 address outright, which counts as unread and leads to the
  // same message.
  expect(() => address.toOutputScript(legacy, bitcoincash)).toThrow(`${legacy} has no matching Script`);
});

test('only the encoding that fits the version is accepted', () => {
  const read = (text: string) => () => address.fromBech32(text);
  const bech32WithVersion1 = 'bc1p0xlxvlhemja6c4dqv22uapctqupfhlxm9h8z3k2e72q4k9hcz7vqh2y7hd';
  // The character after the separator is p, not q, so bech32m goes first; its failure and the
  // success of bech32 reveal the wrong encoding.
  expect(read(bech32WithVersion1)).toThrow(`${bech32WithVersion1} uses wrong encoding`);
  // All six characters after the separator are checksum, so there is no version to read.
  expect(read('bc1gmk9yu')).toThrow('bc1gmk9yu uses wrong encoding');
  // The changed last character fits neither encoding, so the error of the codec tried first comes
  // through.
  expect(read('bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t5')).toThrow('Invalid checksum');
});

describe('every network', () => {
  // `isNetworkType` is a function exported among the networks, so it is taken out before they are
  // listed.
  const { isNetworkType: _, ...all } = networks;
  const hash = hexToBytes('751e76e8199196d454941c45d1b3a323f1433bd6');
  test.each(Object.entries(all))(
    '%s shows an address for each script and reads it back',
    (_name, network) => {
      const scripts = [`76a914${bytesToHex(hash)}88ac`, `a914${bytesToHex(hash)}87`];
      // Networks without a bech32 prefix have no segwit addresses. The others add a version 0
      // program of 20 bytes and a version 1 program of 32.
      if (network.bech32) scripts.push(`0014${bytesToHex(hash)}`, `5120${'ab'.repeat(32)}`);
      for (const script of scripts) {
        const text = address.fromOutputScript(hexToBytes(script), network);
        expect(bytesToHex(address.toOutputScript(text, network))).toBe(script);
      }
      if (!network.bech32) {
        const script = Uint8Array.of(0, 20, ...hash);
        expect(() => address.fromOutputScript(script, network)).toThrow('has no matching Address');
      }
    },
  );
});

// Each row fails for its own reason: a data output, version 0 with 25 bytes where 20 or 32 fit,
// version 1 with 41 where 40 is the limit, a push cut short, and an empty script. The last two
// leave nothing to show before the message.
test.each([
  ['6a04deadbeef', 'OP_RETURN deadbeef has no matching Address'],
  [`0019${'11'.repeat(25)}`, `OP_0 ${'11'.repeat(25)} has no matching Address`],
  [`5129${'11'.repeat(41)}`, `OP_1 ${'11'.repeat(41)} has no matching Address`],
  ['76a914', ' has no matching Address'],
  ['', ' has no matching Address'],
])('script %s has no address', (script, message) => {
  // An `Error` object makes Vitest compare the whole message, where a string would match any part
  // of it.
  expect(() => address.fromOutputScript(hexToBytes(script))).toThrow(new Error(message));
});

test('a hash of a wrong length makes no address', () => {
  expect(() => address.toBase58Check(new Uint8Array(19), 0)).toThrow(TypeError);
  // 0x10000 is one more than two version bytes can hold.
  expect(() => address.toBase58Check(new Uint8Array(20), 0x10000)).toThrow(TypeError);
});
