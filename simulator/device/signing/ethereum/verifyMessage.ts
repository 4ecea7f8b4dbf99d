/*
 * Checks an Ethereum message signature by recovering the signer's address and comparing it with
 * the claimed one, and shows the message only when they match.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import type { Method } from '../../conversation.ts';
import { ethereumAddress } from './address.ts';
import { messageHash } from './messageHash.ts';

const signer = (signature: Uint8Array, message: Uint8Array): string | undefined => {
  // The parity moves from last to first, and 27 or 28 becomes 0 or 1.
  const recoverable = Uint8Array.of((signature[64] ?? 0) % 27, ...signature.slice(0, 64));
  try {
    return ethereumAddress(secp256k1.recoverPublicKey(recoverable, messageHash(message), { prehash: false }));
  } catch {
    // A signature from which no key can be recovered then simply matches no address and gets the
    // same refusal as a wrong one.
    return undefined;
  }
};

export const ethereumVerifyMessage: Method = async (device, request) => {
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
