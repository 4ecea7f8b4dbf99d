import { keccak_256 } from '@noble/hashes/sha3.js';

/** The address with the letters in upper case that its checksum asks for. */
export const toChecksumAddress = (address: string): string => {
  const digits = address.slice(2).toLowerCase();
  const hash = keccak_256(new TextEncoder().encode(digits));
  const isUpper = (i: number) => ((hash[i >> 1]! >> (i % 2 ? 0 : 4)) & 8) !== 0;
  return `0x${Array.from(digits, (digit, i) => (isUpper(i) ? digit.toUpperCase() : digit)).join('')}`;
};

/** An address in one case has no checksum; any other has to have the right one. */
export const isEthereumAddress = (address: string): boolean => {
  if (!/^0x[0-9a-fA-F]{40}$/.test(address)) return false;
  const digits = address.slice(2);
  const isOneCase = digits === digits.toLowerCase() || digits === digits.toUpperCase();
  return isOneCase || address === toChecksumAddress(address);
};
