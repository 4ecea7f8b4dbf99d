/*
 * Checks the wallet's reducers through the root reducer: actions are replayed with reduce, and the
 * resulting state is compared. The first tests follow transaction lists through pages, removals
 * and confirmation, with add and list as their shorthand. The later ones cover what an account's
 * removal must clear, promises kept in the discovery state, explorer addresses, trades and token
 * rates.
 */
import { expect, test } from 'vitest';
import type { AppAction } from '../../actions/AppAction.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { reduce } from '../../testing/reduce.ts';
import { rootReducer } from '../rootReducer.ts';

const account = createAccount();
/**
 * Without a page the transactions count as new arrivals and go to the front; with one they take
 * the places of that page.
 */
const add = (ids: string[], page?: number, fields: Partial<WalletTransaction> = {}): AppAction => ({
  type: '@transaction/add',
  account,
  page,
  transactions: ids.map((txid) => createTransaction({ txid, ...fields })),
});
/**
 * A full page of 25 ids, so pageOf(25) is t25 to t49, which is what page 2 holds.
 */
const pageOf = (first: number) => Array.from({ length: 25 }, (_, i) => `t${first + i}`);

const list = (...actions: AppAction[]) => reduce(...actions).wallet.transactions.transactions[account.key]!;
/** Runs of ids such as "t0-t24", with the number of places that are still empty. */
const summarize = (transactions: WalletTransaction[]) =>
  Array.from(transactions, (transaction) => transaction?.txid ?? '');

test('a page takes its place before the earlier ones are there', () => {
  // Page 2 starts at place 25, so 25 empty places stand before it.
  const transactions = summarize(list(add(pageOf(25), 2)));
  expect(transactions).toEqual([...Array(25).fill(''), ...pageOf(25)]);
  // Page 1 fills those places instead of pushing page 2 back.
  expect(summarize(list(add(pageOf(25), 2), add(pageOf(0), 1)))).toEqual(pageOf(0).concat(pageOf(25)));
});

test('a first page with a new transaction loses none of the old ones', () => {
  // The new transaction has pushed t24 off the first page, so the other 24 rows are known already.
  const withNew = ['new', ...pageOf(0).slice(0, 24)];
  // Only 'new' is inserted, at place 0. All 50 old rows move back by one, t24 to place 25, and
  // none is overwritten.
  const transactions = summarize(list(add(pageOf(0), 1), add(pageOf(25), 2), add(withNew, 1)));
  expect(transactions).toEqual(['new', ...pageOf(0), ...pageOf(25)]);
});

test('removing a transaction leaves the places of later pages open', () => {
  const remove: AppAction = {
    type: '@transaction/remove',
    account,
    txs: [createTransaction({ txid: 't1' })],
  };
  // Page 1 fills places 0 to 24 and page 3 places 50 to 74. Without t1 everything behind it moves
  // up by one.
  const transactions = summarize(list(add(pageOf(0), 1), add(pageOf(50), 3), remove));
  // From 50 to 49, with the 25 places of page 2 still open in front of it, now 24 to 48.
  expect(transactions.indexOf('t50')).toBe(49);
  expect(transactions.filter((id) => !id)).toHaveLength(25);
});

test('a pending transaction is replaced in its place once it is confirmed, and only then', () => {
  // The block time is there from the start, so that only the change from pending to confirmed can
  // count as an update.
  const pending = { blockHeight: -1, blockTime: 1_600_000_000 };
  const before = [add(['a'], undefined, pending), add(['b'], undefined, pending)];
  expect(summarize(list(...before))).toEqual(['b', 'a']);
  // Still pending, so the stored copy stays and the other fee is ignored.
  const [, again] = list(...before, add(['a'], undefined, { ...pending, fee: '7' }));
  expect(again!.fee).toBe('0.0001');
  // Leaves the pending part and becomes the first confirmed row. With 'b' still pending in front,
  // that is the second place again.
  const [, confirmed] = list(...before, add(['a'], undefined, { blockHeight: 5 }));
  expect(confirmed).toMatchObject({ txid: 'a', blockHeight: 5 });
});

test('a removed account takes along all that belongs to it', () => {
  const other = createAccount({ descriptor: 'other' });
  // Leaves an entry in the graph's errors, one for each account.
  const graph = (of: typeof account): AppAction => ({
    type: '@graph/account-graph-fail',
    payload: { account: of, data: [], isLoading: false, error: true },
  });
  // Both accounts get the same five kinds of data, so what is left at the end shows that the
  // removal neither misses a slice nor touches the other account.
  const state = reduce(
    ...[account, other].flatMap((of): AppAction[] => [
      { type: '@account/create', payload: of },
      { type: '@send/store-draft', key: of.key, formState: {} as never },
      { type: '@formDraft/store-draft', key: `coinmarket-sell/${of.key}`, formDraft: {} },
      graph(of),
      { type: '@transaction/add', account: of, transactions: [createTransaction()] },
    ]),
    { type: '@account/remove', payload: [account] },
  ).wallet;
  expect(state.accounts.map(({ key }) => key)).toEqual([other.key]);
  expect(Object.keys(state.send.drafts)).toEqual([other.key]);
  // These keys carry a prefix before the account key, so comparing whole keys wouldn't find them.
  expect(Object.keys(state.formDrafts)).toEqual([`coinmarket-sell/${other.key}`]);
  // The reducer builds this key from descriptor, symbol and device state; it has to equal the
  // account's own key.
  expect(Object.keys(state.transactions.transactions)).toEqual([other.key]);
  expect(state.graph.error).toHaveLength(1);
});

