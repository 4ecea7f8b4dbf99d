/*
 * Converts signatures between 64 bytes, r then s at 32 bytes each, and the form used in scripts,
 * which is DER followed by one hash type byte. Both encode and decode refuse an undefined hash
 * type. On the way in, readSignature checks the DER structure before fromDER pads the integers to
 * 32 bytes; on the way out, toDER shortens them.
 */
import { type Bytes, plain } from '../bytes.ts';
import { UInt8 } from '../types.ts';

/** Signs all, none or one of the outputs, each with or without the "anyone can pay" bit. */
export function isDefinedHashType(hashType: number): boolean {
  // Clears the "anyone can pay" bit first: 0x81 becomes 1 and passes, while 0x80 becomes 0 and
  // 0x04 stays 4, so both fail.
  const base = hashType & ~0x80;
  return base >= 1 && base <= 3;
}

const assertHashType = (hashType: number): void => {
  if (!isDefinedHashType(hashType)) throw new Error(`Invalid hashType ${hashType}`);
};

/** The shortest signed big-endian form of an unsigned integer. */
export function toDER(integer: Bytes): Bytes {
  const start = integer.findIndex((byte) => byte !== 0);
  // Zero still needs one content byte, so an input of zeros gives a single 0.
  if (start < 0) return new Uint8Array(1);
  const digits = plain(integer).slice(start);
  // DER integers are signed. A top bit that is set would read as negative, so 0x80 becomes 00 80.
  return digits[0]! & 0x80 ? Uint8Array.of(0, ...digits) : digits;
}

export function fromDER(integer: Bytes): Bytes {
  // Drops the sign byte, which lets a 33-byte integer such as 00 ff… fit into 32 bytes.
  const digits = integer[0] === 0 ? integer.subarray(1) : integer;
  if (digits.length > 32) throw new Error('DER integer exceeds 32 bytes');
  const bytes = new Uint8Array(32);
  bytes.set(digits, 32 - digits.length);
  return bytes;
}

/** Reads one DER integer in its shortest form; BIP66 allows no other. */
function readInteger(der: Bytes, offset: number): Bytes {
  const length = der[offset + 1]!;
  const integer = der.subarray(offset + 2, offset + 2 + length);
  const [first, second] = integer;
  if (der[offset] !== 0x02) throw new Error('Expected a DER integer');
  // subarray stops at the end of the data without an error, so a length that points past it shows
  // up here as a shorter slice.
  if (first === undefined || integer.length !== length) throw new Error('DER integer has a wrong length');
  if (first & 0x80) throw new Error('DER integer is negative');
  if (first === 0 && second !== undefined && !(second & 0x80)) throw new Error('DER integer is padded');
  return integer;
}

function readSignature(der: Bytes): [r: Bytes, s: Bytes] {
  // The limit of 72 is 6 header bytes plus two integers of 33 bytes.
  if (der[0] !== 0x30 || der[1] !== der.length - 2 || der.length > 72)
    throw new Error('Expected a DER signature');
  const r = readInteger(der, 2);
  // The sequence header and that of r take 2 bytes each, so s starts at 4 + r.length.
  const s = readInteger(der, 4 + r.length);
  if (6 + r.length + s.length !== der.length) throw new Error('DER signature has a wrong length');
  return [r, s];
}

export function decode(bytes: Bytes): { signature: Bytes; hashType: number } {
  // Empty input counts as hash type 0, which the next line refuses.
  const hashType = bytes.at(-1) ?? 0;
  assertHashType(hashType);
  const [r, s] = readSignature(bytes.subarray(0, -1));
  return { signature: Uint8Array.of(...fromDER(r), ...fromDER(s)), hashType };
}

export function encode(signature: Bytes, hashType: number): Bytes {
  if (!(signature instanceof Uint8Array) || signature.length !== 64) throw new TypeError('Expected 64 bytes');
  UInt8(hashType);
  assertHashType(hashType);
  const r = toDER(signature.subarray(0, 32));
  const s = toDER(signature.subarray(32));
  const body = [0x02, r.length, ...r, 0x02, s.length, ...s];
  return Uint8Array.of(0x30, body.length, ...body, hashType);
}

export function isCanonicalScriptSignature(bytes: Bytes): boolean {
  if (!(bytes instanceof Uint8Array) || !isDefinedHashType(bytes.at(-1) ?? 0)) return false;
  try {
    readSignature(bytes.subarray(0, -1));
    return true;
  } catch {
    return false;
  }
}
