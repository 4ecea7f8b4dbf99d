/*
 * Plays refreshes of accounts and checks the rows, balances, notifications and requests that
 * follow. Tests with a started wallet pay, mine, drop and replace on a simulated chain, then poll
 * the store, because news of the chain reaches it at its own pace. Tests with a bare store take
 * fixed answers and look at one rule. The last test draws such steps at random and compares the
 * store with the chain after each round.
 */
import { SCENE_ACCOUNTS, TOKENS } from '@orvel/simulator';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { isTxPending } from '../../utils/transaction/txStatus.ts';
import { addToast } from '../notifications/addNotification.ts';
import { fetchTransactions } from '../transactions/fetchTransactions.ts';
import { addToken, updateAccount } from './accountActions.ts';
import { refreshAccount } from './refreshAccount.ts';
import { announceTransaction } from './transactionActions.ts';

/**
 * Gives a wallet that has finished discovery and one refresh, so that a test's first snapshot is
 * not changed by late answers. The stop is registered before discovery, and so also runs when that
 * fails.
 */
const start = async (coin: NetworkSymbol) => {
  const wallet = await startWallet({ scene: 'usual', networks: [coin] });
  onTestFinished(wallet.stop);
  await wallet.discover();
  // Answered after the subscriptions, which went out before.
  await wallet.dispatch(refreshAccount(wallet.account(coin)));
  return wallet;
};

/**
 * An account without unused addresses is paid at its descriptor. Where the descriptor is no
 * address, the index has to stay within the unused ones.
 */
const getAddress = (wallet: StartedWallet, coin: NetworkSymbol, index = 0) =>
  wallet.account(coin).addresses?.unused[index]?.address ?? wallet.account(coin).descriptor;

/**
 * Gives the amounts and not just a count, so that a notification for the wrong payment shows as
 * well as a doubled one.
 */
const getEvents = ({ getState }: StartedWallet, type: 'tx-confirmed' | 'tx-received') =>
  getState().notifications.flatMap((entry) => (entry.type === type ? [entry.formattedAmount] : []));

// The balances stand for nothing, one unit and two units received on top of the scene's own funds.
test.each([
  ['regtest', '100000000', ['1.542', '2.542', '3.542']],
  ['eth', '1000000000000000000', ['2.32795884', '3.32795884', '4.32795884']],
] as const)('%s follows payments, blocks and their replacements', async (coin, one, balances) => {
  const wallet = await start(coin);
  const { chain } = wallet.world;
  // The rows from before the first payment. Each step finds its new rows in front of these.
  const old = wallet.transactions(coin);
  const pay = (times: bigint) =>
    wallet.world.pay(coin, getAddress(wallet, coin), String(BigInt(one) * times));
  // Needs at least one pending transaction, and takes the first.
  const drop = async () => chain.control(coin, 'drop', (await chain.state(coin)).pending[0]);
  const [nothing, plusOne, plusTwo] = balances;
  const unit = coin.toUpperCase();

  // The steps build on each other, so their order matters. Pending amounts count in the balance:
  // after "replaced" the first payment of 1 is gone and one of 2 waits, which gives two units and
  // not three. The payment's block and the three on top make the four that are replaced later, so
  // the payment is pending again and its confirmation is taken back from the notifications. Once
  // it is dropped, the balance is the first one again.
  const steps: [string, () => Promise<unknown>, string[], string, string[]][] = [
    ['new', () => pay(1n), ['1 pending'], plusOne, []],
    ['replaced', () => drop().then(() => pay(2n)), ['2 pending'], plusTwo, []],
    ['confirmed', () => wallet.world.mine(coin), ['2'], plusTwo, [`2 ${unit}`]],
    ['buried', () => wallet.world.mine(coin, 3), ['2'], plusTwo, [`2 ${unit}`]],
    ['its block replaced', () => chain.control(coin, 'replace', 4), ['2 pending'], plusTwo, []],
    ['dropped', () => drop().then(() => wallet.world.mine(coin)), [], nothing, []],
  ];
  for (const [step, act, rows, balance, confirmed] of steps) {
    await act();
    // Cuts the old rows off the end. This works only while there are some: with none, slice(0, -0)
    // would give an empty list whatever had come.
    const look = () => ({
      rows: wallet
        .transactions(coin)
        .slice(0, -old.length)
        .map((row) => (isTxPending(row) ? `${row.amount} pending` : row.amount)),
      balance: wallet.account(coin).formattedBalance,
    });
    await expect.poll(look, { message: step }).toEqual({ rows, balance });
    // The list is already right here. The extra refresh shows that asking again announces nothing
    // a second time.
    await wallet.dispatch(refreshAccount(wallet.account(coin)));
    expect(getEvents(wallet, 'tx-confirmed'), step).toEqual(confirmed);
    if (step === 'new') expect(getEvents(wallet, 'tx-received')).toEqual([`1 ${unit}`]);
    for (const [i, row] of wallet.transactions(coin).slice(-old.length).entries()) {
      // Compared by identity: a refresh has to leave untouched rows as the same objects, not as
      // equal copies.
      expect(row, step).toBe(old[i]);
    }
  }
});

