/*
 * Puts a message's bytes behind a header with its type id and length, both big-endian, and returns
 * the frame whole or cut into chunks.
 */
import { BUFFER_SIZE, HEADER_SIZE, MESSAGE_HEADER_BYTE } from '../../config.ts';

export interface EncodeOptions<Chunked extends boolean = boolean> {
  /** The two signature bytes, which stand only in frames that go over USB. */
  addBrenikHeaders: boolean;
  chunked: Chunked;
  messageType: number;
}

export function encode(payload: Uint8Array, options: EncodeOptions<false>): Uint8Array;
export function encode(payload: Uint8Array, options: EncodeOptions<true>): Uint8Array[];
export function encode(payload: Uint8Array, options: EncodeOptions): Uint8Array | Uint8Array[];
export function encode(
  payload: Uint8Array,
  { addBrenikHeaders, chunked, messageType }: EncodeOptions,
): Uint8Array | Uint8Array[] {
  // The header has 16 bits for the type; setUint16 would silently wrap 65536 to 0.
  if (!Number.isInteger(messageType) || messageType < 0 || messageType > 0xffff) {
    throw new Error(`A message can't be sent under the type ${messageType}.`);
  }
  const frame = new Uint8Array(HEADER_SIZE + payload.length);
  const header = new DataView(frame.buffer);
  frame.fill(MESSAGE_HEADER_BYTE, 0, 2);
  header.setUint16(2, messageType);
  header.setUint32(4, payload.length);
  frame.set(payload, HEADER_SIZE);

  // The frame is built with the signature in any case; to leave it out, the view starts two bytes
  // later.
  const sent = addBrenikHeaders ? frame : frame.subarray(2);
  if (chunked === false) return sent;
  const count = Math.ceil(sent.length / BUFFER_SIZE);
  // The chunks are views of one frame, and the last may be shorter than BUFFER_SIZE.
  return Array.from({ length: count }, (_, i) => sent.subarray(i * BUFFER_SIZE, (i + 1) * BUFFER_SIZE));
}
