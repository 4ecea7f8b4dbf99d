import type { AccountInfo } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { findAccount, findTwins } from '../../utils/account/findAccounts.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { isRival } from '../../utils/send/findReplaced.ts';
import { getNextNonce } from '../../utils/send/getNextNonce.ts';
import { isExpired } from '../../utils/send/isExpired.ts';
import { canBeOffered, mayReturn } from '../../utils/send/isOutstanding.ts';
import { isSamePayment } from '../../utils/send/isSamePayment.ts';
import { mayBeForgotten } from '../../utils/send/mayBeForgotten.ts';
import type { LostPayment } from '../../utils/send/reviewPayments.ts';
import { toWalletTransaction } from '../../utils/transaction/toWalletTransaction.ts';
import { findTxById, isTxPending } from '../../utils/transaction/txStatus.ts';
import { addToast } from '../notifications/addNotification.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';
import { changeRecentPayments } from './accountActions.ts';
import { forgetPayment } from './forgetPayment.ts';
import { lookUpTransaction } from './lookUpTransaction.ts';

/** The ids that a server is being asked for. */
const getAsking = perStore(() => new Set<string>());

const endPayment =
  (account: Account, { payment, rival }: LostPayment): Thunk =>
  (dispatch) => {
    const { txid } = payment.tx;
    const successor = rival && isSamePayment(rival, payment.tx) ? rival.txid : undefined;
    dispatch({ type: '@send/payment-lost', txid, rival: successor });
    if (successor) return;
    dispatch(forgetPayment(account, payment, true));
    dispatch(addToast({ type: 'tx-lost', txid, autoClose: false }));
  };

/** Its ten minutes begin with that. */
const markTaken = (account: Account, txid: string) =>
  changeRecentPayments(account, (recent) =>
    recent.map((other) => (other.tx.txid === txid ? { ...other, isTaken: true, sentAt: Date.now() } : other)),
  );

/** The same bytes can't pay twice. A ledger's payments count only once they are listed. */
const pushAgain =
  (account: Account, { tx: { txid }, hex, isTaken }: RecentPayment): Thunk<Promise<void>> =>
  async (dispatch, _getState, { connect }) => {
    const pushed = await connect.pushTransaction({ tx: hex, coin: account.symbol });
    if (!pushed.success || isTaken || account.networkType === 'ripple') return;
    dispatch(markTaken(account, txid));
    dispatch({ type: '@send/payment-taken', txid });
  };

/** Nodes don't tell a coin that is spent from one that they have never heard of. */
const LACKS_COINS = /missing.?input|inputs-(missing|spent)/i;

/** What a node of Ethereum answers that has a payment, though its server's list lacks it. */
const IS_KNOWN = /already.?(known|imported)/i;

/**
 * Whether an Ethereum payment waits behind a number that is free. What is paid next takes that number, and both are mined:
 * nobody may be led to pay the same again.
 */
const isBehindGap =
  (account: Account, { tx }: RecentPayment, { misc, history }: AccountInfo): Thunk<boolean> =>
  (_dispatch, getState) => {
    const { nonce } = tx.ethereumSpecific ?? {};
    if (nonce === undefined || misc?.nonce === undefined) return false;
    const { recent = [] } = findAccount(account, getState().wallet.accounts) ?? {};
    const others = recent.filter((other) => other.isTaken && other.tx.txid !== tx.txid);
    const rows = (history.transactions ?? []).map((row) => toWalletTransaction(row, account));
    return getNextNonce(misc.nonce, rows, others) < nonce;
  };

/** Whether a payment spends the change of another one that may itself be mined later. */
const isBuiltOnRecent =
  ({ tx }: RecentPayment): Thunk<boolean> =>
  (_dispatch, getState) => {
    const spent = new Set(tx.details.vin.map(({ txid }) => txid));
    return getState().wallet.accounts.some(({ recent }) => recent?.some((other) => spent.has(other.tx.txid)));
  };

/** Nodes that lack a payment take another one for its coins, also where it forbids its replacement. */
const allowBump =
  (account: Account, { tx: { txid, ...fields } }: RecentPayment): Thunk =>
  (dispatch, getState) => {
    if (fields.rbf) return;
    const tx = { ...fields, txid, rbf: true };
    dispatch(
      changeRecentPayments(account, (recent) =>
        recent.map((other) => (other.tx.txid === txid ? { ...other, tx } : other)),
      ),
    );
    const { accounts, transactions } = getState().wallet;
    for (const twin of findTwins(account, accounts)) {
      const row = findTxById(txid, getAccountTransactions(transactions.transactions, twin));
      // Its rates are known already.
      const shown = { ...row, ...toWalletTransaction(tx, twin) };
      dispatch({ type: '@transaction/replace', key: twin.key, txid, tx: shown });
    }
  };

