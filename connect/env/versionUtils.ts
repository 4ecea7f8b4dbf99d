/** "2", "1.9" or "2.4.3"; the marker "0", which the firmware ranges use, is no version. */
export type Version = string | number[];

/**
 * One to three parts of up to three digits. "0" and "0.9" pass here; only `isValidVersionArray`
 * turns them down.
 */
export const isValidVersionString = (version: string) => /^\d{1,3}(\.\d{1,3}){0,2}$/.test(version);

export const isValidVersionArray = (version: unknown): version is number[] =>
  Array.isArray(version) &&
  version.length > 0 &&
  version.length <= 3 &&
  version.every((part) => typeof part === 'number' && part >= 0) &&
  version[0] !== 0;

/**
 * Missing parts count as 0: [1, 9] becomes [1, 9, 0]. A full array is returned itself, not copied.
 */
export const normalizeVersionArray = (version: number[]) =>
  version.length === 3 ? version : [0, 1, 2].map((i) => version[i] ?? 0);

/**
 * The fallback starts with 0, so `versionCompare` takes it for invalid.
 */
export const versionSplit = (version: string) =>
  isValidVersionString(version) ? version.split('.').map(Number) : [0, 0, 0];

/** An invalid version comes before every valid one. */
export const versionCompare = (a: Version, b: Version): -1 | 0 | 1 => {
  const [left, right] = [a, b].map((version) =>
    typeof version === 'string' ? versionSplit(version) : version,
  ) as [number[], number[]];
  if (!isValidVersionArray(left) || !isValidVersionArray(right)) {
    // An invalid left against a valid right gives 0 - 1 = -1; two invalid ones give 0.
    return (Number(isValidVersionArray(left)) - Number(isValidVersionArray(right))) as -1 | 0 | 1;
  }
  const other = normalizeVersionArray(right);
  // The first differing part decides: 1.10.0 against 1.9.0 gives 0, 1, 0 and so 1.
  const difference = normalizeVersionArray(left)
    .map((part, i) => part - other[i]!)
    .find((part) => part !== 0);
  return difference === undefined ? 0 : difference > 0 ? 1 : -1;
};
