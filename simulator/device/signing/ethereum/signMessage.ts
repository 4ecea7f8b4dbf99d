/*
 * Signs a message with the Ethereum key at the requested path, after the device has shown the text
 * and the signing address.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import type { Method } from '../../conversation.ts';
import { openWallet } from '../wallet.ts';
import { ethereumAddress } from './address.ts';
import { messageHash } from './messageHash.ts';

export const ethereumSignMessage: Method = async (device, request) => {
  const key = (await openWallet(device))(request.address_n ?? []);
  const address = ethereumAddress(key.publicKey!);
  await device.confirm(
    'ButtonRequest_Other',
    'Sign message?',
    Buffer.from(request.message).toString(),
    address,
  );
  // The parity leads in the library's recovered format but ends the 65-byte answer: parity 1
  // becomes a last byte of 28.
  const [parity, ...rest] = secp256k1.sign(messageHash(request.message), key.privateKey!, {
    prehash: false,
    format: 'recovered',
  });
  return {
    type: 'EthereumMessageSignature',
    message: { address, signature: Uint8Array.of(...rest, 27 + parity!) },
  };
};
