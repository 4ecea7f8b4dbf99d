import { expect, test } from 'vitest';
import type { AccountType } from '../../tables/NETWORKS.ts';
import { createAccount } from '../../testing/records.ts';
import { getAccountTypes } from './accountType.ts';
import { getNextAccount } from './getNextAccount.ts';

test.each<[AccountType, empty: number[], index: number | undefined, refusal: string | undefined]>([
  ['normal', [1], 1, undefined],
  ['normal', [1, 2], 2, 'MODAL_ADD_ACCOUNT_PREVIOUS_EMPTY'],
  ['normal', [0], 0, 'MODAL_ADD_ACCOUNT_PREVIOUS_EMPTY'],
  ['legacy', [0], 0, undefined],
  ['normal', [9], 9, undefined],
  ['normal', [10], 10, 'MODAL_ADD_ACCOUNT_LIMIT_EXCEEDED'],
  ['taproot', [], undefined, undefined],
])('%s with the empty accounts %j offers %s, refused by %s', (accountType, empty, index, refusal) => {
  const accounts = [
    ...empty.map((index) => createAccount({ accountType, index, empty: true })),
    createAccount({ accountType, index: 5, empty: true, deviceState: 'another wallet' }),
    createAccount({ accountType: 'segwit', empty: true }),
  ];
  const network = getAccountTypes('btc').find((entry) => (entry.accountType ?? 'normal') === accountType)!;
  const next = getNextAccount(accounts, 'wallet@A:1', network);
  expect([next?.account.index, next?.refusal]).toEqual([index, refusal]);
});
