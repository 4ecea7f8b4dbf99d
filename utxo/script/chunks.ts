import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { type Bytes, plain } from '../bytes.ts';
import { pushDataSize, readPushDataInt, writePushDataInt } from '../integers.ts';
import { encode as encodeNumber } from './number.ts';
import { OPS, REVERSE_OPS } from './ops.ts';

/** Data to push, or an opcode. */
export type Chunk = Bytes | number;
export type Script = Bytes | Chunk[];

const OP_0 = 0x00;
const OP_1NEGATE = 0x4f;
const OP_RESERVED = 0x50;
const OP_16 = 0x60;

/** The opcode that pushes this data in a single byte, if there is one. */
function minimalOpcode(data: Bytes): number | undefined {
  if (data.length === 0) return OP_0;
  if (data.length > 1) return undefined;
  const byte = data[0]!;
  // The opcodes for 1 to 16 follow 0x50 directly, so 5 gives 0x55. A zero byte gets no opcode,
  // since OP_0 pushes empty data.
  if (byte >= 1 && byte <= 16) return OP_RESERVED + byte;
  // 0x81 is -1 as a script number: magnitude 1 with the sign bit set.
  return byte === 0x81 ? OP_1NEGATE : undefined;
}

const toOpcode = (chunk: Chunk): Chunk =>
  typeof chunk === 'number' ? chunk : (minimalOpcode(chunk) ?? chunk);

export function compile(script: Script): Bytes {
  // Bytes come back as the same object, neither copied nor checked.
  if (script instanceof Uint8Array) return script;
  if (!Array.isArray(script)) throw new TypeError('Expected a script: bytes or a list of chunks');
  const chunks = script.map((chunk) => {
    const isOpcode = Number.isInteger(chunk) && (chunk as number) >= 0 && (chunk as number) <= 0xff;
    if (!isOpcode && !(chunk instanceof Uint8Array))
      throw new TypeError('Expected an opcode or bytes to push');
    return toOpcode(chunk);
  });
  // Must agree with what the loop below writes, because the array is allocated once at its exact
  // size.
  const size = (chunk: Chunk) => (typeof chunk === 'number' ? 1 : pushDataSize(chunk.length) + chunk.length);
  const bytes = new Uint8Array(chunks.reduce<number>((sum, chunk) => sum + size(chunk), 0));
  let offset = 0;
  for (const chunk of chunks) {
    if (typeof chunk === 'number') {
      bytes[offset++] = chunk;
    } else {
      offset += writePushDataInt(bytes, chunk.length, offset);
      bytes.set(chunk, offset);
      offset += chunk.length;
    }
  }
  return bytes;
}

/** Takes a script apart; a malformed one has no chunks. */
export function decompile(script: Script): Chunk[] {
  // A list is returned as it is, without shortening its pushes.
  if (Array.isArray(script)) return script;
  if (!(script instanceof Uint8Array)) throw new TypeError('Expected a script: bytes or a list of chunks');
  const bytes = plain(script);
  const chunks: Chunk[] = [];
  let offset = 0;
  while (offset < bytes.length) {
    const opcode = bytes[offset]!;
    // Opcodes from 0x01 to OP_PUSHDATA4 announce data; all others stand alone.
    if (opcode === OP_0 || opcode > OPS.OP_PUSHDATA4!) {
      chunks.push(opcode);
      offset += 1;
      continue;
    }
    const push = readPushDataInt(bytes, offset);
    // The length itself is cut off.
    if (!push) return [];
    const start = offset + push.size;
    offset = start + push.number;
    // The push promises more bytes than are left, so the chunks found so far are dropped too.
    if (offset > bytes.length) return [];
    chunks.push(toOpcode(bytes.slice(start, offset)));
  }
  return chunks;
}

export const toASM = (script: Script): string =>
  decompile(script)
    .map(toOpcode)
    .map((chunk) => (typeof chunk === 'number' ? (REVERSE_OPS[chunk] ?? '') : bytesToHex(chunk)))
    .join(' ');

export function fromASM(text: string): Bytes {
  const chunks = text.split(' ').map((word) => {
    // Own names only, or a word such as "constructor" would find an inherited property.
    if (Object.hasOwn(OPS, word)) return OPS[word]!;
    // An empty word matches and becomes an empty push, OP_0.
    if (!/^([0-9a-f]{2})*$/i.test(word))
      throw new TypeError(`Expected an opcode or hexadecimal, got ${word}`);
    return hexToBytes(word);
  });
  return compile(chunks);
}

/**
 * OP_RESERVED lies between OP_1NEGATE and OP_1 but pushes nothing.
 */
const isPush = (chunk: Chunk): boolean =>
  typeof chunk !== 'number' ||
  chunk === OP_0 ||
  (chunk >= OP_1NEGATE && chunk <= OP_16 && chunk !== OP_RESERVED);

export const isPushOnly = (chunks: Chunk[]): boolean => chunks.every(isPush);

/** What a script of pushes leaves on the stack. */
export function toStack(script: Bytes): Bytes[] {
  const chunks = decompile(script);
  if (!isPushOnly(chunks)) throw new TypeError('Expected a script that only pushes data');
  return chunks.map((chunk) => {
    if (typeof chunk !== 'number') return chunk;
    // The distance from 0x50 is the number pushed: 0x4f gives -1, 0x60 gives 16.
    return chunk === OP_0 ? new Uint8Array() : encodeNumber(chunk - OP_RESERVED);
  });
}
