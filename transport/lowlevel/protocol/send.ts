/*
 * Encodes a message by its name in the schema and frames it, either as one piece for the daemon or
 * as chunks for USB.
 */
import type { MessageObject } from '../../MessageObject.ts';
import { createMessageFromName, encode as encodeMessage, type Root } from '../protobuf/index.ts';
import { encode } from './encode.ts';

const encodeByName = (root: Root, name: string, data: MessageObject) => {
  const { Message, messageType } = createMessageFromName(root, name);
  // Compared with undefined because a type number of 0 is falsy but valid.
  if (messageType === undefined) throw new Error(`${name} is only a part of other messages.`);
  return { payload: encodeMessage(Message, data), messageType };
};

/** The frame that the daemon takes. */
export const buildOne = (root: Root, name: string, data: MessageObject): Uint8Array => {
  const { payload, messageType } = encodeByName(root, name, data);
  return encode(payload, { addBrenikHeaders: false, chunked: false, messageType });
};

export const buildAndSend = async (
  root: Root,
  sender: (chunk: Uint8Array) => Promise<void>,
  name: string,
  data: MessageObject,
) => {
  const { payload, messageType } = encodeByName(root, name, data);
  for (const chunk of encode(payload, { addBrenikHeaders: true, chunked: true, messageType })) {
    // Each chunk waits for the one before, which keeps their order; a sender that rejects ends the
    // loop and the error reaches the caller.
    await sender(chunk);
  }
};
