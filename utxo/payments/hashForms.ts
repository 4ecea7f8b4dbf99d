/*
 * Defines the payment forms whose output script wraps a single hash or key. Each form is a record
 * of its address kind, accepted sources and ways to get the hash, which hashForm turns into a
 * function. Whatever the caller supplies is reduced to the hash, and the output and address are
 * built from that. Validation then computes the hash from every source present and requires all of
 * them to agree.
 */
import { schnorr } from '@noble/curves/secp256k1.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { fromBech32, toBech32 } from '../address.ts';
import { decodeAddress, encodeAddress } from '../bs58check.ts';
import { type Bytes, equalBytes, plain } from '../bytes.ts';
import { sha256 } from '../crypto.ts';
import { keyHash } from '../keyHash.ts';
import { bitcoin, decred, type Network } from '../networks.ts';
import { buildScript, matchScript, PATTERNS } from '../outputScripts.ts';
import { isCanonicalPubKey } from '../script/index.ts';
import { assertBytes, assertSource, createPayment, type Payment, type PaymentForm } from './payment.ts';
import { assertSpending, deriveSpending, SPENDING, type Spending } from './spending.ts';

interface HashForm {
  name: keyof typeof PATTERNS;
  /** How the address holds the hash: base58 under one of the network's versions, or a witness version. */
  address: 'pubKeyHash' | 'scriptHash' | 0 | 1;
  /**
   * Passed to assertSource as the fields this form can start from.
   */
  sources: (keyof Payment)[];
  /**
   * Used when the caller names no network; without it bitcoin applies.
   */
  network?: Network;
  pubkeyLengths?: number[];
  /** The hash that follows from the public key or the redeem script. */
  hashOf?: (fields: Partial<Payment>, network: Network) => Bytes | undefined;
  /**
   * Without it, validation ends after the hashes are compared.
   */
  spending?: Spending;
}

function tweakedKey(pubkey: Bytes): Bytes {
  // Drops the parity prefix of a 33-byte key; a 32-byte key stays whole.
  const key = pubkey.subarray(-32);
  const { lift_x, pointToBytes, taggedHash } = schnorr.utils;
  // The tweak commits to the key alone, as there is no script tree to include.
  const tweak = BigInt(`0x${bytesToHex(taggedHash('TapTweak', key))}`);
  try {
    // Computes the key plus tweak times the generator, as a 32-byte x coordinate. lift_x takes the
    // point with even y and throws when the key is no valid x coordinate.
    return pointToBytes(lift_x(BigInt(`0x${bytesToHex(key)}`)).add(schnorr.Point.BASE.multiplyUnsafe(tweak)));
  } catch {
    throw new TypeError('Invalid pubkey for p2tr');
  }
}

function readAddress(text: string, form: HashForm, network: Network): Bytes {
  if (typeof form.address === 'string') {
    const { version, hash } = decodeAddress(text, network);
    if (version !== network[form.address]) throw new TypeError('Invalid version or Network mismatch');
    return hash;
  }
  const { version, prefix, data } = fromBech32(text);
  if (prefix !== network.bech32) throw new TypeError('Invalid prefix or Network mismatch');
  if (version !== form.address) throw new TypeError('Invalid address version');
  // Both p2wpkh and p2wsh use witness version 0, so the length, 20 or 32 bytes, is what tells them
  // apart.
  if (data.length !== PATTERNS[form.name].length) throw new TypeError('Invalid address data');
  return data;
}

function writeAddress(hash: Bytes, { address }: HashForm, network: Network): string | undefined {
  if (typeof address === 'string') return encodeAddress(hash, network[address], network);
  // A network without segwit yields no address instead of an error.
  return network.bech32 ? toBech32(hash, address, network.bech32) : undefined;
}

