/*
 * Picks the serialisation format from the network and gives it to TransactionBase, which does the
 * sizing, writing and hashing. Parsing starts here: fromBuffer creates a transaction with its
 * defaults, then lets the same format fill it from a reader.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { BufferReader } from '../BufferReader.ts';
import type { Bytes } from '../bytes.ts';
import { isNetworkType, type Network } from '../networks.ts';
import { bitcoinFormat } from './bitcoin.ts';
import { dashFormat } from './dash.ts';
import { decredFormat } from './decred.ts';
import type { TransactionFormat } from './format.ts';
import { peercoinFormat } from './peercoin.ts';
import { isCoinbaseHash, TransactionBase } from './TransactionBase.ts';
import type { TransactionOptions } from './TransactionData.ts';
import { zcashFormat } from './zcash.ts';

/**
 * The first family that matches the network wins; a network that matches none of them gets the
 * bitcoin format.
 */
const FORMATS: [family: string, format: TransactionFormat][] = [
  ['dash', dashFormat],
  ['decred', decredFormat],
  ['peercoin', peercoinFormat],
  ['zcash', zcashFormat],
];

const formatOf = (network: Network | undefined): TransactionFormat =>
  FORMATS.find(([family]) => isNetworkType(family, network))?.[1] ?? bitcoinFormat;

/** A transaction in the format of its network. */
export class Transaction extends TransactionBase {
  constructor(options: TransactionOptions = {}) {
    super(options, formatOf(options.network));
  }

  static fromBuffer(bytes: Bytes, options: TransactionOptions = {}): Transaction {
    const tx = new Transaction(options);
    const reader = new BufferReader(bytes);
    formatOf(options.network).read(tx, reader);
    // Bytes left over are an error unless nostrict is set, which lets a caller read transactions
    // that stand one after another.
    if (!options.nostrict && reader.offset !== bytes.length)
      throw new Error('Transaction has unexpected data');
    return tx;
  }

  static fromHex(hex: string, options: TransactionOptions = {}): Transaction {
    // Overrides nostrict from the caller, so hex text has to hold exactly one transaction.
    return Transaction.fromBuffer(hexToBytes(hex), { ...options, nostrict: false });
  }

  static isCoinbaseHash(hash: Bytes): boolean {
    return isCoinbaseHash(hash);
  }
}
