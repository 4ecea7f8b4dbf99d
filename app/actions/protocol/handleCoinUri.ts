import { parsePaymentRequest } from '../../utils/send/parsePaymentRequest.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { PROTOCOL_SCHEME, saveCoinProtocol } from './protocolActions.ts';

/** Keeps what a payment link asks for, and offers it in a toast until the user has answered. */
export const handleCoinUri =
  (uri: string): Thunk =>
  (dispatch) => {
    const scheme = PROTOCOL_SCHEME.BITCOIN;
    if (!uri.toLowerCase().startsWith(`${scheme}:`)) return;
    const request = parsePaymentRequest(uri, 'btc');
    if ('problem' in request) return dispatch(addToast({ type: 'error', error: request.problem }));
    const { address, amount } = request;
    // The toast shows it, and anybody writes links.
    if (!/^[a-z\d]{1,100}$/i.test(address))
      return dispatch(addToast({ type: 'error', error: { id: 'RECIPIENT_IS_NOT_VALID' } }));
    dispatch(saveCoinProtocol(scheme, address, amount));
    dispatch(addToast({ type: 'coin-scheme-protocol', scheme, address, amount, autoClose: false }));
  };
