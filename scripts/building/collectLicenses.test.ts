/*
 * Runs collectLicenses on the repository itself, so npm and the installed packages must be there.
 */
import { expect, test } from 'vitest';
import { ROOT } from './BuildSettings.ts';
import { collectLicenses } from './collectLicenses.ts';

test('everything that is shipped has its licence with an owner, the typeface of PDFs too', () => {
  // The first piece is the introduction before any heading, so it is dropped.
  const [, ...notices] = collectLicenses(ROOT).split(/^===== /m);
  expect(notices.filter((notice) => !/copyright/i.test(notice) || notice.length < 500)).toEqual([]);
  expect(notices.find((notice) => notice.startsWith('Roboto'))).toContain('SIL OPEN FONT LICENSE');
});