test('an account whose only payment is pending lists it again after a restart', async () => {
  // The store starts with the account but without rows, as if the list had not been kept. Balance
  // and counts already agree with the server, so they give no hint that a row is missing.
  const pending = { ...createTransaction({ txid: 'new', blockHeight: -1 }), amount: '5', fee: '0' };
  const account = createAccount({ balance: '0', history: { total: 0, unconfirmed: 1 } });
  const { dispatch, getState } = createTestStore(
    {
      // The row is given out only when transactions are asked for. A refresh that stopped at the
      // basic answer would leave the list empty.
      getAccountInfo: ({ details }) =>
        success({
          ...account,
          history: { ...account.history, transactions: details === 'txs' ? [pending] : [] },
        }),
    },
    { state: createState({ wallet: { accounts: [account] } }) },
  );
  await dispatch(refreshAccount(account));
  const { transactions } = getState().wallet.transactions;
  expect(transactions[account.key]?.map(({ txid }) => txid)).toEqual(['new']);
});

// The columns are the payment's age in milliseconds and the requests expected from the refresh and
// the 61 seconds after it: three for a payment just sent, one for a payment an hour old.
test.each([
  ['a new', 0, 3],
  ['an old', 3_600_000, 1],
])('%s bitcoin payment that waits for a block is asked for often only at first', async (_, age, times) => {
  // The clock is replaced before sentAt is worked out from it, so age and timers follow the same
  // time.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const tx = { ...createTransaction({ txid: 'sent', type: 'sent', blockHeight: -1 }), amount: '5', fee: '0' };
  const payment = { tx, hex: '00', sentAt: Date.now() - age, isTaken: true } as RecentPayment;
  const account = createAccount({ recent: [payment] });
  // The payment is still unconfirmed in each answer, so nothing but its age can make the requests
  // rarer.
  const getAccountInfo = vi.fn(() =>
    success({ ...account, history: { total: 0, unconfirmed: 1, transactions: [tx] } }),
  );
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch } = createTestStore({ getAccountInfo }, { state });
  await dispatch(refreshAccount(account));
  await vi.advanceTimersByTimeAsync(61_000);
  expect(getAccountInfo).toHaveBeenCalledTimes(times);
});

test('an unchanged account costs one request a block', async () => {
  const wallet = await start('regtest');
  const { accounts } = wallet.getState().wallet;
  const { descriptor } = wallet.account('regtest');
  // Waits until the store knows the new height, so that the refresh is made for this block and not
  // for the one before.
  const mine = async (blocks: number) => {
    const { height } = await wallet.world.mine('regtest', blocks);
    await wallet.until(({ wallet: { blockchain } }) => blockchain.regtest!.blockHeight === height);
    await wallet.dispatch(refreshAccount(wallet.account('regtest')));
  };
  // What these six blocks cost is not counted: the list of calls is emptied after them.
  await mine(6);
  wallet.calls.length = 0;
  await mine(1);
  const asked = wallet.calls.filter(
    ({ method, params }) => method === 'getAccountInfo' && params.descriptor === descriptor,
  );
  // The block's, and the one above that waited for it.
  expect(asked.map(({ params }) => params.details)).toEqual(['basic', 'basic']);
  // The same array as before all seven blocks, so nothing was written to the accounts for them.
  expect(wallet.getState().wallet.accounts).toBe(accounts);
});

