/*
 * Runs the whole transactions page in a real browser against a test store, and checks what a user
 * can read, reach and load. Most tests go through `show`, which puts an account and its
 * transactions into the store; the one about a missing list renders the page itself, to control
 * when answers come. Tests of loading either look at the calls, toasts and files that the store
 * has recorded or dispatch the actions that a backend would cause. Several also take a picture of
 * the result.
 */
import type { Response } from '@orvel/connect';
import { getUnixTime, startOfToday } from 'date-fns';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { createDeferred } from '../../state/createDeferred.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { GraphData } from '../../state/wallet/GraphState.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { failure, success } from '../../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { showAccount } from '../../testing/showAccount.ts';
import { TransactionsPage } from './TransactionsPage.tsx';

const ADDRESS = 'bc1qsj4pdh05f6m79ggmw2patp4t00ynwq0mnz2847';
/**
 * Builds one target of a transaction. `n` is its index, so targets of the same transaction need
 * different ones.
 */
const pay = (amount: string, n = 0) => ({ n, isAddress: true, addresses: [ADDRESS], amount });
const token = {
  type: 'recv',
  symbol: 'DAI',
  address: '0xC',
  decimals: 18,
  amount: '412.5',
  from: '0xA',
  to: '0xB',
} as const;

/**
 * Renders the page for one account. The transactions get the ids tx0, tx1 and so on in the order
 * given, and a rate of $40,000 a coin, unless their own fields say otherwise.
 */
const show = (
  fields: Partial<WalletTransaction>[],
  fieldsOfAccount: Partial<Account> = {},
  discreetMode = false,
  history: Partial<GraphData> = {},
) => {
  // The history's total is the number of transactions passed, so nothing is left to load. A test
  // that wants unloaded pages overrides it with a larger one.
  const account = createAccount({ history: { total: fields.length }, ...fieldsOfAccount });
  const transactions = fields.map((own, index) =>
    createTransaction({ txid: `tx${index}`, rates: { usd: 40_000 }, ...own }),
  );
  return renderScreen(
    <div style={{ minHeight: '100vh', padding: 16, background: 'var(--BG_GREY)' }}>
      <TransactionsPage />
    </div>,
    showAccount(account, {
      transactions,
      wallet: {
        settings: { discreetMode },
        graph: { data: [{ account, data: [], isLoading: false, error: false, ...history }] },
      },
    }),
    { size: [820, 900] },
  );
};

/**
 * One string for each row, with line breaks and runs of spaces made into single spaces, so that
 * the layout doesn't matter to the comparison.
 */
const getRows = () =>
  // biome-ignore lint/performance/useDomNodeTextContent: the text as it is drawn, with its gaps and capitals
  [...document.querySelectorAll('article')].map(({ innerText }) => innerText.replace(/\s+/g, ' '));

/**
 * One of each kind, in the order in which the rows are expected. The first is still pending, with
 * a block height of 0, and has what a fee bump needs.
 */
const KINDS: Partial<WalletTransaction>[] = [
  {
    type: 'sent',
    blockHeight: 0,
    targets: [pay('0.3')],
    rbfParams: { txid: '', utxo: [], outputs: [], feeRate: '1', baseFee: 1 },
  },
  { type: 'recv', targets: [pay('1')] },
  { type: 'sent', amount: '0.3', targets: [pay('0.1'), pay('0.2', 1)] },
  { type: 'self', amount: '0.0001', targets: [{ ...pay('5'), isAccountTarget: true }] },
  { type: 'failed', targets: [pay('2')] },
  { type: 'unknown' },
  // On another day, which has no worth.
  { type: 'recv', amount: '0', tokens: [token], blockTime: 1_500_000_000 },
];

test('each kind of transaction says what it did to the balance', async () => {
  const { picture } = await show(KINDS);
  // Times of day are cut out and the long address is shortened to "@", which leaves only text that
  // is the same on every run.
  await expect
    .poll(() => getRows().map((row) => row.replace(/ \d\d:\d\d/, '').replaceAll(ADDRESS, '@')))
    .toEqual([
      'Sending BTC – 0.3 BTC @ Add label $12,000.00 Fee – 0.0001 BTC $4.00 Bump fee',
      'Received BTC + 1 BTC @ Add label $40,000.00',
      'Sent BTC @ Add label – 0.1 BTC $4,000.00 @ Add label – 0.2 BTC $8,000.00 Fee – 0.0001 BTC $4.00',
      'Sent BTC to myself – 0.0001 BTC Sent to myself Add label $4.00 Fee – 0.0001 BTC $4.00',
      'Failed transaction Fee – 0.0001 BTC $4.00',
      'Unknown transaction',
      'Received DAI + 412.5 DAI 0xB',
    ]);
  // The day comes to 0.6997 BTC: 1 received, less 0.3 sent and three fees of 0.0001 for the sent,
  // self and failed rows. At $40,000 that is $27,988. The pending payment is not part of it.
  await expect.element(page.getByText('+$27,988.00')).toBeVisible();

  // The day's sum in coins comes with the pointer, and with the keyboard too.
  await page.getByText('All transactions').click();
  // The click on the heading has given the keyboard its starting point, without showing the sum in
  // coins.
  await expect.element(page.getByText('+0.6997')).not.toBeVisible();
  // The sum is the sixth stop after the heading. A new control between them changes this number.
  for (let stops = 6; stops--; ) await userEvent.tab();
  await expect.element(page.getByText('+0.6997')).toBeVisible();
  await picture('transaction-kinds');
});

