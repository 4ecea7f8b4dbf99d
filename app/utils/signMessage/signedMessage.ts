import type { MessageId } from '@orvel/content';

export interface SignedMessage {
  message: string;
  address: string;
  signature: string;
}

export const MAX_MESSAGE_LENGTH = 1024;
export const MAX_SIGNATURE_LENGTH = 255;

/** What is wrong with a message, if anything. Text is ASCII, as the device's screen can show nothing else. */
export const checkMessage = (message: string, isHex: boolean): MessageId | undefined => {
  if (message.length > MAX_MESSAGE_LENGTH) return 'TR_TOO_LONG';
  // Two digits make a byte, so their number is even.
  if (isHex) return /^(0x)?([0-9a-f]{2})+$/i.test(message) ? undefined : 'DATA_NOT_VALID_HEX';
  return /^\p{ASCII}*$/u.test(message) ? undefined : 'TR_ASCII_ONLY';
};

/** The text block that other wallets read. */
export const formatSignedMessage = (
  { message, address, signature }: SignedMessage,
  networkName = '',
): string => {
  const name = networkName.split('(')[0]!.trimEnd().toUpperCase();
  return [
    `-----BEGIN ${name} SIGNED MESSAGE-----`,
    message,
    '-----BEGIN SIGNATURE-----',
    address,
    signature,
    `-----END ${name} SIGNED MESSAGE-----`,
  ].join('\n');
};
