import type { Account } from '../../state/wallet/Account.ts';
import type { TxToSign } from '../../state/wallet/SendState.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { capitalizeSymbol } from '../../utils/account/tokenSymbol.ts';
import { findOriginals } from '../../utils/send/findOriginals.ts';
import { getPendingAccount } from '../../utils/send/getPendingAccount.ts';
import { getSentAmount } from '../../utils/send/getSentAmount.ts';
import { getTxid } from '../../utils/send/getTxid.ts';
import { findTxById } from '../../utils/transaction/txStatus.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { copyOutputLabels } from '../labeling/copyOutputLabels.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { endSigning } from './cancelSignTx.ts';
import { type PushResponse, pushTransaction } from './pushTransaction.ts';
import { replaceTransaction } from './replaceTransaction.ts';

/** What has to be done before a transaction can leave. It must not fail. */
export type BeforePush = (txid: string) => Promise<void>;

/** @param removesOthers a fee bump that takes later payments out of the mempool */
const applyToAccount =
  (key: string, tx: TxToSign, txid: string, removesOthers: boolean): Thunk =>
  (dispatch, getState) => {
    const { accounts, transactions } = getState().wallet;
    // As it is now: the backend may have told of the payment before it answered.
    const account = accounts.find((known) => known.key === key);
    if (!account) return;
    const list = getAccountTransactions(transactions.transactions, account);
    const isNews = !findTxById(txid, list) && (!tx.prevTxid || !!findTxById(tx.prevTxid, list));

    dispatch(replaceTransaction(account, tx, txid));
    if (account.networkType !== 'bitcoin' || tx.useDecreaseOutput || removesOthers) {
      dispatch(refreshAccount(account));
      return;
    }
    const pending = isNews && getPendingAccount(account, tx, txid);
    if (pending) dispatch({ type: '@account/update', payload: pending });
  };

/** Sends what the user has reviewed. */
export const broadcastSignedTransaction =
  (account: Account, beforePush?: BeforePush): Thunk<Promise<PushResponse | undefined>> =>
  async (dispatch, getState) => {
    const { signedTx, precomposedTx: tx, precomposedForm, isPushing } = getState().wallet.send;
    if (isPushing) return undefined;
    if (!signedTx || !tx) return void dispatch(endSigning());
    const { device } = getState().orvel;

    dispatch({ type: '@send/push-transaction' });
    if (beforePush) await beforePush(getTxid(signedTx.tx, account));
    const response = await dispatch(pushTransaction(signedTx.tx, account)).finally(() =>
      dispatch(endSigning()),
    );
    if (!response.success) return response;

    const { txid } = response.payload;
    const { descriptor, symbol } = account;
    const sent = getSentAmount(tx, symbol);
    const formattedAmount = `${sent.value} ${capitalizeSymbol(sent.symbol)}`;
    // A wallet that was unplugged meanwhile leaves no trace of its key among another's notifications.
    const isKnown = !!findAccount(account, getState().wallet.accounts);
    dispatch(
      addToast(
        isKnown
          ? { type: 'tx-sent', formattedAmount, device, descriptor, symbol, txid }
          : { type: 'raw-tx-sent', txid },
      ),
    );
    const replaced = precomposedForm?.rbfParams;
    dispatch(applyToAccount(account.key, tx, txid, !!replaced?.chainedFee));
    if (replaced)
      void dispatch(copyOutputLabels(replaced.txid, txid, findOriginals(tx.transaction.outputs, replaced)));
    return response;
  };
