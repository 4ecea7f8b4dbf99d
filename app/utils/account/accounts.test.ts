import type { AccountInfo } from '@orvel/connect';
import { expect, test } from 'vitest';
import { createAccount } from '../../testing/records.ts';
import { formatTokens } from './formatTokens.ts';
import { getFailedAccounts } from './getFailedAccounts.ts';
import { getTotalFiatBalance } from './getTotalFiatBalance.ts';
import { isAccountOutdated } from './isAccountOutdated.ts';
import { sortAccounts } from './sortAccounts.ts';

test('accounts stand in the order of the networks, then of their index', () => {
  const accounts = [
    createAccount({ symbol: 'ltc' }),
    createAccount({ accountType: 'taproot' }),
    createAccount({ index: 1 }),
    createAccount(),
  ];
  expect(sortAccounts(accounts).map((a) => `${a.symbol} ${a.accountType} ${a.index}`)).toEqual([
    'btc normal 0',
    'btc normal 1',
    'btc taproot 0',
    'ltc normal 0',
  ]);
});

test('the total counts tokens by their contract, and says when something has no rate', () => {
  const token = { type: 'ERC20', address: '0xA', symbol: 'eth', name: 'Fake', balance: '10', decimals: 18 };
  const accounts = [
    createAccount({ symbol: 'eth', formattedBalance: '0.1', tokens: [token, { ...token, address: '0xB' }] }),
    createAccount({ symbol: 'btc', formattedBalance: '5' }),
  ];
  const rates = (usd: number) => ({ symbol: 'eth', ts: 0, rates: { usd } });
  const coins = [
    { symbol: 'eth', mainNetworkSymbol: 'eth', tokenAddress: '0xA', current: rates(0.5) },
    { symbol: 'eth', current: rates(3000) },
  ];
  const sum = (held: typeof accounts) => {
    const { total, isPartial } = getTotalFiatBalance(held, 'usd', coins);
    return [total?.toFixed(), isPartial];
  };
  expect(sum(accounts)).toEqual(['305', true]);
  const test = createAccount({ symbol: 'test', formattedBalance: '5' });
  expect(sum([createAccount({ symbol: 'eth', formattedBalance: '0.1', tokens: [token] }), test])).toEqual([
    '305',
    false,
  ]);
  expect(sum([accounts[1]!])).toEqual([undefined, true]);
  expect(sum([createAccount({ formattedBalance: '0' }), test])).toEqual(['0', false]);
});

test('only tokens with a name, a symbol and a balance are shown', () => {
  const token = {
    type: 'ERC20',
    address: '0xA',
    symbol: 'DAI',
    name: 'Dai',
    balance: '1500000',
    decimals: 6,
  };
  expect(formatTokens([token, { ...token, name: undefined }])).toEqual([
    { ...token, symbol: 'dai', balance: '1.5' },
  ]);
});

test.each<[string, Parameters<typeof createAccount>[0], Partial<AccountInfo>, boolean]>([
  ['nothing new', { history: { total: 3 } }, { history: { total: 3, unconfirmed: 0 } }, false],
  ['a new one', { history: { total: 3 } }, { history: { total: 3, unconfirmed: 1 } }, true],
  [
    'a confirmed one',
    { history: { total: 3, unconfirmed: 1 } },
    { history: { total: 4, unconfirmed: 0 } },
    true,
  ],
  [
    'a new reserve',
    { networkType: 'ripple', misc: { sequence: 1, reserve: '20' } },
    { misc: { sequence: 1, reserve: '10' } },
    true,
  ],
  [
    'an account that the ledger has not seen',
    { networkType: 'ripple', misc: { sequence: 0, reserve: '0' } },
    {},
    false,
  ],
  ['a new nonce', { networkType: 'ethereum', misc: { nonce: '1' } }, { misc: { nonce: '2' } }, true],
])('%s', (_, account, fresh, expected) => {
  const info = {
    balance: '0',
    availableBalance: '0',
    history: { total: 0, unconfirmed: 0 },
    ...fresh,
  } as AccountInfo;
  expect(isAccountOutdated(createAccount(account), info)).toBe(expected);
});

test('an account that could not be loaded still has its place', () => {
  const [account] = getFailedAccounts({
    deviceState: 'wallet@A:1',
    failed: [{ index: 2, symbol: 'eth', accountType: 'normal', error: 'No backend' }],
  } as Parameters<typeof getFailedAccounts>[0]);
  expect(account).toMatchObject({ key: 'failed:2:eth:normal', networkType: 'ethereum', failed: true });
});
