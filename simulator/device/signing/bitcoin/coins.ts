/*
 * Holds the parameters of each supported coin, with the hashing, base58 and amount formatting that
 * depend on them. A request names a coin, findCoin looks it up, and the entry is then handed to
 * the other functions. Optional fields matter by their absence as well: a coin without them lacks
 * that address form or key version. Here the decred format is what swaps SHA-256 for BLAKE-256.
 */
import { blake256 } from '@noble/hashes/blake1.js';
import { ripemd160 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { createBase58check } from '@scure/base';
import type { Conversation } from '../../conversation.ts';

export type TxFormat = 'bitcoin' | 'dash' | 'decred' | 'peercoin' | 'zcash';

export interface Coin {
  /**
   * Compared exactly, case included, when a coin is looked up.
   */
  name: string;
  shortcut: string;
  /**
   * Digits after the point in a shown amount. It must be above 0, because formatAmount slices by
   * its negative.
   */
  decimals: number;
  format: TxFormat;
  /** Address versions; one above 255 takes two bytes. */
  pubKeyHash: number;
  scriptHash: number;
  /**
   * The prefix of witness addresses. In the table, the coins that have it are the same ones that
   * have xpubNested and xpubNative.
   */
  bech32?: string;
  /**
   * When set, addresses are encoded in this form instead of base58.
   */
  cashAddress?: string;
  /** Versions of extended public keys: plain, segwit in P2SH, native segwit. */
  xpub: number;
  xpubNested?: number;
  xpubNative?: number;
  /**
   * Set for Bitcoin, Testnet and Regtest only.
   */
  taproot?: boolean;
  /** Coins that split from bitcoin sign with the BIP143 digest and this id. */
  forkId?: number;
  /**
   * Ends in a line break, which is part of the text.
   */
  messageHeader: string;
  /** The dearest rate that needs no question of its own, in the smallest unit per 1000 bytes. */
  maxFee: number;
}

/**
 * Defaults that the entries spread first, so that their own fields can replace them: Peercoin sets
 * decimals to 6, and Dash sets its own format and header. Entries that give no header, such as
 * Bcash, keep Bitcoin's. The const assertion keeps format a literal that fits TxFormat.
 */
const bitcoin = { decimals: 8, format: 'bitcoin', messageHeader: 'Bitcoin Signed Message:\n' } as const;
/**
 * Shared by several coins, so the version of an extended key does not tell which coin it belongs
 * to.
 */
const mainKeys = { xpub: 0x0488b21e, xpubNested: 0x049d7cb2, xpubNative: 0x04b24746 };
const testKeys = { xpub: 0x043587cf, xpubNested: 0x044a5262, xpubNative: 0x045f1cf6 };
const testnet = { ...bitcoin, ...testKeys, pubKeyHash: 111, scriptHash: 196, taproot: true };

/**
 * Within an entry the later field wins, so a spread placed after a field would override it. The
 * name must be unique, as the lookup takes the first match. A forkId of 0 is a real value, so its
 * presence has to be tested against undefined and not by truth. Rates follow the coin's smallest
 * unit: 2,000,000 for Bitcoin means 2,000 satoshi per byte.
 */
const coins: Coin[] = [
  {
    ...bitcoin,
    ...mainKeys,
    name: 'Bitcoin',
    maxFee: 2_000_000,
    shortcut: 'BTC',
    pubKeyHash: 0,
    scriptHash: 5,
    bech32: 'bc',
    taproot: true,
  },
  { ...testnet, name: 'Testnet', maxFee: 10_000_000, shortcut: 'TEST', bech32: 'tb' },
  { ...testnet, name: 'Regtest', maxFee: 10_000_000, shortcut: 'REGTEST', bech32: 'bcrt' },
  {
    ...bitcoin,
    name: 'Litecoin',
    maxFee: 67_000_000,
    shortcut: 'LTC',
    pubKeyHash: 48,
    scriptHash: 50,
    bech32: 'ltc',
    xpub: 0x019da462,
    xpubNested: 0x01b26ef6,
    xpubNative: 0x04b24746,
    messageHeader: 'Litecoin Signed Message:\n',
  },
  {
    ...bitcoin,
    name: 'Bcash',
    maxFee: 14_000_000,
    shortcut: 'BCH',
    pubKeyHash: 0,
    scriptHash: 5,
    cashAddress: 'bitcoincash',
    xpub: mainKeys.xpub,
    forkId: 0,
  },
  {
    ...bitcoin,
    name: 'Bcash Testnet',
    maxFee: 10_000_000,
    shortcut: 'TBCH',
    pubKeyHash: 111,
    scriptHash: 196,
    cashAddress: 'bchtest',
    xpub: testKeys.xpub,
    forkId: 0,
  },
  {
    ...bitcoin,
    ...mainKeys,
    name: 'Bgold',
    maxFee: 380_000_000,
    shortcut: 'BTG',
    pubKeyHash: 38,
    scriptHash: 23,
    bech32: 'btg',
    forkId: 79,
    messageHeader: 'Bitcoin Gold Signed Message:\n',
  },
  {
    ...bitcoin,
    name: 'Dash',
    maxFee: 45_000_000,
    shortcut: 'DASH',
    format: 'dash',
    pubKeyHash: 76,
    scriptHash: 16,
    xpub: 0x02fe52cc,
    messageHeader: 'DarkCoin Signed Message:\n',
  },
  {
    ...bitcoin,
    ...mainKeys,
    name: 'DigiByte',
    maxFee: 130_000_000_000,
    shortcut: 'DGB',
    pubKeyHash: 30,
    scriptHash: 63,
    bech32: 'dgb',
    messageHeader: 'DigiByte Signed Message:\n',
  },
  {
    ...bitcoin,
    name: 'Dogecoin',
    maxFee: 1_200_000_000_000,
    shortcut: 'DOGE',
    pubKeyHash: 30,
    scriptHash: 22,
    xpub: 0x02facafd,
    messageHeader: 'Dogecoin Signed Message:\n',
  },
  {
    ...bitcoin,
    name: 'Namecoin',
    maxFee: 8_700_000_000,
    shortcut: 'NMC',
    pubKeyHash: 52,
    scriptHash: 13,
    xpub: mainKeys.xpub,
    messageHeader: 'Namecoin Signed Message:\n',
  },
  {
    ...bitcoin,
    ...mainKeys,
    name: 'Vertcoin',
    maxFee: 5_200_000_000,
    shortcut: 'VTC',
    pubKeyHash: 71,
    scriptHash: 5,
    bech32: 'vtc',
    messageHeader: 'Vertcoin Signed Message:\n',
  },
  {
    ...bitcoin,
    name: 'Zcash',
    maxFee: 19_000_000,
    shortcut: 'ZEC',
    format: 'zcash',
    pubKeyHash: 0x1cb8,
    scriptHash: 0x1cbd,
    xpub: mainKeys.xpub,
    messageHeader: 'Zcash Signed Message:\n',
  },
  {
    ...bitcoin,
    name: 'Zcash Testnet',
    maxFee: 10_000_000,
    shortcut: 'TAZ',
    format: 'zcash',
    pubKeyHash: 0x1d25,
    scriptHash: 0x1cba,
    xpub: testKeys.xpub,
    messageHeader: 'Zcash Signed Message:\n',
  },
  {
    ...bitcoin,
    name: 'Peercoin',
    maxFee: 13_000_000_000,
    shortcut: 'PPC',
    decimals: 6,
    format: 'peercoin',
    pubKeyHash: 55,
    scriptHash: 117,
    bech32: 'pc',
    ...mainKeys,
    messageHeader: 'Peercoin Signed Message:\n',
  },
  {
    ...bitcoin,
    name: 'Decred',
    maxFee: 220_000_000,
    shortcut: 'DCR',
    format: 'decred',
    pubKeyHash: 0x073f,
    scriptHash: 0x071a,
    xpub: 0x02fda926,
    messageHeader: 'Decred Signed Message:\n',
  },
  {
    ...bitcoin,
    name: 'Decred Testnet',
    maxFee: 10_000_000,
    shortcut: 'TDCR',
    format: 'decred',
    pubKeyHash: 0x0f21,
    scriptHash: 0x0efc,
    xpub: 0x043587d1,
    messageHeader: 'Decred Signed Message:\n',
  },
];

/**
 * A missing, null or empty name means Bitcoin; an unknown one ends the request with a failure
 * instead of returning.
 */
export const findCoin = (device: Conversation, name?: string | null): Coin =>
  coins.find((coin) => coin.name === (name || 'Bitcoin')) ??
  device.fail('Failure_DataError', 'Invalid coin name');

/** The coin's hash of transactions and messages. */
export const coinHash = (coin: Coin, bytes: Uint8Array): Uint8Array =>
  coin.format === 'decred' ? blake256(bytes) : sha256(sha256(bytes));

/** The hash that an address or a key's fingerprint is made of. */
export const keyHash = (coin: Coin, bytes: Uint8Array): Uint8Array =>
  ripemd160(coin.format === 'decred' ? blake256(bytes) : sha256(bytes));

/** Base58 with the coin's checksum. */
export const base58check = (coin: Coin) =>
  createBase58check(
    coin.format === 'decred' ? (bytes: Uint8Array) => blake256(bytes) : (bytes: Uint8Array) => sha256(bytes),
  );

/**
 * Works on the digits as text, so that large amounts lose nothing to floating point.
 */
export const formatAmount = (coin: Coin, amount: bigint): string => {
  // Padding to one digit more than the decimals guarantees a digit before the point: 5 becomes
  // '000000005' with 8 decimals and ends as '0.00000005 BTC'.
  const digits = amount.toString().padStart(coin.decimals + 1, '0');
  // Trailing zeros are dropped, so 150000000 leaves '5' and gives '1.5 BTC'.
  const fraction = digits.slice(-coin.decimals).replace(/0+$/, '');
  // For a whole amount the fraction is empty and the point is left out too: 100000000 gives '1
  // BTC'.
  return `${digits.slice(0, -coin.decimals)}${fraction && `.${fraction}`} ${coin.shortcut}`;
};
