import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';

/** Of ASCII. */
export const textToHex = (text: string): string =>
  bytesToHex(Uint8Array.from({ length: text.length }, (_, i) => text.charCodeAt(i)));

/** Whole bytes without prefix. */
export const toPlainHex = (hex: string): string => {
  const digits = hex.replace(/^0x/i, '');
  return digits.length % 2 ? `0${digits}` : digits;
};

/** To be read only: the top bit of each byte is lost. */
export const hexToText = (hex: string): string =>
  Array.from(hexToBytes(toPlainHex(hex)), (byte) => String.fromCharCode(byte & 0x7f)).join('');

/** The longest push that is its own opcode. */
const SHORT_PUSH = 75;

export const writeOpReturnScript = (dataHex: string): string => {
  const length = dataHex.length / 2;
  return `6a${length > SHORT_PUSH ? '4c' : ''}${length.toString(16).padStart(2, '0')}${dataHex}`;
};

/** The data of an output that could be written again byte for byte. */
export const readOpReturnScript = (script: string): string | undefined => {
  const hex = script.toLowerCase();
  const dataHex = hex.slice(hex.startsWith('6a4c') ? 6 : 4);
  return writeOpReturnScript(dataHex) === hex ? dataHex : undefined;
};
