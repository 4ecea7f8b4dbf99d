import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { formatUtils } from '../../../utils/index.ts';

/** The bytes of a message, which may be written in hexadecimal. */
export const encodeMessage = (message: string, hex?: boolean): string =>
  hex ? formatUtils.messageToHex(message) : bytesToHex(utf8ToBytes(message));
