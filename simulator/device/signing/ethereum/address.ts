import { secp256k1 } from '@noble/curves/secp256k1.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { getAddress } from 'ethers/address';

/** With the mixed-case checksum. */
export const ethereumAddress = (publicKey: Uint8Array): string => {
  const point = secp256k1.Point.fromBytes(publicKey).toBytes(false);
  return getAddress(bytesToHex(keccak_256(point.slice(1)).slice(-20)));
};
