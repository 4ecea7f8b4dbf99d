/*
 * Turns an ed25519 public key into a Stellar address and checks addresses that come in. Both
 * directions share one layout: a version byte, 32 key bytes and a two-byte checksum over those 33.
 */
import { concatBytes } from '@noble/hashes/utils.js';
import { base32nopad } from '@scure/base';
import { equal, u16 } from '../bytes.ts';

const accountVersion = 6 << 3;

/** CRC16-XModem */
const checksum = (bytes: Uint8Array): Uint8Array => {
  let crc = 0;
  for (const byte of bytes) {
    crc ^= byte << 8;
    for (let bit = 0; bit < 8; bit += 1) crc = (crc & 0x8000 ? (crc << 1) ^ 0x1021 : crc << 1) & 0xffff;
  }
  return u16(crc);
};

export const stellarAddress = (publicKey: Uint8Array): string => {
  const payload = concatBytes(Uint8Array.of(accountVersion), publicKey);
  return base32nopad.encode(concatBytes(payload, checksum(payload)));
};

export const isStellarAddress = (address: unknown): boolean => {
  // 35 bytes make exactly 56 base32 characters, so the pattern settles the length before decoding.
  if (typeof address !== 'string' || !/^G[A-Z2-7]{55}$/.test(address)) return false;
  const bytes = base32nopad.decode(address);
  return equal(checksum(bytes.slice(0, 33)), bytes.slice(33));
};
