/** Major, minor, patch; the major number of a firmware is its hardware model. */
export type Version = number[];

export const parse = ([major = 0, minor = 0, patch = 0]: Version) => ({ major, minor, patch });

const toText = (version: Version): string => version.join('.');

export const isNewer = (a: Version, b: Version): boolean => {
  const [left, right] = [parse(a), parse(b)];
  return (left.major - right.major || left.minor - right.minor || left.patch - right.patch) > 0;
};

export const isEqual = (a: Version, b: Version): boolean => toText(a) === toText(b);

export const isNewerOrEqual = (a: Version, b: Version): boolean => isNewer(a, b) || isEqual(a, b);

export { toText as toString };
