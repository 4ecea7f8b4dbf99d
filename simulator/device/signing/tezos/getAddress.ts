/*
 * Derives the ed25519 key at the requested path, hashes and encodes it as a Tezos address and,
 * when show_display is set, has address and path confirmed before answering.
 */
import type { Method } from '../../conversation.ts';
import { openEd25519 } from '../ed25519.ts';
import { pathText } from '../wallet.ts';
import { tezosAddress } from './keys.ts';

export const tezosGetAddress: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const address = tezosAddress((await openEd25519(device))(path).publicKey);
  if (request.show_display) {
    await device.confirm('ButtonRequest_Address', 'Tezos address', address, pathText(path));
  }
  return { type: 'TezosAddress', message: { address } };
};
