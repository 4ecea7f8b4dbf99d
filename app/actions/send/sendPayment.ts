import type { AppState } from '../../state/AppState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { SendFormValues } from '../../state/wallet/SendState.ts';
import type { Change } from '../../storage/DatabaseSchema.ts';
import { sealChanges } from '../../storage/secrets.ts';
import { removeSendFormDraft, saveAccounts } from '../../storage/walletChanges.ts';
import { findAccount, findTwins } from '../../utils/account/findAccounts.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { isChanged } from '../../utils/isChanged.ts';
import { describePayment } from '../../utils/send/describePayment.ts';
import { findReplaced, isRival } from '../../utils/send/findReplaced.ts';
import { getTxid } from '../../utils/send/getTxid.ts';
import { isSamePayment } from '../../utils/send/isSamePayment.ts';
import { toAccountInfo } from '../../utils/send/toAccountInfo.ts';
import { toWalletTransaction } from '../../utils/transaction/toWalletTransaction.ts';
import { changeRecentPayments, updateAccount } from '../account/accountActions.ts';
import { forgetPayment } from '../account/forgetPayment.ts';
import { applyRecentPayments } from '../account/loadFirstPage.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { type PushedCoin, type PushResponse, pushTransaction } from './pushTransaction.ts';

/** What has to be in the database before a transaction leaves. */
export type BeforePush = (txid: string, sequence?: number) => Change[];

const listTransactions = ({ wallet }: AppState, account: Account) =>
  getAccountTransactions(wallet.transactions.transactions, account);

/** Puts a payment in the place of what it replaces in an account of its sender. */
const showAsSent =
  (account: Account, { tx, isTaken }: RecentPayment, bumped?: string): Thunk =>
  (dispatch, getState) => {
    const rows = toAccountInfo(account, listTransactions(getState(), account)).history.transactions!;
    const replaced = findReplaced(rows, tx);
    const isReplaced = ({ txid }: { txid: string }) => replaced.some((row) => row.txid === txid);
    const before = account.recent?.filter((other) => isReplaced(other.tx)) ?? [];
    const moved = replaced.filter(
      (row) => row.txid === bumped || (isRival(row, tx) && isSamePayment(tx, row)),
    );
    const removed = replaced.filter((row) => !moved.includes(row));
    // An original that is mined all the same takes along what was built on it.
    const removes = [...before.flatMap((other) => other.removes ?? []), ...removed.map(({ txid }) => txid)];
    const recent = account.recent
      ?.filter((other) => !before.includes(other))
      .map((other) => (other.tx.txid === tx.txid && removes.length ? { ...other, removes } : other));
    dispatch(applyRecentPayments({ ...account, recent }));
    for (const { txid } of moved)
      dispatch({ type: '@send/payment-lost', txid, rival: tx.txid, isOpen: isTaken ? undefined : true });
    for (const { txid } of removed) dispatch({ type: '@send/payment-doubted', txid });
  };

/**
 * Shows a payment in its account, and in others of the user where it takes the place of another one.
 *
 * @param bumped the id of the payment whose fee it raises
 */
const showPayment =
  (sender: Account, payment: RecentPayment, bumped?: string): Thunk =>
  (dispatch, getState) => {
    const { accounts } = getState().wallet;
    const twins = findTwins(sender, accounts);
    for (const other of accounts) {
      if (other.symbol !== sender.symbol || twins.includes(other)) continue;
      const [original, ...spenders] = findReplaced(listTransactions(getState(), other), payment.tx);
      if (!original) continue;
      const seen = describePayment(payment.hex, sender, listTransactions(getState(), sender), other);
      const [key, { txid }] = [other.key, original];
      if (seen)
        dispatch({ type: '@transaction/replace', key, txid, tx: toWalletTransaction(seen.tx, other) });
      const txs = seen ? spenders : [original, ...spenders];
      if (txs.length) dispatch({ type: '@transaction/remove', account: other, txs });
    }
    for (const account of twins) dispatch(showAsSent(account, payment, bumped));
  };

/** The draft that a payment was made from, if it is still the account's. */
const findDraft = ({ wallet }: AppState, { key }: Account, form?: SendFormValues) => {
  const draft = wallet.send.drafts[key];
  return draft && form && !form.rbfParams && !isChanged(draft.outputs, form.outputs) ? draft : undefined;
};

