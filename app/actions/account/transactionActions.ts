import type { AccountTransaction } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import { capitalizeSymbol, getTokenSymbol } from '../../utils/account/tokenSymbol.ts';
import { formatAmount } from '../../utils/amount/formatAmount.ts';
import { formatNetworkAmount } from '../../utils/amount/formatNetworkAmount.ts';
import { findAccountDevice } from '../../utils/device/findAccountDevice.ts';
import { markFailedEthereumTx } from '../../utils/transaction/markFailedEthereumTx.ts';
import { toWalletTransaction } from '../../utils/transaction/toWalletTransaction.ts';
import type { ActionOf } from '../AppAction.ts';
import { addEvent, addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/** Without a page each goes to the front in turn: pass them oldest first. */
export const addTransactions = (
  transactions: readonly AccountTransaction[],
  account: Account,
  page?: number,
): ActionOf<'@transaction/add'> => ({
  type: '@transaction/add',
  transactions: transactions.map((transaction) => toWalletTransaction(transaction, account)),
  account,
  page,
});

/** Adds a backend's transaction to the list of notifications, unless it did nothing with the account. */
export const announceTransaction =
  (type: 'tx-received' | 'tx-confirmed', transaction: AccountTransaction, account: Account): Thunk =>
  (dispatch, getState) => {
    const { type: outcome, txid, amount, tokens } = markFailedEthereumTx(transaction);
    if (outcome === 'unknown') return;
    const { descriptor, symbol } = account;
    // An allowed contract can take tokens away in the same transaction.
    const isReceived = type === 'tx-received';
    const token = isReceived ? tokens.find((transfer) => transfer.type === 'recv') : tokens[0];
    if (isReceived && tokens.length && !token && !Number(amount)) return;
    const formattedAmount = token
      ? `${formatAmount(token.amount, token.decimals)} ${capitalizeSymbol(getTokenSymbol(token, account))}`.trim()
      : formatNetworkAmount(amount, symbol, true);
    const device = findAccountDevice(account, getState().devices);
    const entry = { type, formattedAmount, device, descriptor, symbol, txid };
    const { notifications } = getState();
    const isAnnouncedAs = (told: 'tx-sent' | 'tx-confirmed') =>
      notifications.some((toast) => toast.context === 'toast' && toast.type === told && toast.txid === txid);
    // The wallet's memory of a payment may have ended before a block takes it.
    const isOwn = account.recent?.some(({ tx }) => tx.txid === txid) || isAnnouncedAs('tx-sent');
    // The user was told that it was sent. XRP's failures are told as lost. Several wallets may have the account.
    if (outcome === 'failed' && account.networkType === 'ethereum' && isOwn && !isAnnouncedAs('tx-confirmed'))
      dispatch(addToast({ ...entry, isFailed: true, autoClose: false }));
    else dispatch(addEvent({ ...entry, isFailed: outcome === 'failed' || undefined }));
  };
