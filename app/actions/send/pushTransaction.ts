import type { Response } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import { KEPT, REFUSED, UNREACHED } from '../../tables/BACKEND_ERRORS.ts';
import { getTxid } from '../../utils/send/getTxid.ts';
import { lookUpTransaction } from '../account/lookUpTransaction.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/** A payment that is open may have left: nobody has said that it has it, and nobody that it won't go out. */
export type PushResponse = Response<{ txid: string }> & { isOpen?: true };

export type PushedCoin = Pick<Account, 'symbol' | 'networkType'>;

/** Each over a new line. The same bytes can't pay twice. */
const ATTEMPTS = 3;

const ANSWERS: unknown[] = [...REFUSED, KEPT];

/** An XRP payment that was applied is final only in a validated ledger. They follow each other every few seconds. */
const LEDGER_PAUSE = 1000;
const LEDGER_WAIT = 40_000;

/** Nothing for a pasted text that is no transaction: no server can take that. */
const readTxid = (tx: string, coin: PushedCoin) => {
  try {
    return getTxid(tx, coin);
  } catch {
    return undefined;
  }
};

/**
 * Hands a signed transaction to the backend, and tells the user when that fails. A lost answer is no failure
 * yet: whoever signed again would pay twice.
 */
export const pushTransaction =
  (tx: string, { symbol: coin, networkType }: PushedCoin): Thunk<Promise<PushResponse>> =>
  async (dispatch, _getState, { connect }) => {
    const txid = readTxid(tx, { symbol: coin, networkType });
    const leaveOpen = (type: 'tx-push-kept' | 'tx-push-unknown', txid: string): PushResponse => {
      dispatch(addToast({ type, txid, autoClose: false }));
      return { success: true, payload: { txid }, isOpen: true };
    };
    let pushed = await connect.pushTransaction({ tx, coin });
    let code = pushed.success ? undefined : pushed.payload.code;
    let mayHaveLeft = false;
    for (let attempt = 1; txid && !pushed.success && !ANSWERS.includes(code); attempt++) {
      mayHaveLeft ||= !UNREACHED.test(code ?? '');
      if (attempt === ATTEMPTS) break;
      pushed = await connect.pushTransaction({ tx, coin });
      code = pushed.success ? undefined : pushed.payload.code;
    }
    mayHaveLeft ||= pushed.success;
    const isLedger = networkType === 'ripple';
    if (pushed.success && !isLedger) return pushed;
    if (txid && code === KEPT) return leaveOpen('tx-push-kept', txid);

    // Indexers refuse what they have already, so they are asked even then. The ledger says why.
    if (txid && (mayHaveLeft || !isLedger)) {
      const end = Date.now() + (isLedger ? LEDGER_WAIT : 0);
      let state = await dispatch(lookUpTransaction(coin, txid));
      while (state !== 'found' && state !== 'failed' && Date.now() < end) {
        await new Promise((resolve) => setTimeout(resolve, LEDGER_PAUSE));
        state = await dispatch(lookUpTransaction(coin, txid));
      }
      if (state === 'found' || state === 'pending') return { success: true, payload: { txid } };
      if (mayHaveLeft && state !== 'failed') return leaveOpen('tx-push-unknown', txid);
    }
    const error = pushed.success ? 'The ledger has refused the payment' : pushed.payload.error;
    dispatch(addToast({ type: 'sign-tx-error', error }));
    return { success: false, payload: { error } };
  };
