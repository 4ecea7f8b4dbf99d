/*
 * Runs the whole dashboard in a browser against a prepared store. The helper show builds the state
 * from one shown account, its balance history, prices, a discovery and a device, and each test
 * overrides just the parts it is about. Tests then find elements by their data-test ids, and check
 * texts, the store's state or the calls it recorded. Requests for news posts are answered locally
 * before each test.
 */
import { getUnixTime, startOfDay, subDays } from 'date-fns';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { setSelectedRange } from '../../actions/wallet/graphActions.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { createState } from '../../testing/createState.ts';
import { createAccount, createFeatures } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { showAccount } from '../../testing/showAccount.ts';
import { getPresetRange } from '../../utils/graph/graphRanges.ts';
import { DashboardPage } from './DashboardPage.tsx';

/**
 * Together with the rate below this gives the total that several tests expect: 1.5 × 1000 =
 * $1,500.00.
 */
const account = createAccount({ formattedBalance: '1.5' });
const rates = { usd: 1000 };
/**
 * One day of balance history, dated to the start of the day that lies the given number of days
 * back. Amounts are in coins, and balance is what is left after that day.
 */
const day = (ago: number, received: string, sent: string, balance: string) => ({
  time: getUnixTime(startOfDay(subDays(new Date(), ago))),
  txs: 1,
  received,
  sent,
  balance,
  rates,
});
/**
 * The locator from find is retried by expect.element until it matches. The number from count is
 * read at once, so a test that expects 0 first waits for something else to appear, or polls.
 */
const find = (id: string) => page.elementLocator(document.body).getByTestId(id);
const count = (id: string) => document.querySelectorAll(`[data-test="${id}"]`).length;

// A single post is too few for the news.
const post = { title: 'One', description: '', link: 'https://blog.vexlon.example', thumbnail: '' };
beforeEach(() => {
  // Taken before the spy is installed; a lookup of window.fetch inside the mock would find the
  // mock itself and never end.
  const ownFetch = window.fetch;
  const spy = vi
    .spyOn(window, 'fetch')
    .mockImplementation(async (url) =>
      String(url).includes('/posts') ? Response.json([post]) : ownFetch(url),
    );
  // Vitest runs a function returned from beforeEach after the test, so the real fetch is back
  // before the next one.
  return () => spy.mockRestore();
});

/**
 * Each option has a default, and so has the whole argument, so show() alone gives a loaded wallet
 * with prices. The casts widen the empty defaults to the types that tests may pass.
 */
const show = ({
  discovery = {} as Partial<DiscoveryRecord>,
  shown = account,
  error = false,
  /** Other accounts, whose history couldn't be loaded. */
  failed = [] as Account[],
  device = {} as Partial<AppDevice>,
  prices = rates as Record<string, number>,
} = {}) => {
  // The two days add up to the account's balance: 1 at first, then 1 + 0.75 − 0.25 = 1.5. A failed
  // history has no days at all.
  const data = error ? [] : [day(100, '1', '0', '1'), day(0, '0.75', '0.25', '1.5')];
  // Only btc has an entry among the rates, so another coin starts out as one whose price hasn't
  // arrived. Each failed account gets a graph entry of its own with an error and no data.
  const state = createState(
    showAccount(shown, {
      device,
      others: failed,
      wallet: {
        fiat: { coins: [{ symbol: 'btc', current: { symbol: 'btc', ts: Date.now(), rates: prices } }] },
        graph: {
          data: [
            { account, data, isLoading: false, error },
            ...failed.map((account) => ({ account, data: [], isLoading: false, error: true })),
          ],
        },
      },
    }),
  );
  // Merged over the first discovery record after the state is built, so a test names only the
  // fields it changes and the rest stays consistent with the shown account.
  const wallet = { ...state.wallet, discovery: [{ ...state.wallet.discovery[0]!, ...discovery }] };
  return renderScreen(<DashboardPage />, { ...state, wallet }, { size: [1020, 900] });
};

