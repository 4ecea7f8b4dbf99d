/*
 * Checks that values come back from the page's storage, from the temporary map, and from a cookie
 * when the storage throws.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { load, save } from './index.ts';

afterEach(() => {
  vi.restoreAllMocks();
  // Cookies and temporary values outlive this, so tests must not count on a key being unused.
  localStorage.clear();
});

it('keeps values beside the temporary ones', () => {
  save('a key', { list: [1, 'ž'] });
  save('a key', 'soon gone', true);
  save('other', 1, true);
  expect(load('a key')).toEqual({ list: [1, 'ž'] });
  expect(load('a key', true)).toBe('soon gone');
  expect(load('other')).toBeUndefined();
  expect(load('none', true)).toBeUndefined();
});

it('keeps values in a cookie when the page has no storage', () => {
  const blocked = () => {
    throw new DOMException('blocked', 'SecurityError');
  };
  // Both methods throw, so saving and loading each have to reach the cookie through their `catch`.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(blocked);
  vi.spyOn(Storage.prototype, 'getItem').mockImplementation(blocked);
  const value = [{ origin: 'https://a.example', type: 'read; write="all"' }];
  save('in the cookie', value);
  expect(load('in the cookie')).toEqual(value);
});
