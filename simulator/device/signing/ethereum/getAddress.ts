/*
 * Derives the Ethereum address for the public key at the requested path and, when show_display is
 * set, waits for the device's confirmation before answering.
 */
import type { Method } from '../../conversation.ts';
import { openWallet, pathText } from '../wallet.ts';
import { ethereumAddress } from './address.ts';

export const ethereumGetAddress: Method = async (device, request) => {
  // A request without a path is answered for the empty path.
  const path: number[] = request.address_n ?? [];
  const address = ethereumAddress((await openWallet(device))(path).publicKey!);
  if (request.show_display) {
    await device.confirm('ButtonRequest_Address', 'Ethereum address', address, pathText(path));
  }
  return { type: 'EthereumAddress', message: { address } };
};
