/*
 * Reads the text that names an account and gives its addresses with their output scripts. A plain
 * address yields one fixed entry, while an extended public key yields a function that derives
 * entries by chain and number. The version bytes of the key, or a wrapping tr(...), select the
 * kind of script. Only public keys are involved, so nothing here can sign.
 */
import { createHash } from 'node:crypto';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { createBase58check } from '@scure/base';
import { HDKey } from '@scure/bip32';
import type { BitcoinCoin } from '../coins.ts';
import { hash160, scripts, toAddress, toScript } from './addresses.ts';

export interface OwnAddress {
  address: string;
  /** The output script in hexadecimal: what the chain looks things up by. */
  script: string;
  /**
   * Present on derived addresses only.
   */
  path?: string;
}

/**
 * Either derive or single is set, and callers tell the two sorts of account apart by that.
 */
export interface Descriptor {
  text: string;
  /** Address by chain (0 receive, 1 change) and number; accounts of one address have only that. */
  derive?: (chain: 0 | 1, index: number) => OwnAddress;
  single?: OwnAddress;
}

const base58 = createBase58check((bytes: Uint8Array) => createHash('sha256').update(bytes).digest());

const taproot = (publicKey: Uint8Array): Buffer => {
  const tag = createHash('sha256').update('TapTweak').digest();
  // Taproot works with the x coordinate alone, so the byte for the parity of y goes, and the point
  // is taken with an even y below.
  const x = publicKey.subarray(1);
  // The tagged hash of BIP 341 over the key alone, which means an output without any script tree.
  const tweak = createHash('sha256').update(tag).update(tag).update(x).digest('hex');
  const lifted = secp256k1.Point.fromHex(`02${Buffer.from(x).toString('hex')}`);
  const output = lifted.add(secp256k1.Point.BASE.multiply(BigInt(`0x${tweak}`)));
  return scripts.toWitness(1, output.toBytes(true).subarray(1));
};

/**
 * The names match those of the coin's extended key versions, and the purpose is the first step of
 * the path.
 */
const kinds = {
  legacy: { purpose: 44, script: (key: Uint8Array) => scripts.toKeyHash(hash160(key)) },
  nested: {
    purpose: 49,
    script: (key: Uint8Array) => scripts.toScriptHash(hash160(scripts.toWitness(0, hash160(key)))),
  },
  native: { purpose: 84, script: (key: Uint8Array) => scripts.toWitness(0, hash160(key)) },
  taproot: { purpose: 86, script: taproot },
};

const readExtendedKey = (text: string) => {
  try {
    const bytes = Buffer.from(base58.decode(text));
    // A serialized extended key has 78 bytes, the first four being its version. Texts that don't
    // decode give undefined, because any text may arrive here.
    return bytes.length === 78 ? { bytes, version: bytes.readUInt32BE() } : undefined;
  } catch {
    return undefined;
  }
};

/** What an account's text stands for: an address, an extended public key or a taproot output descriptor. */
export const readDescriptor = (coin: BitcoinCoin, text: string): Descriptor => {
  const script = toScript(coin, text);
  // The address is written anew from its script, so that another accepted spelling ends up in the
  // coin's usual form.
  if (script) return { text, single: { address: toAddress(coin, script)!, script: script.toString('hex') } };

  // Takes the key out of the descriptor. Key origin, the ending for both chains and the checksum
  // may be absent.
  const inner = /^tr\((?:\[[^\]]*\])?([^/)]+)(?:\/<0;1>\/\*)?\)(?:#\w+)?$/.exec(text)?.[1];
  const key = readExtendedKey(inner ?? text);
  const versions = Object.entries(coin.xpub) as [keyof typeof coin.xpub, number][];
  const found = key && versions.find(([, version]) => version === key.version)?.[0];
  const kind = inner && found && coin.bech32 ? 'taproot' : found;
  if (!key || !kind) throw new Error(`${text} is no address and no account of ${coin.name}.`);

  const { purpose, script: scriptOf } = kinds[kind];
  // The library refuses versions it isn't told of, so it gets the one just read.
  const account = HDKey.fromExtendedKey(base58.encode(key.bytes), { public: key.version, private: 0 });
  const chains = [account.deriveChild(0), account.deriveChild(1)] as const;
  // The top bit of the index marks a hardened step and is written as an apostrophe: 0x80000002
  // becomes 2'.
  const path = `m/${purpose}'/${coin.slip44}'/${account.index & 0x7fffffff}'`;
  // Each derivation costs curve arithmetic, so an address is computed once and kept for as long as
  // the descriptor.
  const known = new Map<string, OwnAddress>();
  return {
    text,
    derive: (chain, index) => {
      const place = `${chain}/${index}`;
      let own = known.get(place);
      if (!own) {
        const output = scriptOf(chains[chain].deriveChild(index).publicKey!);
        own = {
          address: toAddress(coin, output)!,
          script: output.toString('hex'),
          path: `${path}/${place}`,
        };
        known.set(place, own);
      }
      return own;
    },
  };
};