// The last column lists isFailed of each notification: [undefined] is one for a payment that
// succeeded, [true] one for a failure, and [] means that nobody is told.
test.each([
  ['a payment of the account', { type: 'sent' }, [undefined]],
  ['its failed call', { type: 'sent', ethereumSpecific: { status: 0 } }, [true]],
  ['its failed payment on the XRP Ledger', { type: 'sent', isFailed: true }, [true]],
  ["a stranger's failed payment to it", { type: 'recv', isFailed: true }, []],
  ['a payment of others', { type: 'unknown' }, []],
] as const)('%s is announced as what it is', (_, fields, announced) => {
  const { dispatch, getState } = createTestStore();
  const transaction = { ...createTransaction(), ...fields };
  dispatch(announceTransaction('tx-confirmed', transaction, createAccount()));
  // An entry of another type would give false and fail the comparison, so this also shows that
  // nothing else was announced.
  expect(getState().notifications.map((entry) => entry.type === 'tx-confirmed' && entry.isFailed)).toEqual(
    announced,
  );
});

// A toast is due when the account remembers the payment or a toast for its sending is still in the
// store. Otherwise both announcements are plain events.
test.each([
  ['this wallet has sent', true, false, ['toast', 'event']],
  ['this wallet sent long ago', false, true, ['toast', 'event']],
  ['another program has sent', false, false, ['event', 'event']],
])('a failed Ethereum call that %s stays on the screen once at most', (_, isRecent, isTold, contexts) => {
  const { dispatch, getState } = createTestStore();
  const tx = {
    ...createTransaction({ txid: 'call' }),
    type: 'sent' as const,
    ethereumSpecific: { status: 0 },
  };
  const recent = isRecent ? [{ tx, hex: '', sentAt: 0 }] : undefined;
  const account = createAccount({ symbol: 'eth', networkType: 'ethereum', recent });
  const { descriptor, symbol } = account;
  if (isTold) dispatch(addToast({ type: 'tx-sent', txid: 'call', formattedAmount: '', descriptor, symbol }));
  // The same account in two wallets. The second announcement has to see that the first was shown,
  // and becomes an event.
  for (const deviceState of ['one@A:1', 'other@A:2'])
    dispatch(announceTransaction('tx-confirmed', tx, { ...account, deviceState }));
  const told = getState().notifications.filter(({ type }) => type === 'tx-confirmed');
  // Reversed, the contexts stand in the order of the announcements.
  expect(told.map(({ context }) => context).reverse()).toEqual(contexts);
});

test('a payment that a longer branch has moved gets its new block, with counts and balance unchanged', async () => {
  const wallet = await start('regtest');
  await wallet.world.pay('regtest', getAddress(wallet, 'regtest'), '50000');
  const { height } = await wallet.world.mine('regtest');
  await wallet.until(() => wallet.transactions('regtest')[0]!.blockHeight === height);
  const account = wallet.account('regtest');
  // Settles the confirmation before the row is tampered with, so that its notification is already
  // counted.
  await wallet.dispatch(refreshAccount(account));
  const row = wallet.transactions('regtest')[0]!;
  // The stored row now claims the block below, while the server has had the payment at the true
  // height all along. Amount and txid stay, so only the block gives the difference away.
  const tx = { ...row, blockHeight: height - 1, blockHash: 'of the shorter branch' };
  wallet.dispatch({ type: '@transaction/replace', key: account.key, txid: row.txid, tx });

  await wallet.world.mine('regtest');
  await expect.poll(() => wallet.transactions('regtest')[0]!.blockHeight).toBe(height);
  // Moving to another block is no second confirmation.
  expect(getEvents(wallet, 'tx-confirmed')).toHaveLength(1);
});

