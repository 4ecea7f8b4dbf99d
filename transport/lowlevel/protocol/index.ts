export { BUFFER_SIZE, HEADER_SIZE, MESSAGE_HEADER_BYTE } from '../../config.ts';
export { decode, decodeChunked } from './decode.ts';
export { encode } from './encode.ts';
export { type ReceivedMessage, receiveAndParse, receiveOne } from './receive.ts';
export { buildAndSend, buildOne } from './send.ts';
