/*
 * Maps coin symbols to address formats. The "satisfies" clause demands an entry for each
 * bitcoin-like symbol in NETWORKS, while the declared type is partial, so looking up 'eth' gives
 * undefined.
 */
import { type Network, networks } from '@orvel/utxo';
import type { BitcoinSymbol, NetworkSymbol } from './NETWORKS.ts';

/**
 * The base for coins without a format of their own: what they don't override stays bitcoin's.
 */
const { bitcoin } = networks;

/** What the addresses and transactions of each bitcoin-like coin are made of. */
export const BITCOIN_FORMATS: Partial<Record<NetworkSymbol, Network>> = {
  btc: bitcoin,
  test: networks.testnet,
  regtest: networks.regtest,
  ltc: networks.litecoin,
  bch: networks.bitcoincash,
  btg: networks.bitcoingold,
  dash: networks.dash,
  zec: networks.zcash,
  dgb: { ...bitcoin, pubKeyHash: 0x1e, scriptHash: 0x3f, bech32: 'dgb' },
  doge: { ...bitcoin, pubKeyHash: 0x1e, scriptHash: 0x16, bech32: '' },
  nmc: { ...bitcoin, pubKeyHash: 0x34, scriptHash: 0x0d, bech32: '' },
  vtc: { ...bitcoin, pubKeyHash: 0x47, scriptHash: 0x05, bech32: 'vtc' },
} satisfies Record<BitcoinSymbol, Network>;