test.each(['regtest', 'eth', 'xrp'] as const)(
  "a %s server that is a block behind doesn't take away what the next block brought",
  async (coin) => {
    const wallet = await start(coin);
    const { world } = wallet;
    await world.pay(coin, getAddress(wallet, coin), '50000000');
    // The second server has to stand still before the next block is mined, or it would know that
    // block too.
    await world.chain.serve(`${coin}.2`, { stands: true });
    const { height } = await world.mine(coin);
    await expect.poll(() => wallet.transactions(coin)[0]!.blockHeight).toBe(height);
    // The snapshot is taken after this refresh, so that later differences can only come from the
    // change of server.
    await wallet.dispatch(refreshAccount(wallet.account(coin)));
    const [account, rows] = [wallet.account(coin), wallet.transactions(coin)];

    const url = [`${world.backends[coin]}.2`];
    const type = coin === 'xrp' ? 'ripple' : 'tallymoor';
    await wallet.host.connect.blockchainSetCustomBackend({ coin, veskar: { type, url } });
    // Once the store's height has dropped by one, the answers come from the server that is behind.
    // Its list lacks the payment, yet rows and account have to stay as they are.
    await wallet.until(({ wallet: { blockchain } }) => blockchain[coin]!.blockHeight === height - 1);
    await wallet.dispatch(refreshAccount(account, { mayBeReorganized: true }));
    expect(wallet.transactions(coin)).toEqual(rows);
    expect(wallet.account(coin)).toEqual(account);

    // The server moves on again, and the payment it now lists must not be announced anew.
    await world.chain.serve(`${coin}.2`);
    // The server tells of blocks only once the wallet has asked for them.
    await expect
      .poll(() => world.mine(coin).then(() => wallet.getState().wallet.blockchain[coin]!.blockHeight))
      .toBeGreaterThan(height);
    // The height may have risen by more than one, since each try of the poll mines a block. The
    // rows must still be the same.
    await wallet.dispatch(refreshAccount(account, { mayBeReorganized: true }));
    expect(wallet.transactions(coin)).toEqual(rows);
    expect(getEvents(wallet, 'tx-confirmed')).toHaveLength(1);
  },
);

test('a settled payment that a longer branch has swapped for an equal one goes', async () => {
  const wallet = await start('regtest');
  const mine = async () => {
    const { height } = await wallet.world.mine('regtest');
    await wallet.until(({ wallet: { blockchain } }) => blockchain.regtest!.blockHeight === height);
    await wallet.dispatch(refreshAccount(wallet.account('regtest')));
  };
  await wallet.world.pay('regtest', getAddress(wallet, 'regtest'), '50000');
  // The first block confirms the payment and six more bury it, so the row is no longer among the
  // newest few blocks.
  for (let block = 0; block < 7; block++) await mine();
  const row = wallet.transactions('regtest')[0]!;
  // Only txid and block hash differ from the true row. Balance, total and height all agree with
  // the server, so the swap can be seen only by comparing the rows themselves.
  const tx = { ...row, txid: 'dropped', blockHash: 'of the shorter branch' };
  wallet.dispatch({ type: '@transaction/replace', key: wallet.account('regtest').key, txid: row.txid, tx });

  await mine();
  const txids = wallet.transactions('regtest').map(({ txid }) => txid);
  expect(txids[0]).toBe(row.txid);
  // The true row must replace the false one, not just join it.
  expect(txids).not.toContain('dropped');
});

test('what a payment needs is corrected, though list and balance are right', async () => {
  const wallet = await start('btc');
  const account = wallet.account('btc');
  // Gives the unconfirmed outputs a false block, while rows and balance stay right.
  const utxo = account.utxo!.map((output) => (isTxPending(output) ? { ...output, blockHeight: 5 } : output));
  // Makes sure that the scene has an unconfirmed output. Without one, nothing would have been
  // spoilt and the test would prove nothing.
  expect(utxo).not.toEqual(account.utxo);
  wallet.dispatch(updateAccount({ ...account, utxo }));
  await wallet.dispatch(refreshAccount(account));
  expect(wallet.account('btc').utxo).toEqual(account.utxo);

  // Keeps only the last change address. The refresh has to notice the shorter list, though the
  // outputs are right again.
  const addresses = { ...account.addresses!, change: account.addresses!.change.slice(-1) };
  wallet.dispatch(updateAccount({ ...account, addresses }));
  await wallet.dispatch(refreshAccount(account));
  expect(wallet.account('btc').addresses).toEqual(account.addresses);
});

