/*
 * Checks a signed message against an address. The public key is recovered from the signature,
 * turned into the locking scripts it may stand for, and one of them must equal the script of the
 * address. The user sees the message only after that match.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import type { Method } from '../../conversation.ts';
import { equal } from '../bytes.ts';
import { decodeAddress } from './address.ts';
import { type Coin, findCoin } from './coins.ts';
import { messageHash, signatureHeaders } from './messageSignature.ts';
import { lockingScript, type ScriptKind } from './script.ts';

/** The scripts that a signature may speak for: its header names the kind, but many wallets always say legacy. */
const signedScripts = (coin: Coin, signature: Uint8Array, message: Uint8Array): Uint8Array[] => {
  const header = signature[0]!;
  const isCompressed = header >= signatureHeaders.legacy!;
  const recoverable = Uint8Array.from(signature);
  // The library wants a recovery id from 0 to 3 in the first byte. A header of 32 gives (32 - 27)
  // % 4 = 1. The copy keeps the request's own bytes intact.
  recoverable[0] = (header - 27) % 4;
  const compressed = secp256k1.recoverPublicKey(recoverable, messageHash(coin, message), { prehash: false });
  // An uncompressed key hashes to another address, so the script must be built from the form that
  // the signer used.
  const publicKey = isCompressed ? compressed : secp256k1.Point.fromBytes(compressed).toBytes(false);
  const kinds = Object.entries(signatureHeaders) as [ScriptKind, number][];
  // Each kind owns four headers in a row, one per recovery id. A header outside all ranges names
  // no kind, which leaves no script to match.
  const named = kinds.filter(([, first]) => header >= first && header < first + 4).map(([kind]) => kind);
  const meant: ScriptKind[] = named[0] === 'legacy' ? ['legacy', 'nested', 'native'] : named;
  // Only legacy scripts go with uncompressed keys.
  return (isCompressed ? meant : ['legacy' as const]).map((kind) => lockingScript(coin, kind, publicKey));
};

export const verifyMessage: Method = async (device, request) => {
  const coin = findCoin(device, request.coin_name);
  const script = decodeAddress(coin, request.address) ?? device.fail('Failure_DataError', 'Invalid address');
  let scripts: Uint8Array[] = [];
  // Recovery throws on malformed signatures; the empty list then leads to the same refusal as a
  // wrong key.
  try {
    scripts = signedScripts(coin, request.signature, request.message);
  } catch {
    // No key has made such a signature.
  }
  if (!scripts.some((signed) => equal(signed, script))) {
    device.fail('Failure_ProcessError', 'Invalid signature');
  }
  const text = Buffer.from(request.message).toString();
  await device.confirm('ButtonRequest_Other', 'Verify message', text, request.address);
  return { type: 'Success', message: { message: 'Message verified' } };
};
