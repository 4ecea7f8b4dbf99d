import type { AccountInfo, TokenInfo } from '@orvel/connect';
import type { Account, AccountIdentity } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { NetworkSymbol, NetworkType } from '../../tables/NETWORKS.ts';
import { getAccountKey } from '../../utils/account/accountIdentity.ts';
import { findAccount, findTwins } from '../../utils/account/findAccounts.ts';
import { formatTokens } from '../../utils/account/formatTokens.ts';
import { getAccountNetworkFields } from '../../utils/account/getAccountNetworkFields.ts';
import { formatNetworkAmount } from '../../utils/amount/formatNetworkAmount.ts';
import type { BundleItem } from '../../utils/discovery/buildDiscoveryBundle.ts';
import type { ActionOf } from '../AppAction.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/** What a backend has the last word on. */
const getBackendFields = (info: AccountInfo, symbol: NetworkSymbol, networkType: NetworkType) => {
  const { empty, balance, availableBalance } = info;
  return {
    empty,
    balance,
    availableBalance,
    // XRP's reserve can't be spent, but it is the user's.
    formattedBalance: formatNetworkAmount(networkType === 'ripple' ? balance : availableBalance, symbol),
    ...getAccountNetworkFields(info, networkType),
  };
};

/** The listed tokens, with the fresh ones in the place of those of the same contract. */
const mergeTokens = (tokens: readonly TokenInfo[], fresh: readonly TokenInfo[]): TokenInfo[] => [
  ...new Map([...tokens, ...fresh].map((token) => [token.address.toLowerCase(), token])).values(),
];

export const createAccount = (
  deviceState: string,
  { index, path, accountType, coin: symbol, networkType }: BundleItem,
  info: AccountInfo,
): ActionOf<'@account/create'> => ({
  type: '@account/create',
  payload: {
    deviceState,
    index,
    path,
    accountType,
    symbol,
    descriptor: info.descriptor,
    key: getAccountKey(info.descriptor, symbol, deviceState),
    visible: !info.empty || (accountType === 'normal' && index === 0),
    ...getBackendFields(info, symbol, networkType),
    tokens: formatTokens(info.tokens),
    addresses: info.addresses,
    utxo: info.utxo,
    history: info.history,
    metadata: {
      key: info.legacyXpub ?? info.descriptor,
      fileName: '',
      aesKey: '',
      outputLabels: {},
      addressLabels: {},
    },
  },
});

/** Replaces the whole record: build it from the state as it is now. */
export const updateAccount = (payload: Account): ActionOf<'@account/update'> => ({
  type: '@account/update',
  payload,
});

/** Lays a backend's answer over the record as it is now. Tokens that it doesn't list stay. */
export const updateAccountFromInfo =
  (identity: AccountIdentity, info: AccountInfo, recent?: Account['recent']): Thunk =>
  (dispatch, getState) => {
    const account = findAccount(identity, getState().wallet.accounts);
    if (!account) return;
    const { transactions: _, ...history } = info.history;
    dispatch(
      updateAccount({
        ...account,
        ...getBackendFields(info, account.symbol, account.networkType),
        visible: account.visible || !info.empty,
        tokens: mergeTokens(account.tokens, formatTokens(info.tokens)),
        addresses: info.addresses ?? account.addresses,
        utxo: info.utxo ?? account.utxo,
        recent: recent ?? account.recent,
        history,
      } as Account),
    );
  };

/** Changes what an account remembers of the payments that it has sent lately, in each wallet that has it. */
export const changeRecentPayments =
  (identity: AccountIdentity, change: (recent: RecentPayment[]) => RecentPayment[]): Thunk =>
  (dispatch, getState) => {
    for (const account of findTwins(identity, getState().wallet.accounts))
      dispatch(updateAccount({ ...account, recent: change(account.recent ?? []) }));
  };

export const changeAccountVisibility =
  (identity: AccountIdentity, visible = true): Thunk =>
  (dispatch, getState) => {
    const account = findAccount(identity, getState().wallet.accounts);
    if (account) dispatch({ type: '@account/change-visibility', payload: { ...account, visible } });
  };

/** @param tokens as the backend tells them, in base units */
export const addToken =
  (identity: AccountIdentity, tokens: readonly TokenInfo[]): Thunk =>
  (dispatch, getState) => {
    const account = findAccount(identity, getState().wallet.accounts);
    if (!account) return;
    dispatch(updateAccount({ ...account, tokens: mergeTokens(account.tokens, formatTokens(tokens)) }));
    dispatch(addToast({ type: 'add-token-success' }));
  };
