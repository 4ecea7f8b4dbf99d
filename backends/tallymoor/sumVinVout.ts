import { decimal } from '../decimal.ts';
import type { TallymoorTxEntry } from '../records.ts';

/** Adds the entries' values to the start value, or takes them away from it. */
export const sumVinVout = (
  entries?: TallymoorTxEntry[],
  start = '0',
  mode: 'sum' | 'reduce' = 'sum',
): string =>
  (entries ?? [])
    .filter((entry) => typeof entry?.value === 'string')
    .reduce((sum, { value }) => (mode === 'sum' ? sum.plus(value!) : sum.minus(value!)), decimal(start))
    .toFixed();
