/*
 * Derives the key at the requested path, turns its public key into a classic XRP address and, when
 * show_display is set, has it confirmed together with its path before answering.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { deriveAddress } from 'ripple-keypairs';
import type { Method } from '../../conversation.ts';
import { openWallet, pathText } from '../wallet.ts';

export const rippleGetAddress: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const address = deriveAddress(bytesToHex((await openWallet(device))(path).publicKey!));
  if (request.show_display) {
    await device.confirm('ButtonRequest_Address', 'XRP address', address, pathText(path));
  }
  return { type: 'RippleAddress', message: { address } };
};
