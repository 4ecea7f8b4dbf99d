import { onCancel } from '../modal/modalActions.ts';
import type { Thunk } from '../Thunk.ts';

/** The reason with which the device's call fails when the user cancels it here. */
export const TX_CANCELLED = 'tx-cancelled';

/** Drops what was signed, and closes its review unless another dialog has taken its place. */
export const endSigning = (): Thunk => (dispatch, getState) => {
  dispatch({ type: '@send/request-sign-transaction' });
  dispatch({ type: '@send/request-push-transaction' });
  const { modal } = getState();
  if (modal.context === '@modal/context-user' && modal.payload.type === 'review-transaction')
    dispatch(onCancel());
};

/** Ends a payment at any point before it is pushed. */
export const cancelSignTx =
  (): Thunk =>
  (dispatch, getState, { connect }) => {
    const { signedTx, isPushing } = getState().wallet.send;
    if (isPushing) return;
    dispatch(endSigning());
    if (!signedTx) connect.cancel(TX_CANCELLED);
  };
