/*
 * Checks that case is ignored, that an earlier place in the label wins and that ties go to the
 * first option.
 */
import { expect, test } from 'vitest';
import { findTypedOption } from './findTypedOption.ts';

/**
 * "Arabic" contains a "b" but not at its start, so it must lose to "Bislama".
 */
const options = ['Arabic', 'Gaelic', 'Bislama', 'Basque', 'bihari', undefined].map((label) => ({ label }));

test.each([
  ['b', 'Bislama'],
  ['BI', 'Bislama'],
  ['bih', 'bihari'],
  ['lic', 'Gaelic'],
  ['x', undefined],
])('"%s" finds %s', (text, label) => expect(findTypedOption(options, text)?.label).toBe(label));