/** A form whose output is a fixed script around one hash. */
function hashForm(form: HashForm): PaymentForm {
  const { name, spending } = form;
  const pattern = PATTERNS[name];

  // Keeps the first hash it meets and holds each later one against it. Sources that are absent
  // give undefined and are skipped.
  function assertConsistent(fields: Partial<Payment>, payment: Payment): void {
    const { network } = payment;
    let known: Bytes | undefined;
    const compare = (hash: Bytes | undefined) => {
      if (known && hash && !equalBytes(known, hash)) throw new TypeError('Hash mismatch');
      known ??= hash;
    };
    if (fields.address !== undefined) compare(readAddress(fields.address, form, network));
    compare(fields.hash);
    if (fields.output) {
      const hash = matchScript(pattern, fields.output);
      if (!hash) throw new TypeError(`${name} output is invalid`);
      compare(hash);
    }
    // Uses the payment, not the fields, so a key or redeem script that was derived is covered too.
    compare(form.hashOf?.(payment, network));
    if (!spending) return;
    // The public key that stands in the input or witness
    assertBytes(payment.pubkey, ...(form.pubkeyLengths ?? []));
    // Hashes what the spending data itself holds, so that it cannot differ from the key or script
    // named in the fields. The empty object stands for no such data.
    compare(form.hashOf?.(spending.read(fields) ?? {}, network));
    assertSpending(spending, fields, payment);
  }

  return (fields, { validate = true } = {}) => {
    // These checks run even when validation is switched off.
    assertSource(fields, form.sources);
    assertBytes(fields.hash, pattern.length);
    assertBytes(fields.output);
    assertBytes(fields.pubkey, ...(form.pubkeyLengths ?? []));
    const network = fields.network ?? form.network ?? bitcoin;
    const payment = createPayment({ name, network }, fields, {
      ...(spending && deriveSpending(spending, fields)),
      // Prefers the output, then the address, then the key or redeem script. The last case reads
      // the payment, which is unassigned until createPayment returns, so this must not be called
      // earlier.
      hash: () => {
        const { before, length } = pattern;
        // Cuts by position alone, bytes 3 to 22 for p2pkh; the fixed bytes around them are
        // compared in assertConsistent.
        if (fields.output) return plain(fields.output).slice(before.length, before.length + length);
        if (fields.address !== undefined) return readAddress(fields.address, form, network);
        return form.hashOf?.(payment, network);
      },
      output: ({ hash }) => hash && buildScript(pattern, hash),
      address: ({ hash }) => hash && writeAddress(hash, form, network),
    });
    if (validate) assertConsistent(fields, payment);
    return payment;
  };
}

/**
 * Gives undefined without a key, which leaves the hash to other sources, but throws on a malformed
 * key.
 */
const ofPublicKey: HashForm['hashOf'] = ({ pubkey }, network) => {
  if (!pubkey) return undefined;
  if (!isCanonicalPubKey(pubkey)) throw new TypeError('Invalid pubkey');
  return keyHash(pubkey, network);
};

export const p2pkh = hashForm({
  name: 'p2pkh',
  address: 'pubKeyHash',
  sources: ['address', 'hash', 'output', 'pubkey', 'input'],
  pubkeyLengths: [33, 65],
  hashOf: ofPublicKey,
  spending: SPENDING.p2pkh,
});

export const p2sh = hashForm({
  name: 'p2sh',
  address: 'scriptHash',
  sources: ['address', 'hash', 'output', 'redeem', 'input'],
  // Hashes the redeem script to 20 bytes, where p2wsh below uses a plain 32-byte SHA-256.
  hashOf: ({ redeem }, network) => redeem?.output && keyHash(redeem.output, network),
  spending: SPENDING.p2sh,
});

export const p2wpkh = hashForm({
  name: 'p2wpkh',
  address: 0,
  sources: ['address', 'hash', 'output', 'pubkey', 'witness'],
  pubkeyLengths: [33],
  hashOf: ofPublicKey,
  spending: SPENDING.p2wpkh,
});

export const p2wsh = hashForm({
  name: 'p2wsh',
  address: 0,
  sources: ['address', 'hash', 'output', 'redeem', 'witness'],
  hashOf: ({ redeem }) => redeem?.output && sha256(redeem.output),
  spending: SPENDING.p2wsh,
});

/** Spent by a single key; there is no tree of scripts. */
export const p2tr = hashForm({
  name: 'p2tr',
  address: 1,
  sources: ['address', 'pubkey', 'output'],
  pubkeyLengths: [32, 33],
  // What this form calls the hash is really the tweaked output key.
  hashOf: ({ pubkey }) => pubkey && tweakedKey(pubkey),
});

/**
 * No public key or redeem script is accepted, as these forms cannot derive a hash from one.
 */
const stakeSources: (keyof Payment)[] = ['address', 'hash', 'output'];

/** Decred ticket submission to a key, to a script, and the change of a ticket purchase. */
export const sstxpkh = hashForm({
  name: 'sstxpkh',
  address: 'pubKeyHash',
  sources: stakeSources,
  network: decred,
});
export const sstxsh = hashForm({
  name: 'sstxsh',
  address: 'scriptHash',
  sources: stakeSources,
  network: decred,
});
export const sstxchange = hashForm({
  name: 'sstxchange',
  address: 'pubKeyHash',
  sources: stakeSources,
  network: decred,
});
