/*
 * Turns incoming bytes into a named message. The daemon's reply is one hex text; a USB message is
 * gathered chunk by chunk until the length in its first chunk is reached. Both then look up the
 * type number in the schema and decode the payload.
 */
import type { MessageObject } from '../../MessageObject.ts';
import { hexToBytes } from '../../utils/hex.ts';
import { createMessageFromType, decode as decodeMessage, type Root } from '../protobuf/index.ts';
import { decode, decodeChunked } from './decode.ts';

export interface ReceivedMessage {
  type: string;
  message: MessageObject;
}

const decodeByType = (root: Root, typeId: number, payload: Uint8Array): ReceivedMessage => {
  const { Message, messageName } = createMessageFromType(root, typeId);
  return { type: messageName, message: decodeMessage(Message, payload) };
};

/** Reads a reply of the daemon. */
export const receiveOne = (root: Root, text: string): ReceivedMessage => {
  const { typeId, buffer } = decode(hexToBytes(text));
  return decodeByType(root, typeId, buffer);
};

export const receiveAndParse = async (
  root: Root,
  receiver: () => Promise<Uint8Array | undefined>,
): Promise<ReceivedMessage> => {
  const receive = async () => {
    const chunk = await receiver();
    // An empty chunk counts as an error too; it would add nothing to `received`, and the loop
    // below could go on forever.
    if (!chunk?.length) throw new Error('Received no data.');
    return chunk;
  };
  const { length, typeId, restBuffer } = decodeChunked(await receive());
  // Room is made for what comes, not for what the header claims.
  const chunks = [restBuffer];
  let received = restBuffer.length;
  while (received < length) {
    const chunk = await receive();
    chunks.push(chunk);
    received += chunk.length;
  }
  const payload = new Uint8Array(received);
  let position = 0;
  for (const chunk of chunks) {
    payload.set(chunk, position);
    position += chunk.length;
  }
  // Drops the padding of the last chunk: with a length of 100 and pieces of 55 and 63 bytes, 18 of
  // the 118 are cut off.
  return decodeByType(root, typeId, payload.subarray(0, length));
};