test('ranges, the date picker, the tooltip and the log scale change the graph', async () => {
  const { picture } = await show();
  await expect.element(find('@dashboard/total')).toHaveTextContent('$1,500.00');
  await find('@graph/range/month').click();
  await find('@graph/range/week').click();
  // Eight, not seven: the days at both ends of the week have a point.
  await expect.poll(() => count('@graph/point')).toBe(8);
  (find('@graph/plot').element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowLeft}');
  // These are today's amounts at the rate of 1000: 0.75 received makes $750.00, and 0.25 sent
  // makes $250.00.
  await expect.element(find('@graph/tooltip')).toHaveTextContent(/Received\+\$750\.00Sent–\$250\.00/);

  await find('@graph/range/range').click();
  await page.getByRole('textbox').first().fill('Jan 1, 2021');
  await page.getByRole('textbox').last().fill('Jan 20, 2021');
  await userEvent.keyboard('{Enter}');
  await picture('dashboard-picker');
  await page.getByRole('button', { name: 'Confirm' }).click();
  // January 1 to January 20, with both ends counted, is 20 days.
  await expect.poll(() => count('@graph/point')).toBe(20);

  await find('@graph/range/all').click();
  await page.getByRole('button', { name: 'Show as a table' }).click();
  await find('@graph/menu').click();
  await find('select-bar/log').click();
  // The worth reaches $1,500, and the next power of ten above it is $10,000, which tops the
  // logarithmic axis.
  await expect.element(find('@graph/y-tick').last()).toHaveTextContent('$10,000');
  await picture('dashboard-log');
  await page.getByText('Hide graph').click();
  await expect.element(find('@dashboard/graph')).not.toBeInTheDocument();
  // The menu has to outlast the graph, as it holds the entry that brings the graph back.
  await expect.element(find('@graph/menu')).toBeVisible();
  expect(count('@dashboard/news/post/0')).toBe(0);
});

test('the total waits for the first prices, and says what it leaves out', async () => {
  const ether = createAccount({ symbol: 'eth', formattedBalance: '3' });
  const { store, picture } = await show({ failed: [ether] });
  // Waiting for the coin's row proves that the page has rendered; otherwise the count of 0 below
  // could pass merely because nothing was there yet.
  await expect.element(find('@dashboard/asset/eth')).toBeVisible();
  expect(count('@dashboard/total')).toBe(0);
  const ticker = { symbol: 'eth' };
  // An answer without any price still ends the waiting. The total then covers the 1.5 btc alone,
  // and the icon beside it tells that the 3 eth are left out.
  store.dispatch({ type: '@rate/update', ticker, payload: { ...ticker, ts: 0, rates: {} } });
  await expect.element(find('@dashboard/total')).toHaveTextContent('$1,500.00');
  await expect
    .poll(() => find('@dashboard/total').element().nextElementSibling?.querySelector('svg'))
    .toBeTruthy();
  await picture('dashboard-unpriced');
});

test('a wallet of which nothing has a price says so in the place of its worth', async () => {
  // Here btc does have a rates entry, but an empty one, so the total isn't waiting: there is
  // nothing to reckon with.
  const { picture } = await show({ prices: {} });
  await expect.element(find('@dashboard/graph')).toBeVisible();
  await expect.element(page.getByText('No price available').first()).toBeVisible();
  expect(count('@dashboard/total')).toBe(0);
  await picture('dashboard-no-price');
});

test('a range chosen before midnight moves on to today', async () => {
  const { store } = await show();
  // Stores the day range as it was reckoned yesterday. The poll passes once the store holds the
  // range reckoned from now.
  await store.dispatch(setSelectedRange(getPresetRange('day', subDays(new Date(), 1))));
  await expect.poll(() => store.getState().wallet.graph.selectedRange).toEqual(getPresetRange('day'));
});

test('while accounts are searched, placeholders show and the security steps wait', async () => {
  const { picture } = await show({ discovery: { status: DiscoveryStatus.RUNNING } });
  await expect.element(find('@dashboard/loading')).toBeVisible();
  await expect.element(find('@dashboard/asset-skeleton')).toBeVisible();
  expect(count('@dashboard/total')).toBe(0);
  await expect.element(find('@dashboard/security-card/discreet/button')).toBeDisabled();
  await picture('dashboard-loading');
});