test('an XRP account is watched again after its line was cut', async () => {
  const wallet = await start('xrp');
  // Emptied so that the subscription awaited below is one made after the cut, not the one from the
  // start.
  wallet.calls.length = 0;
  await wallet.world.chain.control('xrp', 'fault', { fault: 'reset' });
  await wallet.dispatch(refreshAccount(wallet.account('xrp')));
  // The payment has to wait for this: a wallet that isn't subscribed would not hear of it.
  await wallet.until(() => wallet.calls.some(({ method }) => method === 'blockchainSubscribe'));
  await wallet.world.pay('xrp', SCENE_ACCOUNTS.xrp.descriptor, '1000000');
  // Mines a ledger at each try, because an XRP payment is told of only once its ledger is closed.
  const mineAndLook = () => wallet.world.mine('xrp').then(() => wallet.account('xrp').formattedBalance);
  await expect.poll(mineAndLook).toBe('1866.24998');
  expect(getEvents(wallet, 'tx-confirmed')).toEqual(['1 XRP']);
});

test('an XRP server without old history takes nothing away, and no part passes for the whole', async () => {
  const wallet = await start('xrp');
  const { world } = wallet;
  // With recursive set, the call reads on to the end of the list and rejects if the server can't
  // give all of it. Without, it brings only the first page up to date.
  const load = (recursive: boolean) =>
    wallet.dispatch(fetchTransactions(wallet.account('xrp'), 1, 25, true, recursive));
  // The suffix chooses the server: none for the one with the full history, ".2" and ".33" for
  // those that keep as many ledgers.
  const connect = async (server: string) => {
    const veskar = { type: 'ripple' as const, url: [`${world.backends.xrp}${server}`] };
    await wallet.host.connect.blockchainSetCustomBackend({ coin: 'xrp', veskar });
    await load(false);
  };
  const pay = async (times: number) => {
    for (let i = 0; i < times; i++) {
      await world.pay('xrp', SCENE_ACCOUNTS.xrp.descriptor, '1000000');
      await world.mine('xrp');
    }
  };
  // Each payment gets its own ledger, so thirty of them fill more than a page of 25.
  await pay(30);
  await load(false);
  const rows = wallet.transactions('xrp');
  // Three empty ledgers push every payment out of the two that the next server keeps. It has no
  // rows for the account, and the stored ones must stay.
  await world.mine('xrp', 3);
  await world.chain.serve('xrp.2', { ledgers: 2 });

  await connect('.2');
  await load(true);
  expect(wallet.transactions('xrp')).toEqual(rows);
  await pay(1);
  await load(false);
  // The new payment goes in front, and the older rows stay though the server lists none of them.
  expect(wallet.transactions('xrp').slice(1)).toEqual(rows);

  // As if they had come while the wallet was closed.
  const missed = wallet.transactions('xrp').slice(0, 28);
  // The list holds the newest payment and then the rows from before. Without its first 28, it
  // begins with rows[27].
  wallet.dispatch({ type: '@transaction/remove', account: wallet.account('xrp'), txs: missed });
  await load(false);
  // This server can give back only the newest of the 28, which leaves a gap of 27 rows. The
  // recursive load must report that gap and not pass the list off as complete.
  expect(wallet.transactions('xrp')).toEqual([missed[0], ...rows.slice(27)]);
  await expect(load(true)).rejects.toThrow('not sent all');

  // As if another server had spoken of the test network.
  const { blockHeight = 0 } = missed[1]!;
  // Placed one ledger below a true row, so it lies within the range that the full server is about
  // to list.
  const foreign = { ...missed[1]!, txid: 'foreign', blockHeight: blockHeight - 1 };
  wallet.dispatch({
    type: '@transaction/add',
    account: wallet.account('xrp'),
    transactions: [foreign],
    page: 1,
  });

  await connect('');
  await load(true);
  const { descriptor } = wallet.account('xrp');
  // The page is large enough for the whole history, which makes this answer the measure for the
  // list from here on.
  const request = { coin: 'xrp', descriptor, details: 'txs', pageSize: 400 } as const;
  const { payload } = await wallet.host.connect.getAccountInfo(request);
  const all = 'history' in payload && payload.history.transactions!.map(({ txid }) => txid);
  const list = () => wallet.transactions('xrp').map(({ txid }) => txid);
  // The gap is filled and the foreign row is gone.
  expect(list()).toEqual(all);

  // As if they had come and gone while the wallet was closed.
  const txs = wallet.transactions('xrp').slice(3, 29);
  wallet.dispatch({ type: '@transaction/remove', account: wallet.account('xrp'), txs });
  await load(true);
  expect(list()).toEqual(all);

  // As if a server that keeps more than a page had been the first to tell of it.
  wallet.dispatch({
    type: '@transaction/remove',
    account: wallet.account('xrp'),
    txs: wallet.transactions('xrp'),
  });
  // Without a marker the account has no place to read on from, as if nothing had been loaded.
  wallet.dispatch(updateAccount({ ...wallet.account('xrp'), marker: undefined }));
  await world.chain.serve('xrp.33', { ledgers: 33 });
  await connect('.33');
  await expect(load(true)).rejects.toThrow('not sent all');
  // What the server did give is kept, although the load was rejected.
  expect(list().length).toBeGreaterThan(25);
  await connect('');
  await load(true);
  // The full server continues below the point where the other one had to end.
  expect(list()).toEqual(all);
});

