/*
 * Checks that coins go back to the first unused address that the account's own key confirms.
 * Addresses that the key doesn't derive are passed over, and a list of only such gives undefined.
 */
import { expect, test } from 'vitest';
import { createAccount } from '../../testing/records.ts';
import { getRefundAddress } from './getRefundAddress.ts';

const ZPUB =
  'zpub6rFR7y4Q2AijBEqTUquhVz398htDFrtymD9xYYfG1m4wAcvPhXNfE3EfH1r1ADqtfSdVCToUG868RvUUkgDKf31mGDtKsAYz2oz2AGutZYs';
const [STRANGER, FIRST, SECOND] = [
  'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq',
  'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu',
  'bc1qnjg0jd8228aq7egyzacy8cys3knf9xvrerkf9g',
] as const;

test.each([
  ['the first unused address', [FIRST, SECOND], FIRST],
  ["the next where a server slips in a stranger's", [STRANGER, SECOND], SECOND],
  ['nothing where it names only such', [STRANGER], undefined],
])('coins come back to %s', (_, addresses, refund) => {
  const rest = { transfers: 0, balance: '0', sent: '0', received: '0' };
  // The position in the list ends the path, so SECOND has to stand at index 1 in both rows that
  // hold it, also where STRANGER takes index 0.
  const unused = addresses.map((address, index) => ({ address, path: `m/84'/0'/0'/0/${index}`, ...rest }));
  const account = createAccount({ descriptor: ZPUB, addresses: { unused, used: [], change: [] } });
  expect(getRefundAddress(account)).toBe(refund);
});
