/*
 * Checks the accounts menu in a real browser: which entries are visible at first, under a search
 * and under a coin filter, and how the menu behaves with a failed account, an absent device and a
 * small window. Most tests share one state of several accounts and compare the visible entries in
 * order. Polling lets the store and the rendering settle before each comparison.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { DiscoveryStatus } from '../../../tables/ACTION_TYPES.ts';
import { createAccount } from '../../../testing/records.ts';
import { renderScreen } from '../../../testing/renderScreen.tsx';
import { showAccount } from '../../../testing/showAccount.ts';
import { LayoutContext } from '../../common/LayoutContext.ts';
import { AccountsMenu } from './AccountsMenu.tsx';

/**
 * Gives the first account an address to be found by. The capital in it shows that the query
 * 'bc1qused' matches regardless of case.
 */
const used = [{ address: 'bc1qUsed', path: '', transfers: 1, balance: '0', sent: '0', received: '0' }];
/**
 * Two accounts get these fields, yet the list shows only the XRP one, at index 0, and leaves out
 * the Bitcoin one at index 1.
 */
const hidden = { empty: true, visible: false };
const first = createAccount({ addresses: { used, unused: [], change: [] } });
/**
 * The last account belongs to another device state and must not turn up in any list. The legacy
 * one has a balance of '5', which opens its group.
 */
const state = showAccount(first, {
  others: [
    createAccount({
      descriptor: 'r',
      symbol: 'xrp',
      networkType: 'ripple',
      misc: { sequence: 0, reserve: '0' },
      marker: undefined,
      ...hidden,
    }),
    createAccount({ descriptor: 'next', index: 1, ...hidden }),
    createAccount({
      descriptor: 'old',
      accountType: 'legacy',
      availableBalance: '5',
      metadata: { ...first.metadata, accountLabel: 'Pension' },
    }),
    createAccount({ descriptor: 'new', accountType: 'taproot' }),
    createAccount({ descriptor: 'foreign', index: 2, deviceState: 'hidden@A:2' }),
  ],
});

/**
 * Each entry's main button carries aria-current, whether true or false. The visibility check drops
 * entries that are in the document but folded away.
 */
const listed = () =>
  [...document.querySelectorAll<HTMLElement>('button[aria-current]')]
    .filter((entry) => entry.checkVisibility())
    .map(({ dataset }) => dataset.test!.replace('@account-menu/', ''));

test('a group starts open when there is money in it, and a search looks into all', async () => {
  await renderScreen(<AccountsMenu />, state);
  await expect.poll(listed).toEqual(['btc/normal/0', 'xrp/normal/0', 'btc/legacy/0']);

  // The queries match, in turn, an account type, a coin's name, a label with a stray space and
  // other case, and a whole address. The beginning of an address finds nothing.
  for (const [query, found] of [
    ['tap', ['btc/taproot/0']],
    ['rip', ['xrp/normal/0']],
    [' ENSI', ['btc/legacy/0']],
    ['bc1qused', ['btc/normal/0']],
    ['bc1q', []],
  ] as const) {
    await page.getByTestId('@account-menu/search-input').fill(query);
    await expect.poll(listed).toEqual(found);
  }
  await expect.element(page.getByText('No results')).toBeVisible();

  await page.getByRole('button', { name: 'Clear' }).click();
  // An exact name is needed because an entry showing an XRP balance can have the same letters in
  // its name.
  await page.getByRole('button', { name: 'XRP', exact: true }).click();
  await expect.poll(listed).toEqual(['xrp/normal/0']);
});

test('a failed account is listed, and none can be added until discovery has stopped', async () => {
  const { store } = await renderScreen(<AccountsMenu />, state);
  // No Litecoin account is in the state, so the entry can come only from this failure.
  const failed = [{ symbol: 'ltc', index: 0, accountType: 'normal', error: 'No backend' } as const];
  // STOPPING is the last status that still counts as running, which makes it the edge case for the
  // disabled button.
  const payload = { deviceState: first.deviceState, status: DiscoveryStatus.STOPPING, failed };
  await store.dispatch({ type: '@discovery/update', payload });
  await expect.poll(listed).toContain('ltc/normal/0');
  await expect.element(page.getByRole('button', { name: 'Add account' })).toBeDisabled();
});

test.each([
  [true, 0],
  [false, 1],
])(
  'a list that a search has still to complete says so while its device is away (connected: %s)',
  async (connected, notes) => {
    const { picture } = await renderScreen(<AccountsMenu />, showAccount(first, { device: { connected } }));
    await expect.poll(listed).toEqual(['btc/normal/0']);
    // elements() doesn't wait, so the poll above first makes sure that the menu has rendered.
    expect(page.getByText("Orvel hasn't found all accounts").elements()).toHaveLength(notes);
    await picture(`accounts-menu-${connected ? 'complete' : 'missing'}`);
  },
);

test('in a small window the menu drops down, and closes with the choice', async () => {
  // The context value alone picks the inline menu. The window's size only gives the picture its
  // room.
  const menu = (
    <LayoutContext value={{ isMenuInline: true }}>
      <AccountsMenu />
    </LayoutContext>
  );
  const { store, picture } = await renderScreen(menu, state, { size: [700, 600] });
  await page.getByRole('button', { name: 'My accounts' }).click();
  await picture('accounts-menu-inline');
  await page.getByTestId('@account-menu/btc/legacy/0').click();
  // The choice unmounts the panel, so no entry is left to list.
  await expect.poll(listed).toEqual([]);
  expect(store.getState().router.params).toEqual({ symbol: 'btc', accountIndex: 0, accountType: 'legacy' });
});