test('a token that the user added, and a label given meanwhile, outlast a refresh', async () => {
  const wallet = await start('eth');
  const account = wallet.account('eth');
  // With two decimals, the balance of 150 is stored as 1.5. The symbol is stored in lower case.
  const token = { type: 'ERC20', name: 'Other', symbol: 'OTH', address: TOKENS.BTC.contract, decimals: 2 };
  wallet.dispatch(addToken(account, [{ ...token, balance: '150' }]));
  expect(wallet.account('eth').tokens.at(-1)).toMatchObject({ symbol: 'oth', balance: '1.5' });

  // Not awaited: the label is stored while the requests are still under way. The refresh was
  // handed an account without the label, and would erase it if it wrote that one back.
  const refresh = wallet.dispatch(refreshAccount(account, { mayBeReorganized: true }));
  const metadata = { ...account.metadata, accountLabel: 'Rent' };
  wallet.dispatch({ type: '@metadata/account-add', payload: { ...account, metadata } });
  await refresh;
  expect(wallet.account('eth').metadata.accountLabel).toBe('Rent');
  // The added token stays at the end of the list. The server reports no balance for it, so it is
  // set to 0 and not dropped.
  expect(wallet.account('eth').tokens).toMatchObject([...account.tokens, { balance: '0' }]);
});

/**
 * Gives the same series of numbers for the same seed, so that a failed run can be repeated. Each
 * result lies from 0 to below - 1.
 */
