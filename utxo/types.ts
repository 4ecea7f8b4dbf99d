/**
 * Checks byte lengths and number ranges at run time. Each exported check returns true or throws,
 * never false. Both range ends pass, while fractions, NaN and numeric strings fail
 * `Number.isInteger`.
 */
const isWhole = (value: unknown, max: number): boolean =>
  Number.isInteger(value) && (value as number) >= 0 && (value as number) <= max;

const isBytes = (value: unknown, length: number): boolean =>
  value instanceof Uint8Array && value.length === length;

/** Turns a test into a check that throws a `TypeError` naming what was expected. */
const check =
  (expected: string, holds: (value: unknown) => boolean) =>
  (value: unknown): true => {
    if (holds(value)) return true;
    // Byte arrays are reported by length alone, which keeps their contents out of the message.
    const given = value instanceof Uint8Array ? `${value.length} bytes` : `${typeof value} ${String(value)}`;
    throw new TypeError(`Expected ${expected}, got ${given}`);
  };

/**
 * This is 2.1e15, below 2^53 (about 9e15), so every whole amount up to it is exact as a number.
 */
const MAX_SATOSHI = 21_000_000 * 100_000_000;

export const Hash160bit = check('20 bytes', (value) => isBytes(value, 20));
export const Hash256bit = check('32 bytes', (value) => isBytes(value, 32));
export const Buffer256bit = Hash256bit;
export const Satoshi = check('an amount in satoshi', (value) => isWhole(value, MAX_SATOSHI));
export const UInt8 = check('an unsigned 8-bit number', (value) => isWhole(value, 0xff));
export const UInt16 = check('an unsigned 16-bit number', (value) => isWhole(value, 0xffff));
export const UInt32 = check('an unsigned 32-bit number', (value) => isWhole(value, 0xffffffff));
