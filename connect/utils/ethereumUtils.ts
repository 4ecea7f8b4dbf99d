import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { CoinInfo } from '../data/index.ts';
import { hasHexPrefix } from './formatUtils.ts';

/** Writes an address with its checksum in the case of its letters (EIP-55, or RSKIP-60 with the chain's id). */
export const toChecksumAddress = (address: string, coin?: CoinInfo.EthereumCoinInfo | null): string => {
  // With the prefix it comes from the device, which has written the checksum itself.
  if (hasHexPrefix(address)) return address;
  const hashed = coin?.rskip60 ? `${coin.chainId}0x${address}` : address;
  const digits = bytesToHex(keccak_256(utf8ToBytes(hashed)));
  const letters = [...address].map((char, index) =>
    Number.parseInt(digits[index] ?? '0', 16) >= 8 ? char.toUpperCase() : char,
  );
  return `0x${letters.join('')}`;
};

export const getNetworkLabel = (text: string, coin?: CoinInfo.EthereumCoinInfo | null): string => {
  const isTestnet = coin?.name.toLowerCase().includes('testnet');
  return text.replace('#NETWORK', () => (isTestnet ? 'Testnet' : (coin?.name ?? '')));
};
