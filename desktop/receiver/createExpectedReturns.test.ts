/*
 * Exercises the expected returns with a store in memory and a clock that the test moves by hand.
 * Building a new set from the same saved value plays the part of a restart, and a store that
 * throws shows that memory alone is enough within a run.
 */
import { expect, test } from 'vitest';
import type { ExpectedReturns } from '../storage/createStore.ts';
import { createExpectedReturns } from './createExpectedReturns.ts';

const DAY = 24 * 60 * 60 * 1000;

test('a return is expected once, for days, also by the next start, and the file doesn’t tell where it leads', () => {
  let saved: ExpectedReturns = {};
  let time = 0;
  const store = {
    getExpectedReturns: () => saved,
    setExpectedReturns: (value: ExpectedReturns) => {
      saved = value;
    },
  };
  const start = () => createExpectedReturns(store, () => time);
  const first = start();
  for (const address of ['bought', 'sold', 'forgotten']) first.add(address);
  expect(JSON.stringify(saved)).not.toContain('bought');
  expect(first.take('sold')).toBe(true);

  time = 5 * DAY;
  const next = start();
  expect(['sold', 'bought', 'bought'].map(next.take)).toEqual([false, true, false]);
  time = 30 * DAY;
  // Added at time 0 and asked for after 30 days, it is past the 14 days' limit; taking it removes
  // it all the same, which leaves the saved object empty.
  expect(start().take('forgotten')).toBe(false);
  expect(saved).toEqual({});
});

test('a return is expected in this run when it can’t be saved', () => {
  const store = {
    getExpectedReturns: () => ({}),
    setExpectedReturns: () => {
      throw new Error('The disk is full');
    },
  };
  const expected = createExpectedReturns(store);
  expected.add('bought');
  expect(expected.take('bought')).toBe(true);
});
