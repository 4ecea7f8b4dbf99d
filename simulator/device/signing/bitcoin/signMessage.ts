/*
 * Signs a text message with the key at a path and returns the signature with the matching address.
 * The coin, the script type and the header are settled first, so an unsupported request fails
 * before the user is asked, and the key signs only after the user has confirmed.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import type { Method } from '../../conversation.ts';
import { openWallet, pathText } from '../wallet.ts';
import { encodeAddress } from './address.ts';
import { findCoin } from './coins.ts';
import { messageHash, signatureHeaders } from './messageSignature.ts';
import { lockingScript } from './script.ts';
import { scriptKind } from './scriptKind.ts';

export const signMessage: Method = async (device, request) => {
  const coin = findCoin(device, request.coin_name);
  const kind = scriptKind(device, coin, request.script_type);
  const header =
    signatureHeaders[request.no_script_type ? 'legacy' : kind] ??
    device.fail('Failure_DataError', 'Unsupported script type');
  const path: number[] = request.address_n ?? [];
  const key = (await openWallet(device))(path);
  const address = encodeAddress(coin, lockingScript(coin, kind, key.publicKey!));
  const text = Buffer.from(request.message).toString();
  await device.confirm('ButtonRequest_Other', 'Sign message?', text, address, pathText(path));
  // messageHash has already produced the digest, so the library must not hash again. The recovered
  // format puts the recovery id in the first byte.
  const signature = secp256k1.sign(messageHash(coin, request.message), key.privateKey!, {
    prehash: false,
    format: 'recovered',
  });
  // The header is added to the recovery id, so one byte tells a verifier both the address kind and
  // which key to recover.
  signature[0]! += header;
  return { type: 'MessageSignature', message: { address, signature } };
};
