/*
 * Keeps the list of known accounts, loaded from storage and then changed by account and metadata
 * actions. Updates find their account by isSameAccount and replace it whole, whereas label changes
 * go by key and touch the metadata alone.
 */
import type { Account } from '../../state/wallet/Account.ts';
import { isSameAccount } from '../../utils/account/accountIdentity.ts';
import { createReducer } from '../createReducer.ts';

/**
 * The payload must be a complete account, since nothing of the old one is merged in. The position
 * in the list is kept.
 */
const replaceAccount = (state: Account[], account: Account) => {
  const index = state.findIndex((known) => isSameAccount(known, account));
  // The check matters because with(-1, account) would overwrite the last account rather than none.
  if (index >= 0) return state.with(index, account);
  const { descriptor, symbol } = account;
  console.warn(`Tried to update account that does not exist: ${descriptor} (symbol: ${symbol})`);
  return state;
};

/**
 * Takes only the metadata from the payload, so other fields of an outdated copy can't overwrite
 * newer ones. An unknown key changes no account.
 */
const replaceLabels = (state: Account[], { key, metadata }: Account) =>
  state.map((account) => (account.key === key ? { ...account, metadata } : account));

export const accounts = createReducer<Account[]>([], {
  '@storage/loaded': (_, { payload }) => payload.wallet.accounts,
  '@account/create': (state, { payload }) => {
    // The transactions have a slice of their own.
    const { transactions: _, ...history } = payload.history;
    return [...state, { ...payload, history }];
  },
  '@account/update': (state, { payload }) => replaceAccount(state, payload),
  '@account/change-visibility': (state, { payload }) => replaceAccount(state, payload),
  '@account/remove': (state, { payload }) =>
    state.filter((account) => !payload.some((removed) => isSameAccount(account, removed))),
  '@metadata/account-loaded': (state, { payload }) => replaceLabels(state, payload),
  '@metadata/account-add': (state, { payload }) => replaceLabels(state, payload),
});
