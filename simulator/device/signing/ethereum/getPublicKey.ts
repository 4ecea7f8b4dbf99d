/*
 * Answers with the extended public key at the requested path, both as text and as a node, and
 * waits for the device's confirmation first when show_display is set.
 */
import type { Method } from '../../conversation.ts';
import { publicNode } from '../publicNode.ts';
import { openWallet, pathText } from '../wallet.ts';

export const ethereumGetPublicKey: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const key = (await openWallet(device))(path);
  const xpub = key.publicExtendedKey;
  if (request.show_display) {
    await device.confirm('ButtonRequest_PublicKey', 'Ethereum public key', xpub, pathText(path));
  }
  return { type: 'EthereumPublicKey', message: { node: publicNode(key), xpub } };
};
