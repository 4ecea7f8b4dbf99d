/*
 * Answers with the NEM address at a path for one of the known networks, confirmed on the device if
 * asked.
 */
import type { Method } from '../../conversation.ts';
import { openEd25519 } from '../ed25519.ts';
import { pathText } from '../wallet.ts';
import { nemAddress, nemSignatures } from './address.ts';

export const networks = [0x68, 0x98, 0x60];

export const nemGetAddress: Method = async (device, request) => {
  // Only a missing network gets the default; 0 is kept and then refused.
  const network: number = request.network ?? 0x68;
  if (!networks.includes(network)) device.fail('Failure_DataError', 'Invalid network');
  const path: number[] = request.address_n ?? [];
  const { secretKey } = (await openEd25519(device))(path);
  // The public key must come from nemSignatures, as ordinary Ed25519 derives a different one from
  // the same secret.
  const address = nemAddress(nemSignatures.getPublicKey(secretKey), network);
  if (request.show_display) {
    await device.confirm('ButtonRequest_Address', 'NEM address', address, pathText(path));
  }
  return { type: 'NEMAddress', message: { address } };
};
