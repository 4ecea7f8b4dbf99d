import { createDecipheriv, pbkdf2Sync } from 'node:crypto';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** A number in groups of seven bits, the lowest first, and the place behind it. */
const readVarint = (bytes: Buffer, offset: number): [value: number, end: number] => {
  let value = 0;
  for (let factor = 1; ; factor *= 128) {
    const byte = bytes[offset++]!;
    value += (byte & 127) * factor;
    if (byte < 128) return [value, offset];
  }
};

/** Undoes the Snappy compression. */
const unsnap = (packed: Buffer): Buffer => {
  const [length, start] = readVarint(packed, 0);
  const result = Buffer.alloc(length);
  for (let from = start, to = 0; from < packed.length; ) {
    const tag = packed[from++]!;
    const kind = tag & 3;
    let count = tag >> 2;
    if (kind === 0) {
      const extra = Math.max(0, count - 59);
      if (extra) count = packed.readUIntLE(from, extra);
      from += extra;
      packed.copy(result, to, from, from + count + 1);
      from += count + 1;
      to += count + 1;
      continue;
    }
    const size = kind === 3 ? 4 : kind;
    const distance = packed.readUIntLE(from, size) + (kind === 1 ? (tag >> 5) * 256 : 0);
    from += size;
    // Byte by byte: a copy may overlap what it writes.
    for (let left = kind === 1 ? (count & 7) + 4 : count + 1; left; left--, to++)
      result[to] = result[to - distance]!;
  }
  return result;
};

/** The records of one of the browser's database tables. */
const unpackTable = (file: Buffer): Buffer => {
  const readBlock = (offset: number, size: number) => {
    const data = file.subarray(offset, offset + size);
    return file[offset + size] ? unsnap(data) : data;
  };
  const readHandle = (bytes: Buffer, offset: number): [offset: number, size: number, end: number] => {
    const [start, next] = readVarint(bytes, offset);
    return [start, ...readVarint(bytes, next)];
  };
  const footer = file.subarray(-48);
  const [offset, size] = readHandle(footer, readHandle(footer, 0)[2]);
  const index = readBlock(offset, size);
  const end = index.length - 4 - 4 * index.readUInt32LE(index.length - 4);
  const blocks: Buffer[] = [];
  for (let place = 0; place < end; ) {
    const [, afterShared] = readVarint(index, place);
    const [keySize, afterKeySize] = readVarint(index, afterShared);
    const [valueSize, key] = readVarint(index, afterKeySize);
    const [from, length] = readHandle(index, key + keySize);
    blocks.push(readBlock(from, length));
    place = key + keySize + valueSize;
  }
  return Buffer.concat(blocks);
};

/** Without the system's keyring the browser encrypts with this key, on every computer. */
const KNOWN_KEY = pbkdf2Sync('peanuts', 'saltysalt', 1, 16, 'sha1');

/** The records of one of the browser's encrypted session files; the last may be half written. */
const decryptSession = (file: Buffer): Buffer => {
  const records: Buffer[] = [];
  for (let start = 8, end: number; start + 4 < file.length; start = end) {
    end = start + 4 + file.readUInt32LE(start);
    if (end > file.length) break;
    const decipher = createDecipheriv('aes-128-cbc', KNOWN_KEY, Buffer.alloc(16, ' '));
    // Each begins with the version of its encryption.
    records.push(decipher.update(file.subarray(start + 7, end)), decipher.final());
  }
  return Buffer.concat(records);
};

const read = (path: string): Buffer => {
  try {
    const file = readFileSync(path);
    if (path.includes('Sessions_Encrypted')) return decryptSession(file);
    return path.endsWith('.ldb') ? Buffer.concat([file, unpackTable(file)]) : file;
  } catch (error) {
    // Folders, sockets, and what a running browser has just removed.
    if ((error as NodeJS.ErrnoException).code) return Buffer.alloc(0);
    throw error;
  }
};

/** Which of the texts stand in which files below a folder, in either encoding, also in packed tables. */
export const searchFolder = (folder: string, texts: Record<string, string>): string[] =>
  (readdirSync(folder, { recursive: true }) as string[]).flatMap((name) => {
    const file = read(join(folder, name));
    return Object.entries(texts)
      .filter(([, text]) => file.includes(text) || file.includes(text, 0, 'utf16le'))
      .map(([what]) => `${what} in ${name}`);
  });
