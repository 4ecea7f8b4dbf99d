import { BinaryReader, WireType } from '@bufbuild/protobuf/wire';
import { bytesToHex } from '../../utils/hex.ts';

/** The library's reader, strict about lengths: it drops what is above 32 bits, and reads on at a wrong place. */
export class Reader extends BinaryReader {
  private readonly source: Uint8Array;
  private text?: string;

  constructor(source: Uint8Array) {
    super(source);
    this.source = source;
  }

  /** The length of what follows; four bytes of it say 256 MB. */
  size(): number {
    const start = this.pos;
    const length = this.uint32();
    if (this.pos - start > 4) throw new RangeError('invalid length');
    return length;
  }

  /** A bytes field as hexadecimal text: the whole message is turned into text once, not field by field. */
  hex(): string {
    const length = this.size();
    const start = this.pos;
    this.pos += length;
    if (this.pos > this.len) throw new RangeError('premature EOF');
    this.text ??= bytesToHex(this.source);
    return this.text.slice(start * 2, this.pos * 2);
  }

  override string(strict?: boolean): string {
    this.checkSize();
    return super.string(strict);
  }

  override skip(wireType: WireType, fieldNo?: number): Uint8Array {
    if (wireType === WireType.StartGroup) throw new Error(`field ${fieldNo} is a group`);
    if (wireType === WireType.LengthDelimited) this.checkSize();
    return super.skip(wireType, fieldNo);
  }

  private checkSize() {
    const start = this.pos;
    this.size();
    this.pos = start;
  }
}
