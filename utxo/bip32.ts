/*
 * Implements BIP32 key trees: nodes are made from a seed, raw keys or base58 text, derive
 * children, sign, verify and are written out again. Every factory ends in `fromPrivateKey` or
 * `fromPublicKey`, which check the key and the network's version numbers and start the node at
 * depth 0; `fromBase58` then puts in the stored position. A node holds either a private key or a
 * curve point, and derivation combines it with the chain code. Keys are checked on entry, so the
 * methods rely on them being valid.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import * as bs58check from './bs58check.ts';
import { type Bytes, plain } from './bytes.ts';
import { hmacSHA512 } from './crypto.ts';
import { keyHash } from './keyHash.ts';
import { bitcoin, isNetworkType, type Network } from './networks.ts';
import { Buffer256bit, UInt8, UInt32 } from './types.ts';

export interface Bip32Node {
  /**
   * Absent on a neutered node, which can still verify and derive unhardened children.
   */
  readonly privateKey?: Bytes;
  readonly publicKey: Bytes;
  readonly chainCode: Bytes;
  /** Hash of the public key. */
  readonly identifier: Bytes;
  /** The first four bytes of the identifier. */
  readonly fingerprint: Bytes;
  readonly compressed: boolean;
  /** Callers may set these to correct or re-encode a key. */
  network: Network;
  depth: number;
  index: number;
  parentFingerprint: number;
  /** Whether `sign` looks for signatures whose r has its top bit clear. */
  lowR: boolean;
  isNeutered(): boolean;
  neutered(): Bip32Node;
  toBase58(): string;
  toWIF(): string;
  derive(index: number): Bip32Node;
  deriveHardened(index: number): Bip32Node;
  derivePath(path: string): Bip32Node;
  sign(hash: Bytes, lowR?: boolean): Bytes;
  verify(hash: Bytes, signature: Bytes): boolean;
}

const { Point } = secp256k1;
type Point = InstanceType<typeof Point>;

/**
 * Indexes from here up are hardened: their children come from the private key, so a public node
 * can't derive them.
 */
const HARDENED = 0x80000000;
const ORDER = Point.Fn.ORDER;

const toBigInt = (bytes: Bytes): bigint => BigInt(`0x${bytesToHex(bytes)}`);
/**
 * Private keys and tweaks run from 1 to n - 1; zero and everything from the group order up are
 * refused.
 */
const isScalar = (value: bigint): boolean => value > 0n && value < ORDER;
/**
 * The offset and length matter for subarrays, whose `buffer` is the whole underlying one.
 */
const viewOf = (bytes: Bytes): DataView => new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);

/** Where a node stands in its tree. */
type Place = Pick<Bip32Node, 'network' | 'depth' | 'index' | 'parentFingerprint'>;

/**
 * Checks up front that the version numbers fit the one byte of `toWIF` and the four bytes of
 * `toBase58`.
 */
const masterOf = (network: Network): Place => {
  UInt8(network.wif);
  UInt32(network.bip32.public);
  UInt32(network.bip32.private);
  return { network, depth: 0, index: 0, parentFingerprint: 0 };
};

class Node implements Bip32Node {
  readonly compressed = true;
  readonly privateKey?: Bytes;
  readonly chainCode: Bytes;
  network: Network;
  depth: number;
  index: number;
  parentFingerprint: number;
  lowR = false;
  /**
   * Set only when there is no private key, so `publicKey` and `#tweaked` find one of the two.
   */
  #point?: Point;
  #publicKey?: Bytes;

  constructor(key: { privateKey: Bytes } | { point: Point }, chainCode: Bytes, place: Place) {
    if ('privateKey' in key) this.privateKey = key.privateKey;
    else this.#point = key.point;
    this.chainCode = chainCode;
    this.network = place.network;
    this.depth = place.depth;
    this.index = place.index;
    this.parentFingerprint = place.parentFingerprint;
  }

  /**
   * Computed at the first use and then kept, as the curve multiplication for a private key is
   * costly.
   */
  get publicKey(): Bytes {
    this.#publicKey ??= this.privateKey ? secp256k1.getPublicKey(this.privateKey) : this.#point!.toBytes();
    return this.#publicKey;
  }

  get identifier(): Bytes {
    return keyHash(this.publicKey, this.network);
  }

  get fingerprint(): Bytes {
    return this.identifier.slice(0, 4);
  }

  isNeutered(): boolean {
    return !this.privateKey;
  }

