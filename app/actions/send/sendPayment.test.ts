import { expect, onTestFinished, test, vi } from 'vitest';
import type { Services } from '../../services/Services.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount, createDevice } from '../../testing/records.ts';
import { type BeforePush, sendPayment } from './sendPayment.ts';

/**
 * The transaction below spends this coin: its id is one repeated byte, so it reads the same in
 * either byte order. The output amount e803000000000000 is little-endian for 0x03e8 = 1000, which
 * leaves 1000 of the 2000 as the fee.
 */
const COIN = { txid: 'aa'.repeat(32), vout: 0, amount: '2000', address: 'a', path: 'm', blockHeight: 1 };
/** Pays 1000 from that coin. */
const PAYMENT = `0100000001${COIN.txid}0000000000ffffffff01e803000000000000160014${'11'.repeat(20)}00000000`;

/**
 * A single change is enough: sendPayment tells a trade by whether this list is empty.
 */
const storeTrade: BeforePush = () => [{ store: 'coinmarketTrades', op: 'delete', key: 'a' }];

const own = { address: 'a', path: 'm', transfers: 1, balance: '2000', sent: '0', received: '2000' };
const account = createAccount({
  utxo: [{ ...COIN, confirmations: 1 }],
  addresses: { change: [], unused: [], used: [own] },
});

test.each<[string, remember: boolean, BeforePush | undefined, told: object[]]>([
  ['a payment of a remembered wallet', true, undefined, [{ type: 'tx-not-stored', isTrade: false }]],
  ['a trade', false, storeTrade, [{ type: 'tx-not-stored', isTrade: true }]],
  ['nothing else', false, undefined, []],
])('a full disk keeps back %s, and the user reads what to do', async (_, remember, beforePush, told) => {
  // Without storageLoaded the database would be passed over, and no write could fail.
  const state = createState({
    orvel: { storageLoaded: true },
    devices: [createDevice({ remember, state: account.deviceState })],
    wallet: { accounts: [account] },
  });
  // Fails only when there is something to write. In the last row the wallet isn't remembered and
  // no trade is stored, so the list is empty and the payment leaves.
  const write = async (changes: unknown[] | Promise<unknown[]>) => {
    if ((await changes).length) throw new DOMException('The disk is full', 'QuotaExceededError');
    return [];
  };
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const db = { write } as unknown as Services['db'];
  const push = vi.fn(() => success({ txid: 'b' }));
  const { dispatch, toasts } = createTestStore({ pushTransaction: push }, { state, services: { db } });
  const response = await dispatch(sendPayment(PAYMENT, account, { sender: account, beforePush }));
  // The general warning about what isn't stored may stand beside it.
  expect(toasts.map(({ entry }) => entry).filter(({ type }) => type !== 'not-stored')).toMatchObject(told);
  // A row that expects a toast expects no push at all; the row without one expects exactly one.
  expect([response.success, push.mock.calls.length]).toEqual(told.length ? [false, 0] : [true, 1]);
});

test('a payment that a server takes after the computer has slept is followed from then on', async () => {
  const now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now);
  onTestFinished(() => clock.mockRestore());
  const push = () => {
    // The hour passes between the moment the payment is remembered and the server's answer, so a
    // time taken before the push would be 3,600,000 ms too early.
    clock.mockReturnValue(now + 3_600_000);
    return success({ txid: 'b' });
  };
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, getState } = createTestStore({ pushTransaction: push }, { state });
  await dispatch(sendPayment(PAYMENT, account, { sender: account }));
  expect(getState().wallet.accounts[0]!.recent).toMatchObject([{ isTaken: true, sentAt: now + 3_600_000 }]);
});
