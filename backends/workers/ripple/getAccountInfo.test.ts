/*
 * Checks getAccountInfo alone, with plain objects in place of the socket. One test changes the
 * reserve while a reply is awaited; the other goes through the cases that decide whether a list of
 * transactions gets a marker, and which one.
 */
import { expect, test } from 'vitest';
import { getAccountInfo } from './getAccountInfo.ts';
import type { LedgerSocket } from './LedgerSocket.ts';

test('the reserve is that of the last ledger before the reply', async () => {
  const reserve = { BASE: '10000000', OWNER: '2000000' };
  const getAccount = async () => {
    // Runs before the reply is there, as a new ledger might. The reserve is then 1000000 + 2 ×
    // 200000 = 1400000, which leaves 3600000 of 5000000; with the old values nothing would be
    // left.
    Object.assign(reserve, { BASE: '1000000', OWNER: '200000' });
    return { account_data: { Balance: '5000000', Sequence: 1, OwnerCount: 2 } };
  };
  const socket = { getAccount } as unknown as LedgerSocket;
  expect(await getAccountInfo(socket, reserve, { descriptor: 'r' })).toMatchObject({
    availableBalance: '3600000',
    misc: { reserve: '1400000' },
  });
});

const OWNER = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';

const ID = '0B'.repeat(32);

/** A payment in ledger 100,000, by what it did to the account's record. */
const pay = (change: string, PreviousTxnLgrSeq?: number, LedgerIndex = ID) => {
  // By default this is the account's own record. The directory node listed before it has no
  // LedgerIndex and has to be passed over.
  const entry = { LedgerEntryType: 'AccountRoot', LedgerIndex, PreviousTxnLgrSeq };
  return {
    tx: { hash: '0A'.repeat(32), ledger_index: 100_000, TransactionType: 'Payment' },
    meta: { AffectedNodes: [{ ModifiedNode: { LedgerEntryType: 'DirectoryNode' } }, { [change]: entry }] },
  };
};
/**
 * A marker without seq is the worker's own and names a ledger; one with seq is the server's and
 * goes back to it unchanged.
 */
const BEFORE = { ledger: 40_000 };
const FULL_PAGE = { ledger: 100_000, seq: 3 };

// The number is the oldest ledger that the server has. A previous transaction in 40,000 gives a
// marker if that is 90,000, but not if it is 1; one in 30,000 lies before the first ledger that
// any server holds. Where the listed payments tell nothing, a first page falls back on the
// account's PreviousTxnLgrSeq, a later one on the ledger before the oldest: 89,999.
test.each([
  ['has all', 1, [pay('ModifiedNode', 40_000)], undefined, undefined],
  ['has all of a young account', 90_000, [pay('CreatedNode')], undefined, undefined],
  ['lacks the ledgers before', 90_000, [pay('ModifiedNode', 40_000)], undefined, BEFORE],
  ['lacks what all have lost', 90_000, [pay('ModifiedNode', 30_000)], undefined, undefined],
  ['lacks all of them', 90_000, [], undefined, BEFORE],
  [
    'has only what left the account as it was',
    90_000,
    [pay('ModifiedNode', 95_000, 'other')],
    undefined,
    BEFORE,
  ],
  ['has no more than that', 90_000, [pay('ModifiedNode', 95_000, 'other')], FULL_PAGE, { ledger: 89_999 }],
  ['lacks what another one had left', 90_000, [], BEFORE, BEFORE],
  ['gives a marker with every full page', 1, [], FULL_PAGE, undefined],
])('a list goes on as the ledger tells, where a server %s', async (_, oldest, transactions, marker, next) => {
  const data = { Balance: '20000000', Sequence: 1, PreviousTxnLgrSeq: 40_000, index: ID };
  const socket = {
    getAccount: async () => ({ account_data: data }),
    getTransactions: async () => ({ transactions, ledger_index_min: oldest }),
  } as unknown as LedgerSocket;
  const request = { descriptor: OWNER, details: 'txs', marker } as const;
  const account = await getAccountInfo(socket, { BASE: '1000000', OWNER: '200000' }, request);
  expect(account.marker).toEqual(next);
});
