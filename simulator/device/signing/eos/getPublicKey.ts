import { ripemd160 } from '@noble/hashes/legacy.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import type { Method } from '../../conversation.ts';
import { openWallet, pathText } from '../wallet.ts';

/** The form of keys (no suffix) and of signatures ("K1"). */
export const encodeEos = (prefix: string, payload: Uint8Array, suffix = ''): string => {
  const checksum = ripemd160(concatBytes(payload, Buffer.from(suffix))).slice(0, 4);
  return prefix + base58.encode(concatBytes(payload, checksum));
};

export const eosGetPublicKey: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const raw_public_key = (await openWallet(device))(path).publicKey!;
  const wif_public_key = encodeEos('EOS', raw_public_key);
  if (request.show_display) {
    await device.confirm('ButtonRequest_PublicKey', 'EOS public key', wif_public_key, pathText(path));
  }
  return { type: 'EosPublicKey', message: { wif_public_key, raw_public_key } };
};
