import { parseCoinUri } from '../../utils/send/parseCoinUri.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { PROTOCOL_SCHEME, saveCoinProtocol } from './protocolActions.ts';

/** Keeps what a payment link asks for, and offers it in a toast until the user has answered. */
export const handleCoinUri =
  (uri: string): Thunk =>
  (dispatch) => {
    const payload = parseCoinUri(uri);
    if (payload?.scheme !== PROTOCOL_SCHEME.BITCOIN) return;
    dispatch(saveCoinProtocol(payload.scheme, payload.address, payload.amount));
    dispatch(addToast({ type: 'coin-scheme-protocol', ...payload, autoClose: false }));
  };
