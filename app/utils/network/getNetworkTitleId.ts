/*
 * Turns a coin's symbol into the id of its translated name, with one common id for symbols that it
 * doesn't know.
 */
import type { MessageId } from '@orvel/content';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';

/**
 * The first half of the type makes the compiler demand a title for each NetworkSymbol; the second
 * lets any text be looked up.
 */
const TITLES: Record<NetworkSymbol, MessageId> & Record<string, MessageId> = {
  btc: 'TR_NETWORK_BITCOIN',
  test: 'TR_NETWORK_BITCOIN_TESTNET',
  regtest: 'TR_NETWORK_BITCOIN_REGTEST',
  bch: 'TR_NETWORK_BITCOIN_CASH',
  btg: 'TR_NETWORK_BITCOIN_GOLD',
  dash: 'TR_NETWORK_DASH',
  dgb: 'TR_NETWORK_DIGIBYTE',
  doge: 'TR_NETWORK_DOGECOIN',
  ltc: 'TR_NETWORK_LITECOIN',
  nmc: 'TR_NETWORK_NAMECOIN',
  vtc: 'TR_NETWORK_VERTCOIN',
  zec: 'TR_NETWORK_ZCASH',
  eth: 'TR_NETWORK_ETHEREUM',
  trop: 'TR_NETWORK_ETHEREUM_TESTNET',
  etc: 'TR_NETWORK_ETHEREUM_CLASSIC',
  xem: 'TR_NETWORK_NEM',
  xlm: 'TR_NETWORK_STELLAR',
  ada: 'TR_NETWORK_CARDANO',
  xtz: 'TR_NETWORK_TEZOS',
  xrp: 'TR_NETWORK_XRP',
  txrp: 'TR_NETWORK_XRP_TESTNET',
};

/** The name under which a coin is shown; the case of its symbol doesn't matter. */
export const getNetworkTitleId = (symbol: string): MessageId => {
  const key = symbol.toLowerCase();
  // A plain lookup of "constructor" would find what the object inherits, not a title.
  return Object.hasOwn(TITLES, key) ? TITLES[key]! : 'TR_NETWORK_UNKNOWN';
};
