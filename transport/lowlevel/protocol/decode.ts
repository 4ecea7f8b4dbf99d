import { HEADER_SIZE, MESSAGE_HEADER_BYTE } from '../../config.ts';

const SHORT_HEADER_SIZE = HEADER_SIZE - 2;

const readHeader = (bytes: Uint8Array, start: number) => {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  return { typeId: view.getUint16(start), length: view.getUint32(start + 2) };
};

/** Reads a whole frame as the daemon gives it, without signature. */
export const decode = (frame: Uint8Array) => {
  if (frame.length < SHORT_HEADER_SIZE) throw new Error('The reply is shorter than its header.');
  const { typeId, length } = readHeader(frame, 0);
  const buffer = frame.subarray(SHORT_HEADER_SIZE);
  // Cut between two fields, a message would still decode: as another one.
  if (buffer.length !== length) {
    throw new Error(`The reply has ${buffer.length} bytes in place of the ${length} that it announces.`);
  }
  return { typeId, buffer };
};

/** Reads the first chunk of a message that comes over USB. */
export const decodeChunked = (chunk: Uint8Array) => {
  if (chunk[0] !== MESSAGE_HEADER_BYTE || chunk[1] !== MESSAGE_HEADER_BYTE || chunk.length < HEADER_SIZE) {
    throw new Error("Didn't receive expected header signature.");
  }
  return { ...readHeader(chunk, 2), restBuffer: chunk.subarray(HEADER_SIZE) };
};
