/*
 * Signs messages with an Ethereum key and checks such signatures. Both directions hash the message
 * with the same prefix, so a signature made here can be checked here. Checking needs no wallet:
 * the signer's address is recovered from the signature and compared with the claimed one.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import type { Method } from '../../conversation.ts';
import { openWallet } from '../wallet.ts';
import { ethereumAddress } from './address.ts';

const messageHash = (message: Uint8Array): Uint8Array =>
  keccak_256(concatBytes(utf8ToBytes(`\x19Ethereum Signed Message:\n${message.length}`), message));

export const ethereumSignMessage: Method = async (device, request) => {
  const key = (await openWallet(device))(request.address_n ?? []);
  const address = ethereumAddress(key.publicKey!);
  await device.confirm(
    'ButtonRequest_Other',
    'Sign message?',
    Buffer.from(request.message).toString(),
    address,
  );
  // The hash is already Keccak, so the library must not hash again. Its recovered format puts the
  // parity first, while the answer wants it last as 27 or 28.
  const [parity, ...rest] = secp256k1.sign(messageHash(request.message), key.privateKey!, {
    prehash: false,
    format: 'recovered',
  });
  return {
    type: 'EthereumMessageSignature',
    message: { address, signature: Uint8Array.of(...rest, 27 + parity!) },
  };
};

const signer = (signature: Uint8Array, message: Uint8Array): string | undefined => {
  // Moves the last byte to the front, where the library expects the parity: 27 and 0 both become
  // 0, 28 and 1 both become 1.
  const recoverable = Uint8Array.of((signature[64] ?? 0) % 27, ...signature.slice(0, 64));
  try {
    return ethereumAddress(secp256k1.recoverPublicKey(recoverable, messageHash(message), { prehash: false }));
  } catch {
    return undefined;
  }
};

export const ethereumVerifyMessage: Method = async (device, request) => {
  // Lower case with exactly one 0x prefix, so that the claimed address may come with or without
  // prefix or checksum capitals.
  const address = request.address.toLowerCase().replace(/^(0x)?/, '0x');
  if (signer(request.signature, request.message)?.toLowerCase() !== address) {
    device.fail('Failure_DataError', 'Invalid signature');
  }
  await device.confirm(
    'ButtonRequest_Other',
    'Verify message',
    Buffer.from(request.message).toString(),
    address,
  );
  return { type: 'Success', message: { message: 'Message verified' } };
};
