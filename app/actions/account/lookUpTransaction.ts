import { ENDED, MISSING, REFUSED } from '../../tables/BACKEND_ERRORS.ts';
import { isTxPending } from '../../utils/transaction/txStatus.ts';
import type { Thunk } from '../Thunk.ts';

interface LedgerAnswer {
  validated?: boolean;
  meta?: { TransactionResult?: string };
}

/**
 * What a server says of a transaction. "pending" stands for one that waits for its block, and "waiting" for one that no
 * ledger holds yet: XRP's servers forget such ones. A ledger also keeps the payments that failed. Nothing when nobody has
 * answered.
 */
export const lookUpTransaction =
  (
    coin: string,
    txid: string,
  ): Thunk<Promise<'found' | 'pending' | 'waiting' | 'failed' | 'unknown' | undefined>> =>
  async (_dispatch, _getState, { connect }) => {
    const find = () => connect.blockchainGetTransactions({ coin, txs: [txid] });
    let found = await find();
    if (!found.success && ENDED.includes(found.payload.code)) found = await find();
    if (!found.success) {
      const { code, error } = found.payload;
      // Servers also refuse when they are busy or out of order, and then know nothing of the transaction.
      return REFUSED.includes(code) && MISSING.test(error) ? 'unknown' : undefined;
    }
    const [answer] = found.payload;
    if (answer?.type !== 'ripple')
      return isTxPending(answer?.tx as { blockHeight?: number }) ? 'pending' : 'found';
    const { validated, meta } = answer.tx as LedgerAnswer;
    if (!validated) return 'waiting';
    return meta?.TransactionResult === 'tesSUCCESS' ? 'found' : 'failed';
  };