const toRecentPayment = (
  state: AppState,
  hex: string,
  sender: Account,
  form?: SendFormValues,
): RecentPayment | undefined => {
  const seen = describePayment(hex, sender, listTransactions(state, sender));
  if (!seen || seen.tx.type === 'recv') return undefined;
  return { ...seen, hex, sentAt: Date.now(), isLeaving: true, draft: findDraft(state, sender, form) };
};

/** A database that couldn't be read holds nothing that this run knows: payments do without it. */
const store =
  (changes: Change[] | Promise<Change[]>): Thunk<Promise<unknown>> =>
  async (_dispatch, getState, { db }) =>
    getState().orvel.storageLoaded && db?.write(changes);

/**
 * Has a payment remembered before it leaves. One write changes all: whatever ends the program then, nobody is led to
 * pay again.
 */
const storePayment =
  (sender: Account, payment: RecentPayment, changes: Change[]): Thunk<Promise<unknown>> =>
  async (dispatch, getState, { desktop }) => {
    const { devices, wallet } = getState();
    const { key } = sender;
    const accounts = findTwins(sender, wallet.accounts).map((account) => {
      const known = account.key === key ? payment : { ...payment, draft: undefined };
      return { ...account, recent: [...(account.recent ?? []), known] };
    });
    const isRemembered = ({ deviceState }: Account) =>
      devices.some(({ remember, state }) => remember && state === deviceState);
    const draftChanges = payment.draft && isRemembered(sender) ? removeSendFormDraft(key) : [];
    const ofWallets = [...saveAccounts(accounts.filter(isRemembered)), ...draftChanges];
    const written = dispatch(store(sealChanges([...ofWallets, ...changes], desktop)));
    // What these write comes after that.
    for (const account of accounts) dispatch(updateAccount(account));
    if (payment.draft) dispatch({ type: '@send/remove-draft', key });
    await written;
  };

interface Options {
  /** The account that it was made for. A pasted one may be of any. */
  sender?: Account;
  /** The values that it was made from. */
  form?: SendFormValues;
  beforePush?: BeforePush;
}

/** Sends a signed payment. Its account remembers it from before it leaves until every server has to know of it. */
export const sendPayment =
  (
    hex: string,
    coin: PushedCoin,
    { sender: identity, form, beforePush }: Options = {},
  ): Thunk<Promise<PushResponse>> =>
  async (dispatch, getState) => {
    const { accounts } = getState().wallet;
    const sender = identity
      ? findAccount(identity, accounts)
      : accounts.find((own) => own.symbol === coin.symbol && toRecentPayment(getState(), hex, own));
    const payment = sender && toRecentPayment(getState(), hex, sender, form);
    const isKnown = sender?.recent?.some((other) => other.tx.txid === payment?.tx.txid);
    const isNew = sender && payment && !isKnown;
    let changes: Change[] = [];
    try {
      changes = beforePush?.(getTxid(hex, coin), payment?.sequence) ?? [];
      await (isNew ? dispatch(storePayment(sender, payment, changes)) : dispatch(store(changes)));
    } catch (error) {
      if (isNew) dispatch(forgetPayment(sender, payment));
      console.error('Storage: Writing failed:', error);
      dispatch(addToast({ type: 'tx-not-stored', isTrade: changes.length > 0, autoClose: false }));
      return { success: false, payload: { error: (error as Error).message } };
    }

    const response = await dispatch(pushTransaction(hex, coin));
    if (!sender || !payment) return response;
    if (!response.success) {
      if (isNew) dispatch(forgetPayment(sender, payment));
      // Another program may have spent the same coins.
      dispatch(refreshAccount(sender));
      return response;
    }
    // The computer may have slept since the click. That of an XRP payment is held against the time of ledgers.
    const sentAt = payment.sequence === undefined ? Date.now() : payment.sentAt;
    const news = { sentAt, isLeaving: undefined, isTaken: response.isOpen ? undefined : (true as const) };
    dispatch(
      changeRecentPayments(sender, (recent) =>
        recent.map((other) => (other.tx.txid === payment.tx.txid ? { ...other, ...news } : other)),
      ),
    );
    dispatch(showPayment(sender, { ...payment, ...news }, form?.rbfParams?.txid));
    dispatch(refreshAccount(sender));
    return response;
  };
