/*
 * Checks key derivation, serialization and signing against published vectors and against the rules
 * that tie private and public nodes together. The vectors cover the way from seed to extended key
 * and back. The later tests mostly start from the seed of the first vector and look at errors,
 * Decred, a changed network and signatures.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { describe, expect, test } from 'vitest';
import { bip32, crypto, networks } from './index.ts';
import vectors from './vectors/bip32.json' with { type: 'json' };

const seed = hexToBytes(vectors.valid[0]!.seed);

describe.each(vectors.valid)('published keys of seed $seed', ({ seed, keys }) => {
  test.each(keys)('%s', (path, publicText, privateText) => {
    const node = bip32.fromSeed(hexToBytes(seed)).derivePath(path!);
    expect(node.toBase58()).toBe(privateText);
    expect(bip32.fromBase58(privateText!).toBase58()).toBe(privateText);
    // Rows without a public text check the private key alone.
    if (publicText) {
      expect(node.neutered().toBase58()).toBe(publicText);
      expect(bip32.fromBase58(publicText).toBase58()).toBe(publicText);
    }
  });
});

test.each(vectors.invalid)('%s is refused', (text, reason) => {
  expect(() => bip32.fromBase58(text!)).toThrow(reason);
});

test('a public parent gives the same children as its private one', () => {
  const account = bip32.fromSeed(seed).derivePath("m/84'/0'/0'");
  // The hardened steps need the private key, so the public branch splits off after them; 1/7 adds
  // two levels to the account's three, hence depth 5.
  const child = account.neutered().derivePath('1/7');
  expect(child.toBase58()).toBe(account.derivePath('1/7').neutered().toBase58());
  expect(child).toMatchObject({ depth: 5, index: 7 });
});

test('what a node cannot do says why', () => {
  const master = bip32.fromSeed(seed);
  const child = master.derive(0);
  const neutered = master.neutered();
  expect(() => neutered.derive(0x80000000)).toThrow('Missing private key for hardened child key');
  expect(() => neutered.toWIF()).toThrow('Missing private key');
  // A child has a parent fingerprint, which is how `derivePath` tells it from a master.
  expect(() => child.derivePath('m/0')).toThrow('Expected master, got child');
  expect(() => master.derivePath('m')).toThrow(TypeError);
  expect(() => master.deriveHardened(0x80000000)).toThrow(TypeError);
  expect(() => master.derive(-1)).toThrow(TypeError);
  expect(() => bip32.fromBase58(neutered.toBase58(), networks.litecoin)).toThrow('Invalid network version');
  expect(() => bip32.fromSeed(seed, networks.decred)).toThrow(TypeError);
  expect(() => bip32.fromSeed(new Uint8Array(15))).toThrow('Seed should be at least 128 bits');
  expect(() => bip32.fromSeed(new Uint8Array(65))).toThrow('Seed should be at most 512 bits');
});

test('Decred keys have their own checksum and fingerprint', () => {
  // A master needs a `wif` that fits one byte. Decred's own value is refused, as the test above
  // shows, so it is replaced here.
  const network = { ...networks.decred, wif: 0 };
  const parent = bip32.fromSeed(seed, network).neutered();
  const child = parent.derive(3);
  const text = child.toBase58();
  expect(text).toMatch(/^dpub/);
  expect(bip32.fromBase58(text, network)).toMatchObject({
    publicKey: child.publicKey,
    parentFingerprint: new DataView(crypto.hash160blake256(parent.publicKey).buffer).getUint32(0),
  });
  // Bitcoin's checksum is a double SHA-256, so the BLAKE-256 one in this text doesn't fit.
  expect(() => bip32.fromBase58(text)).toThrow('invalid checksum');
});

test('a key that gets another network is written under its versions', () => {
  const node = bip32.fromSeed(seed).neutered();
  node.network = networks.testnet;
  // Depth 3 reads back with a zero parent fingerprint, since only depth 0 puts a demand on that
  // field.
  node.depth = 3;
  expect(node.toBase58()).toMatch(/^tpub/);
  expect(bip32.fromBase58(node.toBase58(), networks.testnet).depth).toBe(3);
});

test('signatures verify, with a low r when asked for', () => {
  const node = bip32.fromSeed(seed);
  const tops = Array.from({ length: 16 }, (_, i) => {
    const hash = crypto.sha256(Uint8Array.of(i));
    expect(node.neutered().verify(hash, node.sign(hash))).toBe(true);
    expect(node.verify(hash, node.sign(hash, true))).toBe(true);
    expect(node.verify(crypto.sha256(hash), node.sign(hash))).toBe(false);
    expect(node.sign(hash, true)[0]).toBeLessThan(0x80);
    // r fills bytes 0 to 31, so byte 32 is the first of s.
    expect(node.sign(hash)[32], 's is always low').toBeLessThan(0x80);
    return node.sign(hash)[0]!;
  });
  // At least one plain signature must have a high r; otherwise the low-r check above would pass
  // even if the option did nothing.
  expect(Math.max(...tops)).toBeGreaterThan(0x7f);
});

test('a private key is exported in wallet import format', () => {
  const key = hexToBytes('55c9bccb9ed68446d1b75273bbce89d7fe013a8acd1625514420fb2aca1a21c4');
  // The chain code isn't part of the export, so its content makes no difference.
  const node = bip32.fromPrivateKey(key, new Uint8Array(32));
  expect(node.toWIF()).toBe('Kz6UJmQACJmLtaQj5A3JAge4kVTNQ8gbvXuwbmCj7bsaabudb3RD');
});
