/*
 * Derives the key at the requested path, encodes its identifier as a bech32 address, and has it
 * confirmed on the screen first if the request asks for that.
 */
import { bech32 } from '@scure/base';
import type { Method } from '../../conversation.ts';
import { openWallet, pathText } from '../wallet.ts';

export const binanceGetAddress: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const address = bech32.encode('bnb', bech32.toWords((await openWallet(device))(path).identifier!));
  if (request.show_display) {
    await device.confirm('ButtonRequest_Address', 'Binance address', address, pathText(path));
  }
  return { type: 'BinanceAddress', message: { address } };
};