  /**
   * The node itself serves as the `Place`, so the public counterpart keeps network and position
   * along with the chain code.
   */
  neutered(): Bip32Node {
    return new Node({ point: this.#point ?? Point.fromBytes(this.publicKey) }, this.chainCode, this);
  }

  /**
   * Writes 78 bytes: version (4), depth (1), parent fingerprint (4), index (4), chain code (32)
   * and key (33).
   */
  toBase58(): string {
    const bytes = new Uint8Array(78);
    const view = viewOf(bytes);
    const { bip32 } = this.network;
    // Callers can set `depth` and derivation can take it past 255; `setUint8` would silently turn
    // 256 into 0.
    UInt8(this.depth);
    view.setUint32(0, this.privateKey ? bip32.private : bip32.public);
    view.setUint8(4, this.depth);
    view.setUint32(5, this.parentFingerprint);
    view.setUint32(9, this.index);
    bytes.set(this.chainCode, 13);
    // A private key has 32 bytes and starts one later, leaving byte 45 at zero, which `fromBase58`
    // insists on.
    if (this.privateKey) bytes.set(this.privateKey, 46);
    else bytes.set(this.publicKey, 45);
    return bs58check.encode(bytes, this.network);
  }

  toWIF(): string {
    if (!this.privateKey) throw new Error('Missing private key');
    UInt8(this.network.wif);
    // The closing 1 says that the key goes with a compressed public key.
    return bs58check.encode(Uint8Array.of(this.network.wif, ...this.privateKey, 1));
  }

  /**
   * Hashes 37 bytes under the chain code: the 33-byte public key, or for a hardened child a zero
   * byte and the private key, followed by the index. The left half of the digest is the tweak
   * added to the parent key, the right half becomes the child's chain code.
   */
  derive(index: number): Bip32Node {
    UInt32(index);
    const data = new Uint8Array(37);
    if (index < HARDENED) data.set(this.publicKey);
    else if (this.privateKey) data.set(this.privateKey, 1);
    else throw new Error('Missing private key for hardened child key');
    viewOf(data).setUint32(33, index);

    const digest = hmacSHA512(this.chainCode, data);
    const tweak = toBigInt(digest.subarray(0, 32));
    const key = isScalar(tweak) ? this.#tweaked(tweak) : undefined;
    // About one index in 2^127 has no key; the next one takes its place.
    if (!key) return this.derive(index + 1);
    // `index` is the one that gave a key, which after a skip isn't the one first asked for.
    return new Node(key, digest.slice(32), {
      network: this.network,
      depth: this.depth + 1,
      index,
      parentFingerprint: viewOf(this.identifier).getUint32(0),
    });
  }

  /**
   * Adds the tweak to the private key modulo n, or the tweak times the base point to the public
   * point. Both lead to the same child, since (t + k)G = tG + kG. A zero sum or the point at
   * infinity is no key.
   */
  #tweaked(tweak: bigint): { privateKey: Bytes } | { point: Point } | undefined {
    if (this.privateKey) {
      const scalar = (tweak + toBigInt(this.privateKey)) % ORDER;
      return scalar === 0n ? undefined : { privateKey: Point.Fn.toBytes(scalar) };
    }
    // The tweak follows from public data, so the faster, variable-time product gives nothing away.
    const point = Point.BASE.multiplyUnsafe(tweak).add(this.#point!);
    return point.is0() ? undefined : { point };
  }

  /**
   * Takes the index without its top bit and sets it: 44 becomes 0x8000002c.
   */
  deriveHardened(index: number): Bip32Node {
    UInt32(index);
    if (index >= HARDENED) throw new TypeError(`Expected an unsigned 31-bit number, got ${index}`);
    return this.derive(index + HARDENED);
  }

  /**
   * A path such as m/84'/0'/7 is for a master; without the m, the steps start at this node,
   * whatever its depth. An apostrophe marks a hardened step, and at least one number is required.
   */
  derivePath(path: string): Bip32Node {
    if (!/^(m\/)?(\d+'?\/)*\d+'?$/.test(path)) throw new TypeError(`Expected a derivation path, got ${path}`);
    const steps = path.split('/');
    if (steps[0] === 'm') {
      if (this.parentFingerprint) throw new Error('Expected master, got child');
      steps.shift();
    }
    return steps.reduce<Bip32Node>((node, step) => {
      const index = Number.parseInt(step, 10);
      return step.endsWith("'") ? node.deriveHardened(index) : node.derive(index);
    }, this);
  }

  sign(hash: Bytes, lowR = this.lowR): Bytes {
    Buffer256bit(hash);
    const { privateKey } = this;
    if (!privateKey) throw new Error('Missing private key');
    // `prehash: false` signs the hash as it stands instead of hashing it once more.
    const options = { prehash: false, lowS: true } as const;
    let signature = secp256k1.sign(hash, privateKey, options);
    const extraEntropy = new Uint8Array(32);
    // Each round signs again with a new counter as extra entropy, which changes the nonce and with
    // it r. About every second r has its top bit clear, so few rounds are needed. Without `lowR`,
    // or when the first r fits, the plain deterministic signature stays.
    for (let counter = 1; lowR && signature[0]! > 0x7f; counter++) {
      viewOf(extraEntropy).setUint32(0, counter, true);
      signature = secp256k1.sign(hash, privateKey, { ...options, extraEntropy });
    }
    return signature;
  }

  verify(hash: Bytes, signature: Bytes): boolean {
    Buffer256bit(hash);
    if (signature.length !== 64) throw new TypeError(`Expected 64 bytes, got ${signature.length}`);
    // A high s passes too, although `sign` makes only low ones.
    return secp256k1.verify(signature, hash, this.publicKey, { prehash: false, lowS: false });
  }
}

export function fromPrivateKey(privateKey: Bytes, chainCode: Bytes, network: Network = bitcoin): Bip32Node {
  Buffer256bit(privateKey);
  Buffer256bit(chainCode);
  const place = masterOf(network);
  if (!isScalar(toBigInt(privateKey))) throw new TypeError('Private key not in range [1, n)');
  return new Node({ privateKey: plain(privateKey).slice() }, plain(chainCode).slice(), place);
}

export function fromPublicKey(publicKey: Bytes, chainCode: Bytes, network: Network = bitcoin): Bip32Node {
  if (!(publicKey instanceof Uint8Array) || publicKey.length !== 33) throw new TypeError('Expected 33 bytes');
  Buffer256bit(chainCode);
  const place = masterOf(network);
  let point: Point;
  try {
    point = Point.fromBytes(publicKey);
  } catch {
    throw new TypeError('Point is not on the curve');
  }
  return new Node({ point }, plain(chainCode).slice(), place);
}

export function fromSeed(seed: Bytes, network: Network = bitcoin): Bip32Node {
  if (!(seed instanceof Uint8Array)) throw new TypeError('Expected bytes');
  if (seed.length < 16) throw new TypeError('Seed should be at least 128 bits');
  if (seed.length > 64) throw new TypeError('Seed should be at most 512 bits');
  // BIP32 fixes this HMAC key, and it is used for every network; another text would give other
  // keys for the same seed.
  const digest = hmacSHA512(new TextEncoder().encode('Bitcoin seed'), seed);
  return fromPrivateKey(digest.subarray(0, 32), digest.subarray(32), network);
}

export function fromBase58(text: string, network: Network = bitcoin): Bip32Node {
  // For Decred, `decode` takes only addresses of 26 bytes, so the longer extended keys have a
  // reader of their own.
  const bytes = isNetworkType('decred', network)
    ? bs58check.decodeBlake256Key(text)
    : bs58check.decode(text, network);
  if (bytes.length !== 78) throw new TypeError('Invalid buffer length');
  const view = viewOf(bytes);
  const version = view.getUint32(0);
  const isPrivate = version === network.bip32.private;
  if (!isPrivate && version !== network.bip32.public) throw new TypeError('Invalid network version');
  const depth = view.getUint8(4);
  const parentFingerprint = view.getUint32(5);
  // A master has no parent and no index, so at depth 0 both fields must be zero.
  if (depth === 0 && parentFingerprint !== 0) throw new TypeError('Invalid parent fingerprint');
  const index = view.getUint32(9);
  if (depth === 0 && index !== 0) throw new TypeError('Invalid index');
  const chainCode = bytes.subarray(13, 45);
  if (isPrivate && bytes[45] !== 0) throw new TypeError('Invalid private key');
  const node = isPrivate
    ? fromPrivateKey(bytes.subarray(46), chainCode, network)
    : fromPublicKey(bytes.subarray(45), chainCode, network);
  // The factories start at depth 0 with zeros; this replaces them with the decoded position.
  return Object.assign(node, { depth, parentFingerprint, index });
}
