import type { SendFormValues } from '../../state/wallet/SendState.ts';
import type { ActionOf } from '../AppAction.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { openDeferredModal } from '../modal/modalActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import type { PushedCoin } from './pushTransaction.ts';
import { sendPayment } from './sendPayment.ts';

// Drafts name their account: a form that is being left is no longer that of the selected one.

export const saveDraft =
  (key: string, formState: SendFormValues): Thunk =>
  (dispatch, getState) => {
    const account = getState().wallet.accounts.find((known) => known.key === key);
    // What the form shows may be on its way.
    if (!account || account.recent?.some(({ isLeaving }) => isLeaving)) return;
    dispatch({ type: '@send/store-draft', key, formState: structuredClone(formState) });
  };

export const getDraft =
  (key: string): Thunk<SendFormValues | undefined> =>
  (_dispatch, getState) =>
    structuredClone(getState().wallet.send.drafts[key]);

export const removeDraft =
  (key: string): Thunk =>
  (dispatch, getState) => {
    if (getState().wallet.send.drafts[key]) dispatch({ type: '@send/remove-draft', key });
  };

export const openQrModal = () => openDeferredModal({ type: 'qr-reader' });

export const importRequest = () => openDeferredModal({ type: 'import-transaction' });

/** Shows the form for raw transactions in place of the send form, or goes back. */
export const sendRaw = (payload: boolean): ActionOf<'@send/send-raw'> => ({
  type: '@send/send-raw',
  payload,
});

/** Broadcasts what was signed elsewhere or earlier. Sending it again could pay nobody twice. */
export const pushRawTransaction =
  (tx: string, coin: PushedCoin): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const response = await dispatch(sendPayment(tx, coin));
    if (!response.success) return false;
    if (!response.isOpen) dispatch(addToast({ type: 'raw-tx-sent', txid: response.payload.txid }));
    const { account } = getState().wallet.selectedAccount;
    if (account) dispatch(refreshAccount(account));
    return true;
  };
