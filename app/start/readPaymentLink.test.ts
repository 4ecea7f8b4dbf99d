/*
 * Covers spaces around a link, its scheme in capitals and an encoded label, which is ignored. A
 * bare address is no link.
 */
import { expect, test } from 'vitest';
import { readPaymentLink } from './readPaymentLink.ts';

test.each([
  ['bitcoin:bcrt1qabc', { address: 'bcrt1qabc' }],
  [' BITCOIN:BCRT1QABC?amount=0.25&label=Tea%20%26%20cake\n', { address: 'BCRT1QABC', amount: '0.25' }],
  ['bcrt1qabc', undefined],
  ['bitcoin:', undefined],
])('"%s" asks for %o', (text, request) => {
  expect(readPaymentLink(text)).toEqual(request);
});
