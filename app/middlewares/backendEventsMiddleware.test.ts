/*
 * Plays backend events into a test store and checks what is asked of the servers, when, and what
 * ends up in the state. The clock is faked, so pauses of seconds pass at once and can be measured
 * exactly with Date.now(). Most checks count the recorded calls of one connect method before and
 * after a step. The rate request 'blockchainUnsubscribeFiatRates' serves as the sign of an attempt
 * to reach a backend, because it is made on each new try.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AppAction } from '../actions/AppAction.ts';
import { initBackends } from '../actions/account/initBackends.ts';
import { createState } from '../testing/createState.ts';
import {
  type Answer,
  createTestStore,
  failure,
  success,
  type TestStore,
} from '../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../testing/records.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The numbers expected below depend on this list: two accounts for btc, three for eth, of which
 * two share the descriptor '0x2' on different devices, and one for xrp.
 */
const accounts = [
  createAccount(),
  createAccount({ descriptor: 'second' }),
  createAccount({ descriptor: '0x1', symbol: 'eth', networkType: 'ethereum' }),
  createAccount({ descriptor: '0x2', symbol: 'eth', networkType: 'ethereum' }),
  // The same seed is on another device.
  createAccount({ descriptor: '0x2', symbol: 'eth', networkType: 'ethereum', deviceState: 'wallet@B:1' }),
  createAccount({ descriptor: 'r1', symbol: 'xrp', networkType: 'ripple' }),
];

const createStore = (answers?: Record<string, Answer>) =>
  createTestStore(answers, { state: createState({ wallet: { accounts } }) });

const event = (type: string, shortcut: string, fields = {}) =>
  ({ type: `blockchain-${type}`, payload: { coin: { shortcut }, url: '', ...fields } }) as AppAction;

/**
 * Advancing by 0 ms lets settled promises and timers that are already due run, but no pause
 * elapses.
 */
const send = async (store: TestStore, action: AppAction) => {
  store.dispatch(action);
  await vi.advanceTimersByTimeAsync(0);
};

const asked = ({ calls }: TestStore, name: string) =>
  calls.filter(({ method }) => method === name).map(({ params }) => params as Record<string, unknown>);

test('the start waits for no server, and has the usual fees in their order', async () => {
  const store = createStore({
    blockchainUnsubscribeFiatRates: () => new Promise(() => {}),
    blockchainEstimateFee: () =>
      success({ levels: [{ label: 'high' }, { label: 'low' }, { label: 'normal' }] }),
  });
  await store.dispatch(initBackends());
  expect(store.getState().log.entries.map(({ action }) => action.type)).toContain('@blockchain/ready');
  expect(asked(store, 'blockchainUnsubscribeFiatRates').map(({ coin }) => coin)).toEqual([
    'btc',
    'eth',
    'xrp',
  ]);
  expect(store.getState().wallet.fees.ltc!.levels.map(({ label }) => label)).toEqual([
    'low',
    'normal',
    'high',
  ]);
});

test('a lost backend is tried again ever more slowly, for as long as it has accounts', async () => {
  const store = createStore();
  const attempts = () => asked(store, 'blockchainUnsubscribeFiatRates').length;
  // Reports a backend as lost and steps from timer to timer until a new attempt is made, then
  // returns how long that took. The limit of 600 seconds ends the loop when no attempt will come,
  // which gives 'never'.
  const fail = () => {
    const [start, before] = [Date.now(), attempts()];
    store.dispatch(event('error', 'BTC'));
    // The timers of the rates never end.
    while (attempts() === before && vi.getTimerCount() && Date.now() - start < 600_000)
      vi.advanceTimersToNextTimer();
    return attempts() > before ? Date.now() - start : 'never';
  };
  // The pause grows by 2500 ms with each failure in a row and stops at 20 seconds: the ninth
  // failure waits 8 × 2500 = 20,000, and so does the tenth.
  expect(Array.from({ length: 10 }, fail)).toEqual([
    0, 2500, 5000, 7500, 10_000, 12_500, 15_000, 17_500, 20_000, 20_000,
  ]);

  // A connection cancels the attempt that is due, so the count stays at the ten from above, and
  // the next loss is answered without a pause again.
  store.dispatch(event('error', 'BTC'));
  await send(store, event('connect', 'BTC'));
  vi.runOnlyPendingTimers();
  expect(attempts()).toBe(10);
  expect(fail()).toBe(0);

  // Removing the accounts while a pause runs must keep its attempt from being made: the count
  // stays at 11, and later errors start none either.
  store.dispatch(event('error', 'BTC'));
  store.dispatch({ type: '@account/remove', payload: accounts });
  vi.runOnlyPendingTimers();
  expect(attempts()).toBe(11);
  expect(fail()).toBe('never');
});

