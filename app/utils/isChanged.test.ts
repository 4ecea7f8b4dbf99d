/*
 * Tests the deep comparison on nested, missing and unlike values, and with a list that narrows
 * which fields count. Two equal dates count as changed, since they are neither arrays nor plain
 * objects.
 */
import { expect, test } from 'vitest';
import { isChanged } from './isChanged.ts';

test.each<[unknown, unknown, boolean]>([
  [{ a: [1, { b: 2 }] }, { a: [1, { b: 2 }] }, false],
  [{ a: [1, { b: 2 }] }, { a: [1, { b: 3 }] }, true],
  [[1], [1, 2], true],
  [{ a: undefined }, { b: undefined }, true],
  [{ a: 1 }, [1], true],
  [null, undefined, true],
  [new Date(5), new Date(5), true],
])('%j and %j', (a, b, expected) => {
  expect(isChanged(a, b)).toBe(expected);
});

// The list covers just the features; a new label beside them still counts.
test('of a key with a list of fields only these count', () => {
  const device = { label: 'Mine', features: { version: 1, session: 'a' } };
  const other = { label: 'Mine', features: { version: 1, session: 'b' } };
  expect(isChanged(device, other)).toBe(true);
  expect(isChanged(device, other, { features: ['version'] })).toBe(false);
  expect(isChanged(device, { ...other, label: 'Yours' }, { features: ['version'] })).toBe(true);
});