test('an empty wallet offers to receive, and counts the security steps that are taken', async () => {
  const { picture } = await show({ shown: createAccount({ empty: true }) });
  await expect.element(find('@dashboard/wallet-ready')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Receive' })).toBeVisible();
  // Neither count can be negative, so a sum of 0 means that both the menu and the range buttons
  // are absent.
  expect(count('@graph/menu') + count('@graph/range/all')).toBe(0);
  await picture('dashboard-empty');
  await expect.element(page.getByText('Security (1 of 4)')).toBeVisible();
  // Turning on discreet mode is one of the four steps, so the count goes from 1 to 2.
  await find('@dashboard/security-card/discreet/button').click();
  await expect.element(page.getByText('Security (2 of 4)')).toBeVisible();
});

test('a wallet whose backup failed isn’t called ready', async () => {
  const device = { features: createFeatures({ unfinished_backup: true }) };
  const { picture, store } = await show({ shown: createAccount({ empty: true }), device });
  await expect.element(find('@dashboard/backup-failed')).toHaveTextContent("Don't send any coins");
  expect(count('@dashboard/wallet-ready')).toBe(0);
  await picture('dashboard-backup-failed');
  await find('@dashboard/security-card/backup-failed/button').click();
  await expect.poll(() => store.getState().router.app).toBe('settings');
});

test('what a device leaves out until its PIN is entered counts as neither done nor missing', async () => {
  // Null stands for not known here, unlike false. The backup and hidden wallet steps are shown but
  // can't be started.
  const unknown = { needs_backup: null, passphrase_protection: null };
  await show({ device: { features: createFeatures({ unlocked: false, ...unknown }) } });
  await expect.element(find('@dashboard/security-card/backup/button')).toBeDisabled();
  await expect.element(find('@dashboard/security-card/hidden-wallet/button')).toBeDisabled();
  expect(count('@dashboard/security-card/seed-link/button')).toBe(0);
});

test('a failed discovery names each coin once and shows no balance for it', async () => {
  // Two accounts of the same coin fail with different errors. The pattern below wants Retry right
  // after the first error, so a second line for Bitcoin would break the match.
  const failed = [1, 2].map(
    (index) => ({ symbol: 'btc', accountType: 'normal', index, error: `No answer ${index}` }) as const,
  );
  const { picture } = await show({ discovery: { failed } });
  await expect.element(find('@exception/discovery-failed')).toHaveTextContent(/Bitcoin: No answer 1Retry/);
  await expect.element(find('@dashboard/asset/btc')).toHaveTextContent("Couldn't be loaded");
  await picture('dashboard-failed');
});

test('an absent wallet that was never searched to its end shows what was found, and isn’t called complete', async () => {
  // The discovery covers doge as well, for which no account is there. As the found account has
  // funds, the notice stands in the card beside total and graph, instead of taking the graph's
  // place.
  const { picture } = await show({ device: { connected: false }, discovery: { networks: ['btc', 'doge'] } });
  await expect.element(find('@dashboard/accounts-missing')).toHaveTextContent('Connect your Vexlon');
  await expect.element(find('@dashboard/total')).toHaveTextContent('$1,500.00');
  await expect.element(find('@dashboard/graph')).toBeVisible();
  await picture('dashboard-missing');
});

test('an absent wallet in which nothing was found yet isn’t called ready', async () => {
  await show({
    shown: createAccount({ empty: true }),
    device: { connected: false },
    discovery: { networks: ['btc', 'doge'] },
  });
  // The id differs from that in the test before: without funds the same condition fills the body
  // as an exception.
  await expect.element(find('@exception/accounts-missing')).toHaveTextContent('Connect your Vexlon');
});

test('XRP alone has no graph, and none to ask for again', async () => {
  const shown = createAccount({
    symbol: 'xrp',
    networkType: 'ripple',
    formattedBalance: '20',
  } as Partial<Account>);
  // The history is marked as failed too, so that a Retry button would show up if a graph were
  // attempted for this wallet.
  const { picture } = await show({ shown, error: true });
  await expect.element(find('@dashboard/asset/xrp')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Retry' })).not.toBeInTheDocument();
  expect(count('@graph/menu') + count('@graph/range/all')).toBe(0);
  await picture('dashboard-xrp');
});

test('a history that could not be loaded can be asked for again', async () => {
  const { store } = await show({ error: true });
  await page.getByRole('button', { name: 'Retry' }).click();
  expect(store.calls.map(({ method }) => method)).toContain('blockchainGetAccountBalanceHistory');
});

test('a graph tells how many accounts it lacks, and asks for them alone again', async () => {
  // Distinct descriptors tell the two accounts apart, both on the page and in the recorded calls.
  const failed = ['first', 'second'].map((descriptor) => createAccount({ descriptor }));
  const { store, picture } = await show({ failed });
  await expect.element(find('@dashboard/graph')).toHaveTextContent('Could not retrieve data for 2 accounts');
  await picture('dashboard-partial');
  await page.getByRole('button', { name: 'Retry' }).click();
  const loads = store.calls.filter(({ method }) => method === 'blockchainGetAccountBalanceHistory');
  // The exact list also proves that the account whose history is loaded isn't requested again.
  expect(loads.map(({ params }) => (params as { descriptor: string }).descriptor)).toEqual([
    'first',
    'second',
  ]);
});
