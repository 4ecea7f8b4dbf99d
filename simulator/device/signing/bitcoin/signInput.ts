import { schnorr, secp256k1 } from '@noble/curves/secp256k1.js';
import { concatBytes } from '@noble/hashes/utils.js';
import type { HDKey } from '@scure/bip32';
import { taprootTweakPrivKey } from '@scure/btc-signer/utils.js';
import { equal } from '../bytes.ts';
import { type Coin, keyHash } from './coins.ts';
import {
  type Multisig,
  multisigScript,
  payToKeyHash,
  push,
  type ScriptKind,
  witnessProgram,
} from './script.ts';
import { type Signed, signatureHash, signatureType } from './signatureHash.ts';

/** An input of ours: who may spend it, and what the other keys have signed already. */
export interface Spender {
  kind: ScriptKind;
  multisig?: Multisig;
  signatures: Uint8Array[];
  /** Decred marks the outputs of its stake transactions with an opcode in front. */
  scriptPrefix: Uint8Array;
}

export interface SignedInput {
  signature: Uint8Array;
  script: Uint8Array;
  witness: Uint8Array[];
}

export const scriptCode = (
  coin: Coin,
  publicKey: Uint8Array,
  { multisig, scriptPrefix }: Spender,
): Uint8Array =>
  multisig ? multisigScript(multisig) : concatBytes(scriptPrefix, payToKeyHash(keyHash(coin, publicKey)));

const multisigStack = (multisig: Multisig, given: Uint8Array[], own: Uint8Array, ownKey: Uint8Array) =>
  multisig.publicKeys
    .map((key, i) => (equal(key, ownKey) ? own : (given[i] ?? new Uint8Array())))
    .filter((signature) => signature.length > 0)
    .slice(0, multisig.m);

/** What an input needs around its signature, to spend what it is for. */
export const unlock = (
  coin: Coin,
  publicKey: Uint8Array,
  spender: Spender,
  signature: Uint8Array,
): SignedInput => {
  const { kind, multisig, signatures } = spender;
  if (kind === 'taproot') return { signature, script: new Uint8Array(), witness: [signature] };
  const typed = (bytes: Uint8Array) => concatBytes(bytes, Uint8Array.of(signatureType(coin) & 0xff));
  // The empty item in front feeds a pop too many of the multisig opcode.
  const stack = multisig
    ? [
        new Uint8Array(),
        ...multisigStack(multisig, signatures, signature, publicKey).map(typed),
        scriptCode(coin, publicKey, spender),
      ]
    : [typed(signature), publicKey];
  if (kind === 'legacy') return { signature, script: concatBytes(...stack.map(push)), witness: [] };
  const script = kind === 'nested' ? push(witnessProgram(coin, publicKey, multisig)) : new Uint8Array();
  return { signature, script, witness: stack };
};

export const signInput = (
  coin: Coin,
  key: HDKey,
  spender: Spender,
  place: Pick<Signed, 'tx' | 'spent' | 'index'>,
): SignedInput => {
  const { kind } = spender;
  const publicKey = key.publicKey!;
  const hash = signatureHash(coin, { ...place, kind, scriptCode: scriptCode(coin, publicKey, spender) });
  const signature =
    kind === 'taproot'
      ? schnorr.sign(hash, taprootTweakPrivKey(key.privateKey!), new Uint8Array(32))
      : secp256k1.sign(hash, key.privateKey!, { prehash: false, format: 'der' });
  return unlock(coin, publicKey, spender, signature);
};
