import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

/** A number from 0 to 1, fixed for each device, that spreads devices evenly over a staged release. */
export const getScore = (deviceId: string): number => {
  const digest = Number.parseInt(bytesToHex(sha256(utf8ToBytes(deviceId))), 16);
  return Math.round((digest / 2 ** 256) * 100) / 100;
};
