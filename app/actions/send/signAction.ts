import type { FinalTx, SendFormValues } from '../../state/wallet/SendState.ts';
import { selectShownAccount } from '../../utils/account/findAccounts.ts';
import { getTxToSign } from '../../utils/send/getTxToSign.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { INTERRUPTED } from '../device/walletCalls.ts';
import { onCancel, openDeferredModal } from '../modal/modalActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import { setProcessMode } from '../orvel/orvelActions.ts';
import type { Thunk } from '../Thunk.ts';
import { broadcastSignedTransaction } from './broadcastSignedTransaction.ts';
import { endSigning, TX_CANCELLED } from './cancelSignTx.ts';
import type { PushResponse } from './pushTransaction.ts';
import type { BeforePush } from './sendPayment.ts';
import { signOnDevice } from './signOnDevice.ts';

/**
 * Has the device sign a payment of the selected account, and shows it for review.
 *
 * @param isOver asked once the user has chosen to send: whether there is nothing to pay for any more
 * @returns the backend's answer, when the user chose to send it
 */
export const signAction =
  (
    formValues: SendFormValues,
    composed: FinalTx,
    beforePush?: BeforePush,
    isOver?: () => Promise<boolean>,
  ): Thunk<Promise<PushResponse | undefined>> =>
  async (dispatch, getState) => {
    const { device } = getState().orvel;
    const account = selectShownAccount(getState());
    if (!device || !account || getState().wallet.send.precomposedTx) return undefined;

    // A form goes on changing its values in place.
    const values = structuredClone(formValues);
    const tx = getTxToSign(values, composed, account, device);
    dispatch({
      type: '@send/request-sign-transaction',
      payload: { formValues: values, transactionInfo: tx },
    });
    dispatch(setProcessMode(device, 'sign-tx'));
    const signed = await dispatch(signOnDevice({ values, tx, account, device })).catch((error: Error) => ({
      success: false as const,
      payload: { error: error.message },
    }));
    dispatch(setProcessMode(device));

    // The signature may have crossed the user's cancel.
    if (!signed.success || getState().wallet.send.precomposedTx !== tx) {
      const error = signed.success ? TX_CANCELLED : signed.payload.error;
      if (error !== TX_CANCELLED && error !== INTERRUPTED) {
        dispatch(addToast({ type: 'sign-tx-error', error }));
        // Its inputs may no longer exist: the account is out of date then.
        dispatch(refreshAccount(account));
      }
      dispatch(endSigning());
      dispatch(onCancel());
      return undefined;
    }

    dispatch({
      type: '@send/request-push-transaction',
      payload: { tx: signed.payload.serializedTx, coin: account.symbol },
    });
    if (await dispatch(openDeferredModal({ type: 'review-transaction', device }))) {
      return dispatch(broadcastSignedTransaction(account, beforePush, isOver));
    }
    dispatch(endSigning());
    return undefined;
  };