/** Loses a line of this age, and gives the pause before the next one, which it waits for. */
const loseLine = async (store: TestStore, age: number) => {
  await send(store, event('connect', 'BTC'));
  await vi.advanceTimersByTimeAsync(age);
  store.dispatch(event('error', 'BTC'));
  // Read right after the error, while the new entry holds the time of the next attempt. Waiting
  // out exactly this pause lets that attempt happen before the next line is opened.
  const pause = store.getState().wallet.blockchain.btc!.reconnection!.time - Date.now();
  await vi.advanceTimersByTimeAsync(pause);
  return pause;
};

// Each row gives the ages of successive lines in ms and the pauses that must follow them. Lines of
// 100 ms add 2500 ms each time, lines of 30 seconds add nothing. In the last row the line of 60
// seconds wipes out the earlier failures, so the short one after it starts at 0 again and the next
// gets 2500.
test.each([
  ['at the same request', [100, 100, 100, 100], [0, 2500, 5000, 7500]],
  ['when nobody uses it', [30_000, 30_000, 30_000], [0, 0, 0]],
  ['while it starts', [100, 100, 100, 60_000, 100, 100], [0, 2500, 5000, 0, 0, 2500]],
])('the pause grows until a line holds: a server ends it %s', async (_, ages, pauses) => {
  const store = createStore();
  const found: number[] = [];
  for (const age of ages) found.push(await loseLine(store, age));
  expect(found).toEqual(pauses);
});

// Eight errors without a connection in between would call for a long pause, but the first line
// that opens ends that count, and its own early loss is only the first of its kind.
test('a line that is soon lost after hours without a network is replaced at once', async () => {
  const store = createStore();
  for (let i = 0; i < 8; i++) await send(store, event('error', 'BTC'));
  expect(await loseLine(store, 100)).toBe(0);
});

test('a server that the user names is asked at once, however long the last one has made the pause', async () => {
  const store = createStore({ blockchainSetCustomBackend: () => success(true) });
  const attempts = () => asked(store, 'blockchainUnsubscribeFiatRates').length;
  // Eight short lines build up the pause, and the connect and error after them leave one running.
  // The attempt counted next can therefore only come from the new URL.
  for (let i = 0; i < 8; i++) await loseLine(store, 100);
  await send(store, event('connect', 'BTC'));
  await send(store, event('error', 'BTC'));
  const before = attempts();
  const payload = { coin: 'btc', url: 'https://a.example' };
  await send(store, { type: '@wallet-settings/add-tallymoor-url', payload });
  expect(attempts()).toBe(before + 1);
  // Nor does it inherit the failures, and the old pause is over.
  store.dispatch(event('error', 'BTC'));
  expect(store.getState().wallet.blockchain.btc!.reconnection!.time - Date.now()).toBeLessThanOrEqual(2500);
  // Twenty seconds is the longest pause there is, so a timer left from the old server would fire
  // in this time and make a third attempt.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(attempts()).toBe(before + 2);
});

