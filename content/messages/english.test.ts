/*
 * Guards the merging of the message objects: a spread lets a later key silently replace an earlier
 * one, so a repeated id would lose a text without any error.
 */
import { expect, test } from 'vitest';
import { english } from './english.ts';

test('every id stands in exactly one file', () => {
  // The patterns with "!" leave out tests, benchmarks and the modules that aren't message files.
  // Eager loading gives the modules themselves instead of functions that import them.
  const files = import.meta.glob<Record<string, object>>(
    ['./*.ts', './unshown/*.ts', '!./*.{test,bench}.ts', '!./{english,messageDescriptors}.ts'],
    { eager: true },
  );
  // Goes from modules to their exported objects and on to the keys of those, keeping repeats.
  const keys = Object.values(files).flatMap((file) => Object.values(file).flatMap(Object.keys));
  // `indexOf` finds the first occurrence, so whatever remains is a second or later copy of an id.
  expect(keys.filter((key, index) => keys.indexOf(key) !== index)).toEqual([]);
  // Fails when a message file exists but isn't spread into `english`. Both sides are sorted, as
  // the files are read in a different order from the spreads.
  expect(keys.sort()).toEqual(Object.keys(english).sort());
});
