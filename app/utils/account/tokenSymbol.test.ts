import { expect, test } from 'vitest';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { toWalletTransaction } from '../transaction/toWalletTransaction.ts';
import { getTxHeading } from '../transaction/txHeading.ts';

const token = (symbol: string, address: string) => ({ type: 'ERC20', symbol, address, decimals: 0 });
const account = createAccount({
  networkType: 'ethereum',
  symbol: 'eth',
  misc: { nonce: '0' },
  tokens: [token('usdt', '0xdAC17F958D2e'), token('dai', '0x6B175474E890')],
});

test.each([
  ['DAI', '0x6b175474e890', 'DAI'],
  ['NEW', '0xbad0bad0bad0', 'NEW'],
  ['ETH', '0xbad0bad0bad0', 'ETH (0xbad0ba…)'],
  ['USDT', '0xbad0bad0bad0', 'USDT (0xbad0ba…)'],
  ['USDТ', '0xbad0bad0bad0', 'USDТ (0xbad0ba…)'],
])('a transfer of %s of %s is headed %s', (symbol, address, shown) => {
  const transfer = {
    ...token(symbol, address),
    type: 'recv' as const,
    amount: '25',
    from: '0xA',
    to: 'xpub',
  };
  const transaction = toWalletTransaction(
    { ...createTransaction(), type: 'recv', tokens: [transfer] },
    account,
  );
  expect(getTxHeading(transaction, false)).toMatchObject({ values: { symbol: shown } });
});