test('what may have ended the last lines waits a little when another request has opened the next one', async () => {
  const store = createStore({ blockchainSubscribe: () => failure('The connection was lost') });
  const subscriptions = () => asked(store, 'blockchainSubscribe').length;
  // Three lines lost after 100 ms each make the subscription suspect. On the next line that holds,
  // fees are asked for at once, but the subscription is held back for 5 seconds: nothing at 4900
  // ms, one request at 5000.
  for (let i = 0; i < 3; i++) await loseLine(store, 100);
  await send(store, event('connect', 'BTC'));
  store.dispatch(event('error', 'BTC'));
  const estimates = asked(store, 'blockchainEstimateFee').length;
  await send(store, event('connect', 'BTC', { url: 'https://b.example' }));
  // Payments need the fees.
  expect(asked(store, 'blockchainEstimateFee')).toHaveLength(estimates + 1);
  const before = subscriptions();
  await vi.advanceTimersByTimeAsync(4900);
  expect(subscriptions()).toBe(before);
  await vi.advanceTimersByTimeAsync(100);
  expect(subscriptions()).toBe(before + 1);

  store.dispatch(event('error', 'BTC'));
  // The user names another server.
  store.dispatch({
    type: '@wallet-settings/add-tallymoor-url',
    payload: { coin: 'btc', url: 'https://a.example' },
  });
  // With the server the user has named, the suspicion is gone, so the subscription goes out on
  // connect without the 5 seconds.
  await send(store, event('connect', 'BTC'));
  expect(subscriptions()).toBe(before + 2);
});

test('a server that refuses to tell of blocks is asked again, and then for what was missed', async () => {
  const answers = [failure('Busy'), failure('Busy'), success({ subscribed: true })];
  const store = createStore({ blockchainSubscribe: () => answers.shift()! });
  // The first refusal is used up by the connect. One more question follows within 9 seconds, which
  // leaves one answer and no refresh; only the success after it refreshes the two btc accounts,
  // hence the 2 below.
  await send(store, event('connect', 'BTC'));
  const refreshes = () => asked(store, 'getAccountInfo').length;
  const before = refreshes();
  await vi.advanceTimersByTimeAsync(9000);
  expect([answers.length, refreshes()]).toEqual([1, before]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked(store, 'blockchainSubscribe')).toHaveLength(3);
  expect(refreshes()).toBe(before + 2);
});

test('a refusal on the next line is followed by another question, too', async () => {
  const store = createStore({ blockchainSubscribe: () => failure('Busy') });
  // The first line is refused and lost before it is asked again. The second line asks once on
  // connect and once 5 seconds later; a repeat left over from the first would show up as a third
  // request before 4900 ms.
  await loseLine(store, 3000);
  await send(store, event('connect', 'BTC'));
  await vi.advanceTimersByTimeAsync(4900);
  expect(asked(store, 'blockchainSubscribe')).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(100);
  expect(asked(store, 'blockchainSubscribe')).toHaveLength(3);
});

test('fees are estimated on connect and then every tenth block', async () => {
  const store = createStore({
    blockchainEstimateFee: () => success({ maxFee: 100, levels: [{ feePerUnit: '7' }] }),
  });
  await send(store, event('connect', 'ETH', { blockHeight: 100 }));
  // Counting starts at the height of the last estimate: after 100, the blocks 101 and 109 ask
  // nothing, 110 does, and 111 is only one block further. A single level without a label is stored
  // as 'normal'.
  for (const blockHeight of [101, 109, 110, 111]) await send(store, event('block', 'ETH', { blockHeight }));
  expect(asked(store, 'blockchainEstimateFee')).toHaveLength(2);
  expect(store.getState().wallet.fees.eth).toEqual({
    maxFee: 100,
    blockHeight: 110,
    levels: [{ label: 'normal', feePerUnit: '7' }],
  });
});

test('the usual fees never replace estimates, which wait for no subscription', async () => {
  const usual = success({ levels: [{ label: 'normal', feePerUnit: '140' }], isFallback: true });
  const estimate = (feePerUnit: string) => success({ levels: [{ label: 'normal', feePerUnit }] });
  const answers = [estimate('2'), usual, estimate('3')];
  const store = createStore({
    blockchainSubscribeFiatRates: () => new Promise(() => {}),
    blockchainEstimateFee: () => answers.shift()!,
  });
  await send(store, event('connect', 'BTC', { blockHeight: 100 }));
  const seen: string[] = [];
  // Block 109 is too early to ask. Block 110 gets the fallback of 140, which is dropped and
  // doesn't count as an estimate, so 111 asks again instead of waiting until 120 and receives the
  // 3.
  for (const blockHeight of [109, 110, 111]) {
    seen.push(store.getState().wallet.fees.btc!.levels[0]!.feePerUnit);
    await send(store, event('block', 'BTC', { blockHeight }));
  }
  expect(seen).toEqual(['2', '2', '2']);
  expect(store.getState().wallet.fees.btc).toEqual({
    blockHeight: 111,
    levels: [{ label: 'normal', feePerUnit: '3' }],
  });
});

