/*
 * Builds the Bitcoin-style scripts that outputs are locked with and that inputs have to satisfy.
 * The small builders join opcodes and length-prefixed data, and lockingScript combines them
 * according to the script kind and whether several keys share the coins. The same multisig script
 * and witness program are used again on the signing side, so a change here affects addresses, the
 * comparison with spent outputs and signatures together.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { taprootTweakPubkey } from '@scure/btc-signer/utils.js';
import { type Coin, keyHash } from './coins.ts';

export type ScriptKind = 'legacy' | 'nested' | 'native' | 'taproot';

/** m of the keys have to sign. */
export interface Multisig {
  m: number;
  publicKeys: Uint8Array[];
}

const op = (...codes: number[]): Uint8Array => Uint8Array.from(codes);

/**
 * Picks the shortest length prefix: 20 bytes are preceded by 20, 100 bytes by 76 and 100, and 300
 * bytes by 77, 44 and 1, the length with its low byte first. Two length bytes are the most it
 * writes, so data has to stay below 65,536 bytes.
 */
export const push = (data: Uint8Array): Uint8Array => {
  if (data.length === 0) return op(0);
  if (data.length < 76) return concatBytes(op(data.length), data);
  return data.length < 256
    ? concatBytes(op(76, data.length), data)
    : concatBytes(op(77, data.length & 255, data.length >> 8), data);
};

export const payToKeyHash = (hash: Uint8Array) => concatBytes(op(0x76, 0xa9), push(hash), op(0x88, 0xac));
export const payToScriptHash = (hash: Uint8Array) => concatBytes(op(0xa9), push(hash), op(0x87));
/**
 * Version 0 is encoded as the opcode 0 itself, which the && lets through unchanged; version 1
 * becomes 0x51.
 */
export const payToWitness = (version: number, program: Uint8Array) =>
  concatBytes(op(version && version + 0x50), push(program));
/**
 * Without data the script is the bare opcode, since push would add a zero byte for an empty item.
 */
export const opReturn = (data: Uint8Array) => concatBytes(op(0x6a), data.length ? push(data) : op());

/**
 * For 2 of 3 this gives 0x52, the three pushed keys, 0x53 and 0xae. Swapping two keys makes a
 * different script and therefore a different address.
 */
export const multisigScript = ({ m, publicKeys }: Multisig): Uint8Array =>
  concatBytes(op(0x50 + m), ...publicKeys.map(push), op(0x50 + publicKeys.length, 0xae));

/**
 * Taproot keys carry no parity byte, so the first byte of the compressed key is cut off. The empty
 * second argument means that there is no script tree, and element 0 of the result is the tweaked
 * key.
 */
export const taprootKey = (publicKey: Uint8Array): Uint8Array =>
  taprootTweakPubkey(publicKey.slice(1), new Uint8Array())[0];

/** The witness program that a segwit input of the keys satisfies. */
export const witnessProgram = (coin: Coin, publicKey: Uint8Array, multisig?: Multisig): Uint8Array =>
  payToWitness(0, multisig ? sha256(multisigScript(multisig)) : keyHash(coin, publicKey));

/** The output script that pays to the key, or to the keys. */
export const lockingScript = (
  coin: Coin,
  kind: ScriptKind,
  publicKey: Uint8Array,
  multisig?: Multisig,
): Uint8Array => {
  switch (kind) {
    case 'legacy':
      return multisig
        ? payToScriptHash(keyHash(coin, multisigScript(multisig)))
        : payToKeyHash(keyHash(coin, publicKey));
    // Two layers: the witness program is itself the script whose hash the output holds, so a
    // spender has to reveal that program first.
    case 'nested':
      return payToScriptHash(keyHash(coin, witnessProgram(coin, publicKey, multisig)));
    case 'native':
      return witnessProgram(coin, publicKey, multisig);
    case 'taproot':
      return payToWitness(1, taprootKey(publicKey));
  }
};