test('whoever waits for the end of a discovery goes on', async () => {
  const deviceState = 'wallet@A:1';
  const running = reduce(
    { type: '@discovery/create', payload: { deviceState } as never },
    { type: '@discovery/start', payload: { deviceState, status: 1 } },
  );
  // Taken before the stop, because the entry has no running promise afterwards.
  const end = running.wallet.discovery[0]!.running!.promise;
  const failure = { status: 3, error: 'Lost', errorCode: 'Device_InvalidState' } as const;
  const stop: AppAction = { type: '@discovery/stop', payload: { deviceState, ...failure } };
  const stopped = rootReducer(running, stop);
  // Hangs until the test times out if the stop doesn't resolve the promise.
  await end;
  expect(stopped.wallet.discovery).toEqual([{ deviceState, ...failure }]);
  // An update that names no error clears the old one and its code, while the status stays.
  const updated = rootReducer(stopped, { type: '@discovery/update', payload: { deviceState } });
  expect(updated.wallet.discovery).toEqual([{ deviceState, status: 3 }]);
});

test('whoever waits for a discovery goes on when its wallet is forgotten', async () => {
  const deviceState = 'wallet@A:1';
  const running = reduce(
    { type: '@discovery/create', payload: { deviceState } as never },
    { type: '@discovery/start', payload: { deviceState, status: 1 } },
  );
  const end = running.wallet.discovery[0]!.running!.promise;
  // The entry disappears with its promise, so the reducer has to resolve it on the way out; nobody
  // could reach it later.
  const { wallet } = rootReducer(running, { type: '@discovery/remove', payload: { deviceState } });
  await end;
  expect(wallet.discovery).toEqual([]);
});

const connect = (shortcut: string, url: string): AppAction => ({
  type: 'blockchain-connect',
  payload: { coin: { shortcut } as never, url, blockHash: 'a', blockHeight: 5, version: '1' },
});

// An https address of a BTC server becomes the base of the explorer links. A wss address can't be
// opened as a page, and XRP keeps its usual explorer even with an https address.
test('a server of the user explores its chain itself', () => {
  const { btc, ltc, xrp } = reduce(
    connect('BTC', 'https://my.example/'),
    connect('LTC', 'wss://ltc.example'),
    connect('XRP', 'https://my.example/'),
  ).wallet.blockchain;
  expect(xrp!.explorer.tx).not.toContain('my.example');
  expect(btc!.explorer).toEqual({ tx: 'https://my.example/tx/', account: 'https://my.example/xpub/' });
  expect(ltc!.explorer.tx).toBe('https://ltc1.tallymoor.example/tx/');

  const error: AppAction = {
    type: 'blockchain-error',
    payload: { coin: { shortcut: 'BTC' } as never, error: 'x' },
  };
  // After an error the last block height stays, but the explorer no longer points to the lost
  // server.
  const lost = reduce(connect('BTC', 'https://my.example'), error).wallet.blockchain.btc!;
  expect(lost).toMatchObject({ connected: false, blockHeight: 5 });
  expect(lost.explorer.tx).toBe('https://btc1.tallymoor.example/tx/');
});

test('a trade that is saved again moves to the end', () => {
  const save = (key: string, date = ''): AppAction =>
    ({ type: '@coinmarket-common/save_trade', key, date, tradeType: 'buy' }) as AppAction;
  // The trade without a key isn't stored, and the second 'a' replaces the first instead of
  // standing beside it.
  const { trades } = reduce(save('a'), save('b'), save(''), save('a', 'later')).wallet.coinmarket;
  expect(trades).toEqual([
    { key: 'b', date: '', tradeType: 'buy' },
    { key: 'a', date: 'later', tradeType: 'buy' },
  ]);
});

test('the rates of a token are its own, by contract', () => {
  // Shares its symbol with the coin itself, so only the contract address tells the two apart.
  const token = { symbol: 'eth', mainNetworkSymbol: 'eth', tokenAddress: '0xA' };
  const update = (ticker: typeof token | { symbol: string }, usd: number): AppAction => ({
    type: '@rate/update',
    ticker,
    payload: { symbol: ticker.symbol, ts: 0, rates: { usd } },
  });
  // The second token update replaces 1 by 2 in its place and leaves the coin's 3000 alone.
  const { coins } = reduce(update(token, 1), update({ symbol: 'eth' }, 3000), update(token, 2)).wallet.fiat;
  expect(coins.map(({ current }) => current!.rates.usd)).toEqual([2, 3000]);
});
