const WITNESS_MARKER = '0001';
const LOCK_TIME = 4;

interface Parts {
  /**
   * The size by which a transaction with witnesses pays its fee: they count a quarter. None for any other
   * transaction, which pays by its length.
   */
  vsize?: number;
  /** Of the outputs, in hexadecimal. */
  scripts: string[];
}

const NOTHING: Parts = { scripts: [] };

/** What an indexer doesn't tell, from a transaction's bytes in the common format. Nothing of any other. */
export const readBytes = (hex = ''): Parts => {
  const isWitness = hex.slice(8, 12) === WITNESS_MARKER;
  const marker = isWitness ? WITNESS_MARKER.length / 2 : 0;
  const size = hex.length / 2;
  let offset = 4 + marker;
  const readByte = () => Number.parseInt(hex.slice(2 * offset++, 2 * offset), 16);
  const readCount = () => {
    const first = readByte();
    if (first < 0xfd) return first;
    let count = 0;
    for (let index = 0; index < 2 ** (first - 0xfc); index++) count += readByte() * 256 ** index;
    return count;
  };
  const readScripts = (beforeScript: number, afterScript: number) => {
    const scripts: string[] = [];
    for (let left = readCount(); left > 0 && offset < size; left--) {
      offset += beforeScript;
      const length = readCount();
      scripts.push(hex.slice(2 * offset, 2 * (offset + length)));
      offset += length + afterScript;
    }
    return scripts;
  };
  // Inputs: the spent output, a script, the sequence. Outputs: the value, a script.
  readScripts(36, 4);
  const scripts = readScripts(8, 0);
  const withoutWitnesses = offset - marker + LOCK_TIME;
  if (!isWitness) return withoutWitnesses === size ? { scripts } : NOTHING;
  return withoutWitnesses < size ? { vsize: Math.ceil((withoutWitnesses * 3 + size) / 4), scripts } : NOTHING;
};