const createRandom = (seed: number) => {
  let state = seed;
  return (below: number) => {
    // The unsigned shift keeps the state within 32 bits. Seed 1 first gives 1015568748, about
    // 0.236 of the range, so random(10) is 2.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
};

test.each([
  ['btc', 1],
  ['btc', 2],
  ['btc', 6850],
  ['eth', 4],
  ['xrp', 5],
  ['xrp', 6],
] as const)(
  'after a random run, balance and list of %s are those of the chain (seed %i)',
  async (coin, seed) => {
    const wallet = await start(coin);
    const { chain } = wallet.world;
    const { descriptor } = wallet.account(coin);
    const random = createRandom(seed);
    const isLedger = coin === 'xrp';
    // Pays between 10000 and 19999 to one of the first three unused addresses.
    const pay = () =>
      wallet.world.pay(coin, getAddress(wallet, coin, random(3)), String(10_000 + random(10_000)));
    const load = (page: number) => wallet.dispatch(fetchTransactions(wallet.account(coin), page));
    // Paying and mining stand here twice, so they are drawn twice as often as the others. A
    // validated ledger is final, so XRP gets two more ledgers where other coins have blocks
    // replaced. The last act starts a load without waiting, so that it overlaps with the steps
    // after it.
    const acts = [
      pay,
      pay,
      () => wallet.world.mine(coin),
      () => wallet.world.mine(coin),
      async () => {
        // Up to 34 payments at once, enough to move rows on to another page.
        for (let left = random(35); left--; ) await pay();
      },
      async () => {
        const { pending } = await chain.state(coin);
        // Another payment follows the dropped one, so the number of rows may stay the same while
        // the rows differ.
        if (pending.length) await chain.control(coin, 'drop', pending[random(pending.length)]).then(pay);
      },
      () => (isLedger ? wallet.world.mine(coin, 2) : chain.control(coin, 'replace', 1 + random(3))),
      () =>
        chain.control(coin, 'fault', { fault: 'reset', method: isLedger ? 'account_tx' : 'getAccountInfo' }),
      () => load(1 + random(6)),
      () => void load(1 + random(6)),
    ];

    // Pending rows are sorted, since their order is not compared. Confirmed ones keep theirs.
    // Array.from turns the holes of pages not yet loaded into undefined, because filter would skip
    // them and move later rows out of place.
    const describe = (rows: { txid: string; blockHeight?: number }[]) => ({
      pending: rows
        .filter(isTxPending)
        .map(({ txid }) => txid)
        .sort(),
      confirmed: Array.from(rows)
        .filter((row) => !isTxPending(row))
        .map((row) => row && `${row.blockHeight} ${row.txid}`),
    });
    /** Every loaded row has to stand in the chain's place for it; gives how many are missing. */
    const compare = async () => {
      const request = { coin, descriptor, details: 'txs', pageSize: 1000 } as const;
      const response = await wallet.host.connect.getAccountInfo(request);
      if (!response.success) throw new Error(response.payload.error);
      const { balance, availableBalance, utxo = [], history } = response.payload;
      const truth = describe(history.transactions!);
      const { pending, confirmed } = describe(wallet.transactions(coin));
      // These have to be right even while pages are missing, since they don't depend on the loaded
      // rows.
      expect(wallet.account(coin)).toMatchObject({
        balance,
        availableBalance,
        history: { total: history.total },
      });
      expect(describe(wallet.account(coin).utxo ?? [])).toEqual(describe(utxo));
      expect(pending).toEqual(truth.pending);
      // The first page may have no holes.
      expect(confirmed.slice(0, 25)).toEqual(truth.confirmed.slice(0, 25));
      // Fills each hole with the chain's row before comparing. With a and c loaded around a hole,
      // and a, b, c on the chain, the lists are equal, but a loaded row in the wrong place still
      // fails.
      expect(confirmed.map((row, place) => row ?? truth.confirmed[place])).toEqual(
        truth.confirmed.slice(0, confirmed.length),
      );
      // Counts both the holes and the rows beyond the end of the list.
      return truth.confirmed.length - confirmed.filter(Boolean).length;
    };

    for (let round = 0; round < 8; round++) {
      for (let step = 0; step < 8; step++) await acts[random(acts.length)]!();
      // Nobody is told of an open ledger.
      if (isLedger) await wallet.world.mine(coin);
      // A difference makes compare throw, and the poll tries again, as loads and news of the chain
      // may still be under way.
      await expect.poll(() => compare().then(() => 'equal'), { message: `round ${round}` }).toBe('equal');
    }
    const loadAll = () => wallet.dispatch(fetchTransactions(wallet.account(coin), 2, 25, true, true));
    // Nothing may be missing once every page has been read.
    await expect.poll(() => loadAll().then(compare)).toBe(0);
    // Makes sure that the run needed more than two pages of 25, or the paging would hardly have
    // been tried.
    expect(wallet.transactions(coin).length).toBeGreaterThan(50);
    const told = wallet
      .getState()
      .notifications.flatMap((entry) => (entry.type === 'tx-confirmed' ? [entry.txid] : []));
    // The set drops repeated txids, so the lists are equal only if no payment was announced twice,
    // even after its block was replaced.
    expect(told).toEqual([...new Set(told)]);
  },
);
