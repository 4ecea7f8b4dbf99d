import { hexToBytes } from '@noble/hashes/utils.js';
import { encodeAccountID } from 'ripple-address-codec';

export interface SignedLedgerPayment {
  Account: string;
  Destination: string;
  /** In drops. */
  Amount: string;
  Fee: string;
  Sequence: number;
  Flags: number;
}

/** By the type and the number in the ledger's format. */
const FIELDS: Record<string, string> = {
  '1.2': 'TransactionType',
  '2.2': 'Flags',
  '2.4': 'Sequence',
  '6.1': 'Amount',
  '6.8': 'Fee',
  '8.1': 'Account',
  '8.3': 'Destination',
};

const BYTES: Record<number, number> = { 1: 2, 2: 4, 4: 16, 5: 32 };
const [AMOUNT, BLOB, ADDRESS] = [6, 7, 8];
const [DROPS, CURRENCY] = [8, 48];
/** Of an amount of drops the topmost bit is 0, and the next one tells that it isn't negative. */
const IS_CURRENCY = 0x80;
const DROPS_MASK = (1n << 62n) - 1n;

/** Reads a signed payment of XRP; nothing for any other transaction. */
export const readLedgerPayment = (hex: string): SignedLedgerPayment | undefined => {
  const bytes = hexToBytes(hex);
  const view = new DataView(bytes.buffer);
  const found: Record<string, unknown> = {};
  let offset = 0;
  while (offset < bytes.length) {
    const head = bytes[offset++]!;
    const type = head >> 4 || bytes[offset++]!;
    const field = head & 15 || bytes[offset++]!;
    // All that a payment has to have comes before the records and lists.
    if (type > ADDRESS) break;
    let length = BYTES[type];
    if (type === AMOUNT) length = bytes[offset]! & IS_CURRENCY ? CURRENCY : DROPS;
    // Keys, signatures and addresses are shorter than what takes a second byte for its length.
    if (type === BLOB || type === ADDRESS) length = bytes[offset++]!;
    if (length === undefined) return undefined;

    const name = FIELDS[`${type}.${field}`];
    if (name && type === ADDRESS) found[name] = encodeAccountID(bytes.slice(offset, offset + length));
    else if (name && length === DROPS) found[name] = String(view.getBigUint64(offset) & DROPS_MASK);
    else if (name && length === 4) found[name] = view.getUint32(offset);
    else if (name && length === 2) found[name] = view.getUint16(offset);
    offset += length;
  }
  const { TransactionType, Flags = 0, ...payment } = found;
  const isPayment = TransactionType === 0 && payment.Amount && payment.Destination;
  return isPayment ? ({ ...payment, Flags } as SignedLedgerPayment) : undefined;
};
