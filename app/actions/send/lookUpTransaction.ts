import type { Thunk } from '../Thunk.ts';

/** The server has answered, and said no. The second is the ledger's own verdict. */
export const REFUSED: unknown[] = ['veskar/websocket_error_message', 'veskar/unknown'];
/** Servers also refuse when they are busy or out of order, and then know nothing of the transaction. */
const MISSING = /not ?found|no such/i;
const BACKEND_ENDED: unknown[] = ['veskar/worker_runtime', 'Backend_Disconnected'];

interface LedgerAnswer {
  validated?: boolean;
  meta?: { TransactionResult?: string };
}

/**
 * What a server says of a transaction. "waiting" stands for one that no ledger holds yet: XRP's servers forget such
 * ones. A ledger also keeps the payments that failed. Nothing when nobody has answered.
 */
export const lookUpTransaction =
  (coin: string, txid: string): Thunk<Promise<'found' | 'waiting' | 'failed' | 'unknown' | undefined>> =>
  async (_dispatch, _getState, { connect }) => {
    const find = () => connect.blockchainGetTransactions({ coin, txs: [txid] });
    let found = await find();
    // The question may have met the backend that was just ending with a lost line. The next one is new.
    if (!found.success && BACKEND_ENDED.includes(found.payload.code)) found = await find();
    if (!found.success) {
      const { code, error } = found.payload;
      return REFUSED.includes(code) && MISSING.test(error) ? 'unknown' : undefined;
    }
    const [answer] = found.payload;
    if (answer?.type !== 'ripple') return 'found';
    const { validated, meta } = answer.tx as LedgerAnswer;
    if (!validated) return 'waiting';
    return meta?.TransactionResult === 'tesSUCCESS' ? 'found' : 'failed';
  };