test("tokens that an account's own code pays are not sent to itself", async () => {
  // The type says "self" but no coins move, so the row has to take its wording and receiver from
  // the token.
  await show([{ type: 'self', amount: '0', fee: '0', targets: [], tokens: [{ ...token, type: 'sent' }] }]);
  await expect.poll(getRows).toEqual([expect.stringMatching(/^Sent DAI – 412.5 DAI .*0xB$/)]);
});

test("a stranger's transfer out of the account names no receiver but the user's own accounts", async () => {
  // Two transfers that differ only in the receiver: an address that isn't the user's, and the
  // account's own descriptor.
  const [lookAlike, own] = ['0xB0b', '0xOwn'].map((to) => ({ ...token, type: 'sent' as const, to }));
  const { picture } = await show(
    [
      { type: 'recv', amount: '0', tokens: [lookAlike!] },
      { type: 'recv', amount: '0', tokens: [own!] },
      { type: 'sent', amount: '0', fee: '0', tokens: [lookAlike!] },
    ],
    { descriptor: '0xOwn' },
  );
  // The first two are of type "recv", so the account didn't send them itself: the foreign address
  // is left out, and the own one appears as the account's name. The third was sent by the user and
  // does name its receiver.
  await expect
    .poll(() => getRows().map((row) => row.replace(/ \d\d:\d\d/, '')))
    .toEqual(['Sent DAI – 412.5 DAI', 'Sent DAI – 412.5 DAI Bitcoin #1', 'Sent DAI – 412.5 DAI 0xB0b']);
  await picture('transactions-foreign-transfer');
});

test('discreet mode leaves no amount and no address readable', async () => {
  const { picture } = await show(KINDS, {}, true);
  // Parks the pointer on the heading, so that no amount is drawn as if hovered.
  await page.getByText('All transactions').hover();
  // A blur on a parent covers its children without showing up in their own style, so the search
  // climbs to the root.
  const isBlurred = (element: Element | null): boolean =>
    !!element && (getComputedStyle(element).filter.includes('blur') || isBlurred(element.parentElement));
  // Takes only spans without child elements, so that a text is judged once and where it stands.
  // The pattern catches decimals, dollar signs, the beginnings of both kinds of address, and bare
  // whole numbers such as a count.
  const readable = [...document.querySelectorAll('section span')].filter(
    (span) => !span.children.length && /\d\.\d|\$|bc1|0x|^\d+$/.test(span.textContent) && !isBlurred(span),
  );
  expect(readable.map(({ textContent }) => textContent)).toEqual([]);
  await picture('transactions-discreet');
});

test('the graph of a single day has a line for its balance', async () => {
  const { picture } = await show([{}], {}, false, {
    data: [{ time: getUnixTime(startOfToday()), txs: 1, received: '1', sent: '0', balance: '1.5' }],
  });
  await page.getByTestId('@graph/range/day').click();
  // A single point would make a line of no width, so a wide one proves that the balance is drawn
  // across the day.
  const getWidth = () => document.querySelector('polyline')?.getBoundingClientRect().width;
  await expect.poll(getWidth).toBeGreaterThan(500);
  await picture('transactions-graph-day');
});

test('many receivers are shown twenty at a time', async () => {
  await show([{ targets: Array.from({ length: 25 }, (_, n) => pay('1', n)) }]);
  // Three of the 25 are listed at first, which leaves 22. The first click adds twenty, making 23,
  // the second adds the last two, and the third goes back to three.
  for (const [name, count] of [
    ['Show more (22)', 23],
    ['Show more (2)', 25],
    ['Show less', 3],
  ] as const) {
    await page.getByRole('button', { name }).click();
    expect(page.getByRole('listitem').all()).toHaveLength(count);
  }
});

test('pages count behind the pending rows, and follow the search', async () => {
  // Amounts run from 1 to 30, so that a search by amount can tell the rows apart.
  const confirmed = Array.from({ length: 30 }, (_, index) => ({ targets: [pay(`${index + 1}`)] }));
  await show([{ blockHeight: 0 }, ...confirmed], { history: { total: 30 } });
  // The pending row comes on top of a full page of 25. Were it counted among them, the first page
  // would have 25 rows and the second 6.
  await expect.poll(getRows).toHaveLength(26);
  await page.getByRole('button', { name: 'Older' }).click();
  await expect.poll(getRows).toHaveLength(5);

  // The shortcut moves the focus to the search field, and the rest is typed there while page 2 is
  // open. The matches have to appear from their first page.
  await userEvent.keyboard('{Control>}f{/Control}> 28');
  await expect.poll(getRows).toHaveLength(3);
  await expect.element(page.getByTestId('@transactions/pagination')).not.toBeInTheDocument();
  // Typed on to the end of the query, which makes it "> 280", more than any amount here.
  await userEvent.keyboard('0');
  await expect.element(page.getByText('No transactions match your search')).toBeVisible();
});

