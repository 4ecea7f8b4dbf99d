/*
 * Checks which address is offered next and which are listed as handed out, with single letters as
 * addresses.
 */
import { expect, test } from 'vitest';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { getReceiveAddresses } from './receiveAddresses.ts';

/**
 * One entry per letter: "xy" gives the addresses x and y on the paths m/x and m/y.
 */
const list = (names: string) =>
  [...names].map((address) => ({
    address,
    path: `m/${address}`,
    transfers: 0,
    balance: '0',
    sent: '0',
    received: '0',
  }));
const reveal = (names: string) => list(names).map((entry) => ({ ...entry, isVerified: true }));
const account = createAccount({ addresses: { used: list('xy'), unused: list('ABC'), change: [] } });

// The last column lists the handed out addresses in the account's order, not in that of showing:
// "CA" shown and "B" paid give "ABC". The used ones follow reversed, as "yx".
test.each([
  ['', '', 'A', 'yx'],
  ['A', '', 'B', 'Ayx'],
  ['A', 'B', 'C', 'AByx'],
  ['CA', 'B', undefined, 'ABCyx'],
])('with "%s" shown and "%s" being paid, %s is fresh', (shown, paid, fresh, used) => {
  // The block height of -1 marks the payment as pending, which is what takes its addresses out of
  // the offer.
  const pending = createTransaction({
    blockHeight: -1,
    targets: [{ n: 0, isAddress: true, addresses: [...paid] }],
  });
  const found = getReceiveAddresses(account, reveal(shown), [pending]);
  expect([found.fresh?.address, found.used.map(({ address }) => address).join('')]).toEqual([fresh, used]);
});

test('an Ethereum account keeps offering its one address', () => {
  const ethereum = createAccount({
    networkType: 'ethereum',
    misc: { nonce: '0' },
    page: undefined,
    descriptor: 'E',
    path: 'm/E',
  });
  expect(getReceiveAddresses(ethereum, reveal('E'), [])).toEqual({
    fresh: { path: 'm/E', address: 'E' },
    used: [],
  });
});
