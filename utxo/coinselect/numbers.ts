export const ZERO = 0n;

export const uintOrNaN = (value: unknown): number | undefined =>
  Number.isInteger(value) && (value as number) >= 0 ? (value as number) : undefined;

/** The value of a big integer or of decimal digits; anything else has none, or zero when forgiving. */
export function bignumberOrNaN(value: unknown, forgiving: true): bigint;
export function bignumberOrNaN(value: unknown, forgiving?: boolean): bigint | undefined;
export function bignumberOrNaN(value: unknown, forgiving = false): bigint | undefined {
  if (typeof value === 'bigint') return value;
  if (typeof value === 'string' && /^[0-9]+$/.test(value)) return BigInt(value);
  return forgiving ? ZERO : undefined;
}

/** The sum of all values; there is none when one of them has no value, unless forgiving. */
export function sumOrNaN(list: { value?: unknown }[], forgiving: true): bigint;
export function sumOrNaN(list: { value?: unknown }[], forgiving?: boolean): bigint | undefined;
export function sumOrNaN(list: { value?: unknown }[], forgiving = false): bigint | undefined {
  let sum = ZERO;
  for (const { value } of list) {
    const number = bignumberOrNaN(value, forgiving);
    if (number === undefined) return undefined;
    sum += number;
  }
  return sum;
}