/**
 * The servers have had their time: what none of them has ever had won't be sent any more. What one of them has had is
 * offered once more, since this one may have stood still or started anew. Bitcoin is lost only with its coins.
 *
 * @returns whether that has settled it, and the account is to be looked at again
 */
const settlePayment =
  (account: Account, payment: RecentPayment, info: AccountInfo): Thunk<Promise<boolean>> =>
  async (dispatch, getState, { connect }) => {
    const { tx, hex, sequence } = payment;
    const { txid } = tx;
    if (canBeOffered(payment) && dispatch(isBehindGap(account, payment, info))) return false;
    // A server that counts its number may have it, though it doesn't list it: the next payment would take another number.
    const isCounted = payment.isTaken && Number(info.misc?.nonce) > (tx.ethereumSpecific?.nonce ?? Infinity);
    const offered =
      canBeOffered(payment) || isCounted
        ? await connect.pushTransaction({ tx: hex, coin: account.symbol })
        : undefined;
    // Until a server lists it, what is paid next is to leave its coins and its number alone.
    const keep = () => {
      dispatch(markTaken(account, txid));
      if (!payment.isTaken) dispatch({ type: '@send/payment-taken', txid });
      return true;
    };
    if (offered?.success) return !!tx.ethereumSpecific && keep();
    const state = await dispatch(lookUpTransaction(account.symbol, txid));
    if (state === 'pending') return !mayReturn(payment) && keep();
    // Some nodes answer that for a while after its block, too.
    if (state !== 'found' && offered && tx.ethereumSpecific && IS_KNOWN.test(offered.payload.error))
      return keep();
    if (!state || state === 'waiting') return false;
    const { recent = [] } = findAccount(account, getState().wallet.accounts) ?? {};
    // A fee bump may have taken its place meanwhile, or is about to. One that a crash has cut off has an original that
    // may still be mined.
    const isInPlace = (other: RecentPayment) =>
      other.isLeaving || !isExpired(other) || (!payment.isTaken && canBeOffered(other));
    const isBumped = recent.some((other) => isRival(other.tx, tx) && isInPlace(other));
    if (isBumped || !recent.some((other) => other.tx.txid === txid)) return false;
    const isUsedByOther = recent.some(
      (other) => other.isTaken && other.sequence === sequence && other.tx.txid !== txid,
    );
    if (state === 'found' || (state === 'unknown' && mayBeForgotten(payment, info) && !isUsedByOther)) {
      if (!payment.isTaken) dispatch({ type: '@send/payment-taken', txid });
      dispatch(changeRecentPayments(account, (recent) => recent.filter(({ tx }) => tx.txid !== txid)));
      return true;
    }
    if (offered && mayReturn(payment)) {
      if (!LACKS_COINS.test(offered.payload.error)) {
        dispatch(allowBump(account, payment));
        return false;
      }
      if (dispatch(isBuiltOnRecent(payment))) return false;
    }
    // It was seen in its block. Most likely the server is behind, and whoever is told of a loss pays twice.
    if (!isTxPending(tx)) return false;
    dispatch(endPayment(account, { payment }));
    return true;
  };

/**
 * Acts on what a server has told of an account's recent payments.
 *
 * @param onEnd called when one has been settled, and the account is to be looked at again
 */
export const followPayments =
  (account: Account, info: AccountInfo, lost: LostPayment[], onEnd?: () => void): Thunk =>
  (dispatch, getState) => {
    const asking = getAsking(getState);
    const rows = info.history.transactions ?? [];
    for (const entry of lost) dispatch(endPayment(account, entry));
    for (const payment of account.recent ?? []) {
      const { txid } = payment.tx;
      if (lost.some((entry) => entry.payment.tx.txid === txid)) continue;
      const listed = rows.find((row) => row.txid === txid);
      const isListed = !!listed;
      if (listed && !isTxPending(listed))
        for (const removed of payment.removes ?? []) dispatch({ type: '@send/payment-lost', txid: removed });
      if (isListed && !payment.isTaken) dispatch({ type: '@send/payment-taken', txid });
      if (isListed || payment.isLeaving || asking.has(txid)) continue;
      asking.add(txid);
      const settle = async () => {
        if (await dispatch(settlePayment(account, payment, info))) onEnd?.();
      };
      void (isExpired(payment) ? settle() : dispatch(pushAgain(account, payment))).finally(() =>
        asking.delete(txid),
      );
    }
  };
