const WITNESS_MARKER = '0001';
const LOCK_TIME = 4;

/**
 * The size by which a transaction with witnesses pays its fee: they count a quarter.
 * None for any other transaction, which pays by its length.
 */
export const getVirtualSize = (hex = ''): number | undefined => {
  if (hex.slice(8, 12) !== WITNESS_MARKER) return undefined;
  const size = hex.length / 2;
  let offset = 6;
  const readByte = () => Number.parseInt(hex.slice(2 * offset++, 2 * offset), 16);
  const readCount = () => {
    const first = readByte();
    if (first < 0xfd) return first;
    let count = 0;
    for (let index = 0; index < 2 ** (first - 0xfc); index++) count += readByte() * 256 ** index;
    return count;
  };
  const skipList = (beforeScript: number, afterScript: number) => {
    for (let left = readCount(); left > 0 && offset < size; left--) {
      offset += beforeScript;
      const script = readCount();
      offset += script + afterScript;
    }
  };
  // Inputs: the spent output, a script, the sequence. Outputs: the value, a script.
  skipList(36, 4);
  skipList(8, 0);
  const withoutWitnesses = offset - WITNESS_MARKER.length / 2 + LOCK_TIME;
  return withoutWitnesses < size ? Math.ceil((withoutWitnesses * 3 + size) / 4) : undefined;
};
