export { createMessageFromName, createMessageFromType } from './createMessage.ts';
export { decode } from './decode.ts';
export { encode, patch } from './encode.ts';
export { type MessageType, parseConfigure, type Root } from './parseConfigure.ts';
export { isPrimitiveField } from './scalars.ts';
