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

export const binanceGetPublicKey: Method = async (device, request) => {
  const path: number[] = request.address_n ?? [];
  const public_key = (await openWallet(device))(path).publicKey!;
  if (request.show_display) {
    const text = Buffer.from(public_key).toString('hex');
    await device.confirm('ButtonRequest_PublicKey', 'Binance public key', text, pathText(path));
  }
  return { type: 'BinancePublicKey', message: { public_key } };
};
