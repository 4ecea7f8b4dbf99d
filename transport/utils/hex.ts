// Chromium has these methods on byte arrays since version 140.
type Native = { toHex?(): string };
const native = Uint8Array as unknown as { fromHex?(text: string): Uint8Array };

const DIGITS = new TextEncoder().encode('0123456789abcdef');
const decoder = new TextDecoder();

const writeHex = (bytes: Uint8Array): string => {
  const digits = new Uint8Array(bytes.length * 2);
  bytes.forEach((byte, index) => {
    digits[index * 2] = DIGITS[byte >> 4]!;
    digits[index * 2 + 1] = DIGITS[byte & 15]!;
  });
  // Joined from single characters, a firmware image would take a second.
  return decoder.decode(digits);
};

export const bytesToHex = (bytes: Uint8Array): string => (bytes as Native).toHex?.() ?? writeHex(bytes);

/** Fails on anything but two hexadecimal digits a byte. */
export const hexToBytes = (text: string): Uint8Array => {
  if (native.fromHex) return native.fromHex(text);
  if (text.length % 2 || /[^\da-f]/i.test(text)) throw new SyntaxError('not hexadecimal text');
  const bytes = new Uint8Array(text.length / 2);
  for (let index = 0; index < bytes.length; index += 1)
    bytes[index] = Number.parseInt(text.slice(index * 2, index * 2 + 2), 16);
  return bytes;
};
