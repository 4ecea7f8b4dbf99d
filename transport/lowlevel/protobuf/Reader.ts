import { BinaryReader } from '@bufbuild/protobuf/wire';
import { bytesToHex } from '../../utils/hex.ts';

export class Reader extends BinaryReader {
  private readonly source: Uint8Array;
  private text?: string;

  constructor(source: Uint8Array) {
    super(source);
    this.source = source;
  }

  /** A bytes field as hexadecimal text: the whole message is turned into text once, not field by field. */
  hex(): string {
    const length = this.uint32();
    const start = this.pos;
    this.pos += length;
    if (this.pos > this.len) throw new RangeError('premature EOF');
    this.text ??= bytesToHex(this.source);
    return this.text.slice(start * 2, this.pos * 2);
  }
}
