import { decimal } from '../decimal.ts';
import type { AccountTransaction } from '../records.ts';

/** An amount of the ledger: drops as text, or a record for any other currency. */
export type LedgerAmount = string | { currency: string; issuer: string; value: string };

export interface LedgerTransaction {
  TransactionType: string;
  hash: string;
  date?: number;
  ledger_index?: number;
  Account: string;
  Destination?: string;
  Amount?: LedgerAmount;
  Fee?: string;
  /** What became of it, if known. */
  meta?: { TransactionResult?: string; delivered_amount?: LedgerAmount };
  Flags?: number;
}

const PARTIAL_PAYMENT = 0x00020000;

/**
 * The drops that arrived: nothing of a failed payment. A partial one may promise any `Amount` and deliver
 * next to nothing, so it counts only once the ledger says what arrived.
 */
const getDelivered = ({ Amount, Flags = 0, meta }: LedgerTransaction): string | undefined => {
  if (meta?.TransactionResult && meta.TransactionResult !== 'tesSUCCESS') return '0';
  const delivered = meta?.delivered_amount;
  const isKnown = delivered !== undefined && delivered !== 'unavailable';
  if (!isKnown && Flags & PARTIAL_PAYMENT) return '0';
  const amount = isKnown ? delivered : Amount;
  return typeof amount === 'string' && decimal(amount).isFinite() ? amount : undefined;
};

export const transformTransaction = (descriptor: string, tx: LedgerTransaction): AccountTransaction => {
  const common = {
    txid: tx.hash,
    blockTime: tx.date,
    blockHeight: tx.ledger_index,
    blockHash: tx.hash,
    tokens: [],
    details: { vin: [], vout: [], size: 0, totalInput: '0', totalOutput: '0' },
  };
  if (tx.TransactionType !== 'Payment') {
    return { ...common, type: 'unknown', amount: '0', fee: '0', totalSpent: '0', targets: [] };
  }
  const delivered = getDelivered(tx);
  const amount = delivered ?? '0';
  const fee = tx.Fee ?? '0';
  return {
    ...common,
    type: tx.Account === descriptor ? 'sent' : 'recv',
    amount,
    fee,
    totalSpent: delivered === undefined ? '0' : decimal(delivered).plus(fee).toFixed(),
    targets: [{ addresses: [tx.Destination!], isAddress: true, amount, n: 0 }],
  };
};
