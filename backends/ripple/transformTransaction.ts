import { decimal } from '../decimal.ts';
import { readAddress, readAmount, readCount, readHeight, readId, readRecord } from '../fields.ts';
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

/** A closed account leaves the rest of its balance to another one. */
const PAYMENTS = ['Payment', 'AccountDelete'];
const PARTIAL_PAYMENT = 0x00020000;

/**
 * The drops that arrived. A partial payment may promise any `Amount` and deliver next to nothing, so it counts
 * only once the ledger says what arrived.
 */
const getDelivered = ({ Amount, Flags, meta }: LedgerTransaction): string | undefined => {
  const delivered = readRecord(meta)?.delivered_amount ?? 'unavailable';
  if (delivered !== 'unavailable') return readAmount(delivered);
  return (readCount(Flags) ?? 0) & PARTIAL_PAYMENT ? '0' : readAmount(Amount);
};

/** What a transaction did, seen from an account. Nothing when it has no id. */
export const transformTransaction = (
  descriptor: string,
  answer: LedgerTransaction,
): AccountTransaction | undefined => {
  const tx = readRecord(answer) as LedgerTransaction | undefined;
  const txid = readId(tx?.hash);
  if (!tx || !txid) return undefined;
  const common = {
    txid,
    blockTime: readCount(tx.date),
    blockHeight: readHeight(tx.ledger_index),
    blockHash: txid,
    tokens: [],
    details: { vin: [], vout: [], size: 0, totalInput: '0', totalOutput: '0' },
  };
  const [sender, receiver] = [readAddress(tx.Account), readAddress(tx.Destination)];
  const isSent = sender === descriptor;
  // The ledger lists whatever touches an account, such as payments of others that cross its offers.
  if (!PAYMENTS.includes(tx.TransactionType) || !receiver || (!isSent && receiver !== descriptor)) {
    return { ...common, type: 'unknown', amount: '0', fee: '0', totalSpent: '0', targets: [] };
  }
  const result = readRecord(tx.meta)?.TransactionResult;
  const isFailed = typeof result === 'string' && result !== 'tesSUCCESS';
  const delivered = isFailed ? '0' : getDelivered(tx);
  const amount = delivered ?? '0';
  const fee = readAmount(tx.Fee) ?? '0';
  return {
    ...common,
    type: isSent ? 'sent' : 'recv',
    isFailed: isFailed || undefined,
    amount,
    fee,
    totalSpent: delivered === undefined ? '0' : decimal(delivered).plus(fee).toFixed(),
    targets: [{ addresses: [receiver], isAddress: true, amount, n: 0 }],
  };
};
