import { type Bytes, plain } from './bytes.ts';

interface Pattern {
  before: number[];
  /** Bytes of the hash or key between the fixed parts. */
  length: number;
  after: number[];
}

/** The output scripts that hold one hash between fixed bytes. */
export const PATTERNS = {
  p2pkh: { before: [0x76, 0xa9, 0x14], length: 20, after: [0x88, 0xac] },
  p2sh: { before: [0xa9, 0x14], length: 20, after: [0x87] },
  p2wpkh: { before: [0x00, 0x14], length: 20, after: [] },
  p2wsh: { before: [0x00, 0x20], length: 32, after: [] },
  p2tr: { before: [0x51, 0x20], length: 32, after: [] },
  sstxpkh: { before: [0xba, 0x76, 0xa9, 0x14], length: 20, after: [0x88, 0xac] },
  sstxsh: { before: [0xba, 0xa9, 0x14], length: 20, after: [0x87] },
  sstxchange: { before: [0xbd, 0x76, 0xa9, 0x14], length: 20, after: [0x88, 0xac] },
} satisfies Record<string, Pattern>;

export function buildScript({ before, length, after }: Pattern, hash: Bytes): Bytes {
  if (hash.length !== length) throw new TypeError(`Expected ${length} bytes, got ${hash.length}`);
  const script = new Uint8Array(before.length + length + after.length);
  script.set(before);
  script.set(hash, before.length);
  script.set(after, before.length + length);
  return script;
}

/** The hash that a script holds, when the script has this pattern. */
export function matchScript({ before, length, after }: Pattern, script: Bytes): Bytes | undefined {
  const end = before.length + length;
  if (script.length !== end + after.length) return undefined;
  for (let i = 0; i < before.length; i++) if (script[i] !== before[i]) return undefined;
  for (let i = 0; i < after.length; i++) if (script[end + i] !== after[i]) return undefined;
  return plain(script).slice(before.length, end);
}
