/*
 * Pins the edges of formatBytes: just below a step, negative input, beyond the last unit.
 */
import { expect, test } from 'vitest';
import { formatBytes } from './formatBytes.ts';

test.each([
  [1023, '1023.0 B'],
  [1024, '1.0 KB'],
  [-1536, '1.5 KB'],
  [16 * 1024 ** 3, '16.0 GB'],
  [2048 * 1024 ** 4, '2048.0 TB'],
])('%i', (count, text) => expect(formatBytes(count)).toBe(text));
