/*
 * Checks the order of versions in both directions, and which texts and arrays count as versions.
 */
import { expect, test } from 'vitest';
import { isValidVersionArray, isValidVersionString, type Version, versionCompare } from './versionUtils.ts';

// "one" and "two" are both invalid and therefore equal, as is "0" with itself.
test.each<[Version, number, Version]>([
  ['1.10.0', 1, '1.9.0'],
  [[1, 9], 0, '1.9.0'],
  ['2', 0, '2.0.0'],
  ['2.4.2', -1, [2, 4, 3]],
  ['1.2.3.4', -1, '1.0.0'],
  ['one', 0, 'two'],
  [[], -1, [1, 0, 0]],
  ['0', 0, '0'],
  ['0', -1, '1.0.0'],
  ['1.0.0', 1, [0, 9, 9]],
])('%o compares as %i with %o', (a, result, b) => {
  expect(versionCompare(a, b)).toBe(result);
  // Subtracted from 0, because `-result` would be -0 for equal versions, which `toBe` tells apart
  // from 0.
  expect(versionCompare(b, a)).toBe(0 - result);
});

test('what is a version', () => {
  expect(
    ['2', '1.9', '2.4.3', '1.', '1.2.3.4', '-1', '1234', '1.0-beta', ''].map(isValidVersionString),
  ).toEqual([...[true, true, true], ...Array(6).fill(false)]);
  expect(
    [[1], [1, 9, 0], [0, 1], [], [1, 2, 3, 4], [1, '9'], [1, -1], '1.9'].map(isValidVersionArray),
  ).toEqual([...[true, true], ...Array(6).fill(false)]);
});
