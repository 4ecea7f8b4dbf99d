import type { Account } from '../../state/wallet/Account.ts';
import type { TxToSign } from '../../state/wallet/SendState.ts';
import { getReplacement } from '../../utils/send/getReplacement.ts';
import { findTxById } from '../../utils/transaction/txStatus.ts';
import type { Thunk } from '../Thunk.ts';

/** Puts a fee bump in the place of its original, in the sender's list and in those of own receivers. */
export const replaceTransaction =
  (account: Account, tx: TxToSign, txid: string): Thunk =>
  (dispatch, getState) => {
    const { prevTxid } = tx;
    if (!prevTxid) return;
    const blockTime = Math.floor(Date.now() / 1000);
    for (const [key, list] of Object.entries(getState().wallet.transactions.transactions)) {
      const old = findTxById(prevTxid, list);
      if (!old || findTxById(txid, list)) continue;
      const replacement = { ...getReplacement(old, account, tx, txid), blockTime };
      dispatch({ type: '@transaction/replace', key, txid: prevTxid, tx: replacement });
    }
  };
