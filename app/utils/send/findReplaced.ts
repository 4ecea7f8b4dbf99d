import type { AccountTransaction } from '@orvel/connect';
import { Decimal } from '../amount/Decimal.ts';
import { isTxPending } from '../transaction/txStatus.ts';

type Row = Pick<AccountTransaction, 'txid' | 'blockHeight' | 'details' | 'ethereumSpecific'>;

const spends = ({ details }: Row, txid: string, vout?: number) =>
  details.vin.some((input) => input.txid === txid && (vout === undefined || input.vout === vout));

const getSender = ({ details }: Row) => details.vin[0]?.addresses?.[0]?.toLowerCase();

/** Whether only one of two transactions can be on the chain. */
export const isRival = (row: Row, tx: Row): boolean => {
  if (row.txid === tx.txid) return false;
  if (tx.ethereumSpecific)
    return row.ethereumSpecific?.nonce === tx.ethereumSpecific.nonce && getSender(row) === getSender(tx);
  return tx.details.vin.some(({ txid, vout }) => !!txid && spends(row, txid, vout));
};

/** A bump pays more than its original. */
export const paysMore = (row: AccountTransaction, tx: AccountTransaction) => {
  const price = ({ fee, ethereumSpecific }: AccountTransaction) => ethereumSpecific?.gasPrice ?? fee;
  return new Decimal(price(row)).gt(price(tx));
};

/** The pending rows that a transaction takes out of the mempool: its rivals, and whatever spends their outputs. */
export const findReplaced = <Listed extends Row>(rows: readonly Listed[], tx: Row): Listed[] => {
  const pending = rows.filter((row) => row && isTxPending(row) && row.txid !== tx.txid);
  const replaced = pending.filter((row) => isRival(row, tx));
  // The list grows under the loop.
  for (const { txid } of replaced)
    replaced.push(...pending.filter((row) => !replaced.includes(row) && spends(row, txid)));
  return replaced;
};
