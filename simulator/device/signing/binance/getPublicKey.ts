/*
 * Returns the public key at the requested path; if it is to be shown, the person confirms it as
 * hex before the reply goes out.
 */
import type { Method } from '../../conversation.ts';
import { openWallet, pathText } from '../wallet.ts';

export const binanceGetPublicKey: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const public_key = (await openWallet(device))(path).publicKey!;
  if (request.show_display) {
    const text = Buffer.from(public_key).toString('hex');
    await device.confirm('ButtonRequest_PublicKey', 'Binance public key', text, pathText(path));
  }
  return { type: 'BinancePublicKey', message: { public_key } };
};
