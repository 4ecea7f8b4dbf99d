import coerce from 'semver/functions/coerce.js';
import satisfies from 'semver/functions/satisfies.js';
import type { VersionCondition } from '../../state/MessageSystemState.ts';

/** Null where no version can hold. */
export const versionRangeOf = (condition?: VersionCondition): string | null => {
  if (!condition || condition === '!') return null;
  return Array.isArray(condition) ? condition.join(' || ') : condition;
};

/** The three numbers of a version, or the empty text. */
export const validVersionOf = (version: string): string => coerce(version)?.version ?? '';

export const satisfiesVersionCondition = <Key extends string>(
  conditions: { [Name in NoInfer<Key>]?: VersionCondition },
  key: Key,
  version: string,
): boolean => {
  const range = versionRangeOf(conditions[key]);
  return range !== null && satisfies(version, range);
};
