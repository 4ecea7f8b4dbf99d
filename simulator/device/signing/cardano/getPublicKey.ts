import { bytesToHex } from '@noble/hashes/utils.js';
import type { Method } from '../../conversation.ts';
import { openEd25519 } from '../ed25519.ts';
import { pathText } from '../wallet.ts';

export const cardanoGetPublicKey: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const { publicKey, chainCode } = (await openEd25519(device))(path);
  const xpub = bytesToHex(publicKey) + bytesToHex(chainCode);
  if (request.show_display) {
    await device.confirm('ButtonRequest_PublicKey', 'Cardano public key', xpub, pathText(path));
  }
  const node = {
    depth: path.length,
    fingerprint: 0,
    child_num: path.at(-1) ?? 0,
    chain_code: chainCode,
    public_key: publicKey,
  };
  return { type: 'CardanoPublicKey', message: { xpub, node } };
};
