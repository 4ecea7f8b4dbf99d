/*
 * Derives the ed25519 key at the requested path and encodes the whole public key, not its hash, as
 * edpk text; when show_display is set, it is confirmed with its path before the answer.
 */
import type { Method } from '../../conversation.ts';
import { openEd25519 } from '../ed25519.ts';
import { pathText } from '../wallet.ts';
import { encodeTezos } from './keys.ts';

export const tezosGetPublicKey: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const public_key = encodeTezos('edpk', (await openEd25519(device))(path).publicKey);
  if (request.show_display) {
    await device.confirm('ButtonRequest_PublicKey', 'Tezos public key', public_key, pathText(path));
  }
  return { type: 'TezosPublicKey', message: { public_key } };
};
