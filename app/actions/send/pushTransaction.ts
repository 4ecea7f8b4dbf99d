import type { Response } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';
import { getTxid } from '../../utils/send/getTxid.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/** A failure names its transaction when nobody can tell whether that has left. */
export type PushResponse = Response<{ txid: string }> & { uncertainTxid?: string };

export type PushedCoin = Pick<Account, 'symbol' | 'networkType'>;

/** The server has answered, and said no. The second is the ledger's own verdict. */
const REFUSED: unknown[] = ['veskar/websocket_error_message', 'veskar/unknown'];
/** The server has turned it down, and tries again later all the same. */
const KEPT = 'veskar/transaction_kept';
const BACKEND_ENDED: unknown[] = ['veskar/worker_runtime', 'Backend_Disconnected'];

/** The ledger also keeps the payments that failed. */
const hasFailed = (tx: unknown) => {
  const result = (tx as { meta?: { TransactionResult?: string } } | undefined)?.meta?.TransactionResult;
  return !!result && result !== 'tesSUCCESS';
};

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
    const pushed = await connect.pushTransaction({ tx, coin });
    if (pushed.success) return pushed;

    const txid = readTxid(tx, { symbol: coin, networkType });
    const leaveOpen = (type: 'tx-push-kept' | 'tx-push-unknown', uncertainTxid: string) => {
      dispatch(addToast({ type, txid: uncertainTxid, autoClose: false }));
      return { ...pushed, uncertainTxid };
    };
    if (txid && pushed.payload.code === KEPT) return leaveOpen('tx-push-kept', txid);

    const wasRefused = REFUSED.includes(pushed.payload.code);
    // Indexers refuse what they have already, so they are asked even then.
    if (txid && (!wasRefused || networkType !== 'ripple')) {
      const find = () => connect.blockchainGetTransactions({ coin, txs: [txid] });
      let found = await find();
      // The question may have met the backend that was just ending with the lost line. The next one is new.
      if (!found.success && BACKEND_ENDED.includes(found.payload.code)) found = await find();
      if (found.success && !hasFailed(found.payload[0]?.tx)) return { success: true, payload: { txid } };
      // One that isn't known yet may still be on its way, or with another of the same name's servers.
      if (!wasRefused && !found.success) return leaveOpen('tx-push-unknown', txid);
    }
    dispatch(addToast({ type: 'sign-tx-error', error: pushed.payload.error }));
    return pushed;
  };