test('a page is filled again when a new transaction pushes a row on to it that was not loaded', async () => {
  // Three pages of 25, of which only the first is loaded.
  const { store } = await show(Array(25).fill({}), { history: { total: 75 } });
  const account = store.getState().wallet.accounts[0]!;
  const transactions = Array.from({ length: 25 }, (_, i) => createTransaction({ txid: `old${i}` }));
  // Page 3 is put in directly, which leaves page 2 as a hole in the list.
  store.dispatch({ type: '@transaction/add', account, transactions, page: 3 });
  await page.getByRole('button', { name: '3', exact: true }).click();
  await expect.element(page.getByTestId('@transaction/old0')).toBeInTheDocument();

  // The new row moves all others down by one. The last row of page 2, which was never loaded, is
  // now the first of page 3.
  store.dispatch({ type: '@transaction/add', account, transactions: [createTransaction({ txid: 'new' })] });
  // The new total is what makes the list fill its page.
  store.dispatch({ type: '@account/update', payload: { ...account, history: { total: 76 } } });
  // Exactly one call has to be there, so this also shows that opening page 3, which was already
  // loaded, requested nothing.
  await expect
    .poll(() => store.calls.filter(({ method }) => method === 'getAccountInfo'))
    .toMatchObject([{ params: { page: 3 } }]);
});

test('a page that was opened in an outage is loaded when the server is back', async () => {
  const { store } = await show(Array(25).fill({}), { history: { total: 75 } });
  const coin = { shortcut: 'BTC' } as never;
  store.dispatch({ type: 'blockchain-error', payload: { coin, error: 'Websocket closed' } });
  // Counts requests for page 3 alone, since other calls may happen along the way.
  const getLoads = () =>
    store.calls.filter(({ params }) => (params as { page?: number } | undefined)?.page === 3).length;
  await page.getByRole('button', { name: '3', exact: true }).click();
  // The click itself asks once, in spite of the outage. The second request can then only come from
  // the connection's return.
  await expect.poll(getLoads).toBe(1);
  store.dispatch({
    type: 'blockchain-connect',
    payload: { coin, url: '', blockHash: '', blockHeight: 700_010, version: '' } as never,
  });
  await expect.poll(getLoads).toBe(2);
});

test('a history that fails to load is said to, by the search and by the export', async () => {
  // One transaction of 100 is loaded, so both the search and the export have to ask for the rest.
  const { store } = await show([{}], { history: { total: 100 } });
  await page.getByRole('textbox').fill('tx');
  await page.getByTestId('@wallet/accounts/export-transactions/dropdown').click();
  await page.getByText('Export as CSV').click();
  await expect
    .poll(() => store.toasts.map(({ entry }) => entry))
    .toMatchObject([
      { error: expect.stringContaining('may miss some') },
      { error: 'The export failed. Please try again.' },
    ]);
  // A failed export must not leave a partial file behind.
  expect(store.files).toEqual([]);
});

test('an empty account introduces its type once, and leads to its first payment', async () => {
  const { store, picture } = await show([], { empty: true });
  await picture('account-empty');
  await page.getByTestId('@accounts/empty-account/default-native-account/close').click();
  await expect.element(page.getByText('Why SegWit is a good choice')).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'Receive BTC' }).click();
  expect(store.getState().router.route?.name).toBe('wallet-receive');
});

test('a list that is missing is loaded, and only when that fails the page points to the explorer', async () => {
  // One unconfirmed transaction is announced but none is stored, which is what makes the list
  // count as missing.
  const account = createAccount({ history: { total: 0, unconfirmed: 1 } });
  // Each opening of the page gets its own answer, and the test decides when it arrives. This holds
  // the page in its loading state for as long as the checks need.
  const answers = [createDeferred<Response<unknown>>(), createDeferred<Response<unknown>>()];
  let asked = 0;
  const open = () =>
    renderScreen(<TransactionsPage />, showAccount(account), {
      answers: { getAccountInfo: () => answers[asked++]!.promise },
    });
  const explorer = page.getByRole('link', { name: 'Open in block explorer' });

  const { unmount } = await open();
  await expect.element(page.getByText('All transactions')).toBeVisible();
  // While the answer is open, the page must not yet say that the list can't be had.
  await expect.element(explorer).not.toBeInTheDocument();
  answers[0]!.resolve(failure('Too slow'));
  await expect.element(explorer).toBeVisible();
  await unmount();

  // A failure isn't final: opening the page again sends a new request, which takes the second
  // answer.
  await open();
  const transactions = [createTransaction({ txid: 'new', blockHeight: -1 })];
  answers[1]!.resolve(success({ ...account, history: { ...account.history, transactions } }));
  await expect.element(page.getByTestId('@transaction/new')).toBeInTheDocument();
});
