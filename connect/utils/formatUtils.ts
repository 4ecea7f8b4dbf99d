import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import BigNumber from 'bignumber.js';

/** An amount of base units in the coin's own unit. */
export const formatAmount = (
  amount: string | number,
  { decimals, shortcut }: { decimals: number; shortcut: string },
): string => `${new BigNumber(amount).shiftedBy(-decimals).toFixed()} ${shortcut}`;

export const formatAmountOld = (amount: number, { shortcut }: { shortcut: string }): string =>
  `${amount / 100_000_000} ${shortcut}`;

export const formatTime = (minutes?: number): string => {
  if (!minutes || minutes <= 0) return 'No time estimate';
  const hours = Math.floor(minutes / 60);
  const rest = minutes % 60;
  return `${hours ? `${hours} hour${hours > 1 ? 's' : ''} ` : ''}${rest ? `${rest} minutes` : ''}`;
};

/** From coins per kilobyte to base units per byte. */
export const btckb2satoshib = (fee: string | number): string =>
  new BigNumber(fee).times(100_000).integerValue(BigNumber.ROUND_HALF_UP).toFixed();

export const hasHexPrefix = (text: string): boolean => text.slice(0, 2).toLowerCase() === '0x';

export const stripHexPrefix = (text: string): string => (hasHexPrefix(text) ? text.slice(2) : text);

/** The bytes of a message as hex; a text of hex digits alone means the bytes that they write. */
export const messageToHex = (message: string): string => {
  const digits = stripHexPrefix(message);
  if (!/^[0-9a-f]*$/i.test(digits)) return bytesToHex(utf8ToBytes(message));
  return (digits.length % 2 ? `0${digits}` : digits).toLowerCase();
};
