/*
 * Derives a transaction's id from its signed hex, with the hash that the account's network type
 * calls for, so no server has to tell it.
 */
import { sha512 } from '@noble/hashes/sha2.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { Transaction } from '@orvel/utxo';
import type { Account } from '../../state/wallet/Account.ts';
import { BITCOIN_FORMATS } from '../../tables/BITCOIN_FORMATS.ts';
import { toPlainHex } from '../transaction/outputData.ts';

/** "TXN" and a zero. */
const LEDGER_PREFIX = '54584e00';

/** The id under which the network will know a signed transaction. */
export const getTxid = (
  tx: string,
  { networkType, symbol }: Pick<Account, 'networkType' | 'symbol'>,
): string => {
  switch (networkType) {
    case 'bitcoin':
      return Transaction.fromHex(tx, { network: BITCOIN_FORMATS[symbol] }).getId();
    case 'ethereum':
      // bytesToHex writes bare digits, so the 0x goes back on afterwards.
      return `0x${bytesToHex(keccak_256(hexToBytes(toPlainHex(tx))))}`;
    case 'ripple':
      // Half of a SHA-512: 32 of its 64 bytes, written as 64 capital hex digits.
      return bytesToHex(sha512(hexToBytes(LEDGER_PREFIX + tx)).slice(0, 32)).toUpperCase();
  }
};
