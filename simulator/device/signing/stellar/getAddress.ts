/*
 * Derives the ed25519 key at the requested path, encodes its public key as a Stellar address and,
 * when show_display is set, has address and path confirmed before answering.
 */
import type { Method } from '../../conversation.ts';
import { openEd25519 } from '../ed25519.ts';
import { pathText } from '../wallet.ts';
import { stellarAddress } from './address.ts';

export const stellarGetAddress: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const address = stellarAddress((await openEd25519(device))(path).publicKey);
  if (request.show_display) {
    await device.confirm('ButtonRequest_Address', 'Stellar address', address, pathText(path));
  }
  return { type: 'StellarAddress', message: { address } };
};
