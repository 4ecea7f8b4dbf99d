// Pages have these methods on byte arrays; older Node has them only on its own buffers.
type Native = { toHex?(): string };
const native = Uint8Array as unknown as { fromHex?(text: string): Uint8Array };

export const bytesToHex = (bytes: Uint8Array): string =>
  (bytes as Native).toHex?.() ?? Buffer.from(bytes.buffer, bytes.byteOffset, bytes.length).toString('hex');

/** Fails on anything but two hexadecimal digits a byte. */
export const hexToBytes = (text: string): Uint8Array => {
  if (native.fromHex) return native.fromHex(text);
  const bytes = Buffer.from(text, 'hex');
  if (bytes.length * 2 !== text.length) throw new SyntaxError('not hexadecimal text');
  return bytes;
};
