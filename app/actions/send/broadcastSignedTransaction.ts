/*
 * Pushes the signed transaction that the send state holds, then tells of it and carries labels
 * over to a replacement. The signing state is cleared before the notification is made, so the
 * transaction, its form and the device are read from the state first. Callers get the push
 * response, or undefined where nothing was sent.
 */
import type { Account } from '../../state/wallet/Account.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { capitalizeSymbol } from '../../utils/account/tokenSymbol.ts';
import { findOriginals } from '../../utils/send/findOriginals.ts';
import { getSentAmount } from '../../utils/send/getSentAmount.ts';
import { copyOutputLabels } from '../labeling/copyOutputLabels.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { endSigning } from './cancelSignTx.ts';
import type { PushResponse } from './pushTransaction.ts';
import { type BeforePush, sendPayment } from './sendPayment.ts';

/**
 * Sends what the user has reviewed.
 *
 * @param isOver whether there is nothing to pay for any more
 */
export const broadcastSignedTransaction =
  (
    account: Account,
    beforePush?: BeforePush,
    isOver?: () => Promise<boolean>,
  ): Thunk<Promise<PushResponse | undefined>> =>
  async (dispatch, getState) => {
    const { signedTx, precomposedTx: tx, precomposedForm: form, isPushing } = getState().wallet.send;
    // A second call leaves the running push alone, and doesn't clear its state either.
    if (isPushing) return undefined;
    if (!signedTx || !tx) return void dispatch(endSigning());
    const { device } = getState().orvel;

    dispatch({ type: '@send/push-transaction' });
    // Asked just before the push: if there is nothing left to pay for, the signed transaction is
    // dropped unsent.
    if (isOver && (await isOver())) return void dispatch(endSigning());
    // `finally` ends the signing after a failed or rejected push too, before any response is
    // looked at.
    const response = await dispatch(
      sendPayment(signedTx.tx, account, { sender: account, form, beforePush }),
    ).finally(() => dispatch(endSigning()));
    if (!response.success) return response;

    const { txid } = response.payload;
    if (!response.isOpen) {
      const { descriptor, symbol } = account;
      const sent = getSentAmount(tx, symbol);
      const formattedAmount = `${sent.value} ${capitalizeSymbol(sent.symbol)}`;
      // A wallet that was unplugged meanwhile leaves no trace of its key among another's notifications. An approval
      // or a swap sends nothing that has an amount.
      const isKnown = !!findAccount(account, getState().wallet.accounts);
      dispatch(
        addToast(
          isKnown && sent.value !== '0'
            ? { type: 'tx-sent', formattedAmount, device, descriptor, symbol, txid }
            : { type: 'raw-tx-sent', txid },
        ),
      );
    }
    // The labels are copied without being awaited: the payment is through, and the caller needn't
    // wait for them.
    const replaced = form?.rbfParams;
    if (replaced)
      void dispatch(copyOutputLabels(replaced.txid, txid, findOriginals(tx.transaction.outputs, replaced)));
    return response;
  };
