/*
 * Checks which typed texts are read as a day and which give undefined.
 */
import { cs } from 'date-fns/locale';
import { expect, test } from 'vitest';
import { readDate } from './readDate.ts';

/**
 * Noon, while a typed day is read as its midnight, so 29 February itself still passes.
 */
const last = new Date(2024, 1, 29, 12);

test.each([
  ['Feb 6, 2024', undefined, new Date(2024, 1, 6)],
  [' 02/06/2024 ', undefined, new Date(2024, 1, 6)],
  ['2024-02-29', undefined, new Date(2024, 1, 29)],
  ['6. 2. 2024', cs, new Date(2024, 1, 6)],
  ['Mar 1, 2024', undefined, undefined],
  ['Feb 30, 2023', undefined, undefined],
  ['yesterday', undefined, undefined],
  ['', undefined, undefined],
])('"%s"', (text, locale, date) => expect(readDate(text, last, locale)).toEqual(date));
