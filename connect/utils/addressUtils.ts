import { address as codec } from '@orvel/utxo';
import type { CoinInfo } from '../data/index.ts';

/** Whether a payment to the address could be made on the coin's network. */
export const isValidAddress = (address: string, { network }: CoinInfo.BitcoinCoinInfo): boolean => {
  try {
    codec.toOutputScript(address, network);
    return true;
  } catch {
    return false;
  }
};