test('a server that never estimates is asked ever more rarely', async () => {
  const store = createStore({ blockchainEstimateFee: () => failure('Websocket timeout') });
  const asks = async (type: string, blockHeight: number, url = '') => {
    const before = asked(store, 'blockchainEstimateFee').length;
    await send(store, event(type, 'BTC', { blockHeight, url }));
    return asked(store, 'blockchainEstimateFee').length > before;
  };
  // Each question costs the line, which comes back at once.
  const connects: boolean[] = [];
  for (let i = 0; i < 4; i++) connects.push(await asks('connect', 100));
  expect(connects).toEqual([true, true, false, false]);
  const heights: number[] = [];
  for (let height = 101; height < 140; height++) if (await asks('block', height)) heights.push(height);
  // The gaps widen by one block with each failure: 101 to 103 is two, then three, four and so on
  // up to eight between 128 and 136. The next question would be due at 145. Another URL starts
  // afresh and is asked at once.
  expect(heights).toEqual([101, 103, 106, 110, 115, 121, 128, 136]);
  expect(await asks('connect', 139, 'https://another.example')).toBe(true);
});

// The amount of 5 is in the smallest unit, so the decimals of each coin, 8, 18 and 6, shape the
// expected text. The last column lists the accounts refreshed: both of btc, '0x2' once for each of
// its two devices, and none for xrp.
test.each([
  ['BTC', 'xpub', '0.00000005 BTC', ['xpub', 'second']],
  ['ETH', '0x2', '0.000000000000000005 ETH', ['0x2', '0x2']],
  ['XRP', 'r1', '0.000005 XRP', []],
])(
  'a payment of %s is told once, however often it is notified',
  async (coin, descriptor, amount, refreshed) => {
    const store = createStore();
    const notify = (blockHeight?: number) => {
      const tx = createTransaction({ blockHeight, amount: '5' });
      return event('notification', coin, { notification: { descriptor, tx } });
    };
    if (coin === 'XRP') {
      // The payment is only proposed, and may be withdrawn.
      await send(store, notify());
      expect(store.getState().notifications).toEqual([]);
    }
    const notification = notify(coin === 'XRP' ? 5 : -1);
    // The second dispatch follows before the first has had time to finish, so the repeat must be
    // recognised even while the work on the first is under way.
    store.dispatch(notification);
    await send(store, notification);
    expect(store.getState().notifications).toMatchObject([{ type: 'tx-received', formattedAmount: amount }]);
    expect(asked(store, 'getAccountInfo').map((params) => params.descriptor)).toEqual(refreshed);
  },
);

test('of a swap the tokens that came in are told, and tokens that somebody takes are no income', async () => {
  const store = createStore();
  const transfer = (type: 'sent' | 'recv', symbol: string) =>
    ({ type, symbol, address: `0x${symbol}`, decimals: 0, amount: '200', from: '0x1', to: '0x2' }) as const;
  const notify = (txid: string, tokens: ReturnType<typeof transfer>[]) => {
    const tx = createTransaction({ txid, blockHeight: -1, amount: '0', tokens });
    return send(store, event('notification', 'ETH', { notification: { descriptor: '0x2', tx } }));
  };
  // Only a token that was sent is moved, so nothing is told. The swap adds 200 DAI coming in, and
  // with 0 decimals the amount is shown as it is.
  await notify('taken', [transfer('sent', 'USDT')]);
  expect(store.getState().notifications).toEqual([]);
  await notify('swapped', [transfer('sent', 'USDT'), transfer('recv', 'DAI')]);
  expect(store.getState().notifications).toMatchObject([{ formattedAmount: '200 DAI' }]);
});
