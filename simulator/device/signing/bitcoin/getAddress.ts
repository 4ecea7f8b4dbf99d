/*
 * Answers a request for an address by going from path to public key, from key to locking script,
 * and from script to the coin's address text. With a multisig record the script covers its keys as
 * well.
 */
import type { Method } from '../../conversation.ts';
import { openWallet, pathText } from '../wallet.ts';
import { encodeAddress } from './address.ts';
import { findCoin } from './coins.ts';
import { readMultisig } from './readMultisig.ts';
import { lockingScript } from './script.ts';
import { scriptKind } from './scriptKind.ts';

export const getAddress: Method = async (device, request) => {
  const coin = findCoin(device, request.coin_name);
  const kind = scriptKind(device, coin, request.script_type);
  const path: number[] = request.address_n ?? [];
  const publicKey = (await openWallet(device))(path).publicKey!;
  const multisig = readMultisig(device, request.multisig, publicKey);
  const address = encodeAddress(coin, lockingScript(coin, kind, publicKey, multisig));
  // Waits for the person before answering, so a refusal that rejects keeps the address from being
  // returned.
  if (request.show_display) {
    await device.confirm('ButtonRequest_Address', `${coin.name} address`, address, pathText(path));
  }
  return { type: 'Address', message: { address } };
};
