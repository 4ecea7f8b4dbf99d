/*
 * Answers a sign-in request: it builds a URI from the identity, has the person confirm it, signs a
 * message made of the two challenges, and returns the signature with the public key and legacy
 * Bitcoin address of the signing key. The key's path comes from a hash of the URI and the index,
 * so within one wallet the same pair leads to the same key.
 */
import { createHash } from 'node:crypto';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import type { DeviceMessage, Method } from '../conversation.ts';
import { encodeAddress } from '../signing/bitcoin/address.ts';
import { findCoin } from '../signing/bitcoin/coins.ts';
import { messageHash, signatureHeaders } from '../signing/bitcoin/messageSignature.ts';
import { lockingScript } from '../signing/bitcoin/script.ts';
import { openWallet } from '../signing/wallet.ts';

const PURPOSE = 13;
const HARDENED = 0x80000000;

/** Signs a login challenge with the key of this identity, as SLIP-0013 says. */
export const signIdentity: Method = async (exchange, request) => {
  const { identity, challenge_hidden, challenge_visual, ecdsa_curve_name } = request;
  // A request without a curve name passes.
  if (ecdsa_curve_name && ecdsa_curve_name !== 'secp256k1') {
    exchange.fail('Failure_DataError', 'Only secp256k1 is supported');
  }
  const uri = identityUri(identity);
  await exchange.confirm('ButtonRequest_ProtectCall', `Sign in to ${uri}?`, challenge_visual);
  const key = (await openWallet(exchange))(identityPath(uri, identity.index));
  const coin = findCoin(exchange, 'Bitcoin');
  const message = Buffer.concat([sha256(challenge_hidden), sha256(challenge_visual)]);
  const signature = secp256k1.sign(messageHash(coin, message), key.privateKey!, {
    prehash: false,
    format: 'recovered',
  });
  // The recovered format puts the recovery id in the first byte; the legacy header is added to it
  // in place.
  signature[0]! += signatureHeaders.legacy!;
  const address = encodeAddress(coin, lockingScript(coin, 'legacy', key.publicKey!));
  return { type: 'SignedIdentity', message: { address, public_key: key.publicKey!, signature } };
};

const sha256 = (data: Uint8Array | string) => createHash('sha256').update(data).digest();

function identityUri({ proto, user, host, port, path }: DeviceMessage['message']): string {
  return `${proto ? `${proto}://` : ''}${user ? `${user}@` : ''}${host ?? ''}${port ? `:${port}` : ''}${path ?? ''}`;
}

function identityPath(uri: string, index: number): number[] {
  // The index goes into the hash as four little-endian bytes ahead of the URI; another order or
  // width would give other keys.
  const number = Buffer.alloc(4);
  number.writeUInt32LE(index);
  const hash = createHash('sha256').update(number).update(uri).digest();
  // The first 16 hash bytes make four levels. The OR yields a negative 32-bit number, which >>> 0
  // makes unsigned again: 13 becomes 2147483661.
  return [PURPOSE, ...[0, 4, 8, 12].map((at) => hash.readUInt32LE(at))].map(
    (level) => (level | HARDENED) >>> 0,
  );
}
