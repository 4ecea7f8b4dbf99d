/*
 * Lists the coins and their account types, one row for each pair, and derives the symbol types
 * from the rows themselves. Rows are put together by spreading: constants for a network type, then
 * for a coin, then the row's own fields, where the later value wins. "as const satisfies" checks
 * each row against NetworkRow and still keeps its literal symbol. A new symbol therefore widens
 * NetworkSymbol by itself, and one of type "bitcoin" also needs an entry in BITCOIN_FORMATS.
 */
import type { MessageId } from '@orvel/content';

export type NetworkType = 'bitcoin' | 'ethereum' | 'ripple';
/**
 * "normal" is never written in a row: its absence there means it.
 */
export type AccountType = 'normal' | 'taproot' | 'segwit' | 'legacy';

export interface Explorer {
  /** What a transaction id is appended to. */
  tx: string;
  /** What an account's descriptor is appended to. */
  account: string;
}

/**
 * A symbol alone doesn't name a row: 'btc' has four. It takes the account type as well.
 */
interface NetworkRow {
  name: string;
  networkType: NetworkType;
  /** In lower case; the account types of a coin share it. */
  symbol: string;
  /** Absent for a coin's normal accounts, whose row comes first. */
  accountType?: Exclude<AccountType, 'normal'>;
  /** The letter "i" stands for the account's index. */
  bip43Path: string;
  /** Of the smallest unit. */
  decimals: number;
  /**
   * Given in the ethereum rows only, where it keeps a transaction signed for one chain from
   * counting on another.
   */
  chainId?: number;
  /** A block takes only what pays its base fee, which may rise by an eighth with each. */
  hasBaseFee?: true;
  /**
   * True or absent, so a test for truth is enough.
   */
  testnet?: true;
  label?: MessageId;
  tooltip?: MessageId;
  explorer: Explorer;
  /**
   * Absent in the XRP rows, so readers must allow for undefined.
   */
  features?: readonly ('rbf' | 'sign-verify')[];
  isHidden?: boolean;
}

/**
 * The symbol becomes part of the host name. Both results end in a slash, as the id is appended
 * directly. Ethereum coins pass 'address', since their accounts are addresses and not extended
 * public keys.
 */
const getIndexer = (symbol: string, account = 'xpub'): Explorer => ({
  tx: `https://${symbol}1.tallymoor.example/tx/`,
  account: `https://${symbol}1.tallymoor.example/${account}/`,
});

/**
 * A regtest chain is private, so its explorer is expected on the user's own machine.
 */
const LOCAL = { tx: 'http://localhost:19121/tx/', account: 'http://localhost:19121/xpub/' };
const XRP = { tx: 'https://xrp-explorer.example/tx/', account: 'https://xrp-explorer.example/account/' };
const XRP_TEST = {
  tx: 'https://xrp-testnet-explorer.example/explorer/',
  account: 'https://xrp-testnet-explorer.example/explorer/',
};

/**
 * Features belong to the row and not just to the coin: bitcoin's taproot rows have RBF without
 * SIGN, the others have both.
 */
const SIGN = ['sign-verify'] as const;
const RBF = ['rbf'] as const;
const BOTH = ['rbf', 'sign-verify'] as const;
/**
 * Spread into every test coin, so that they share one label.
 */
const TEST = { testnet: true, label: 'TR_TESTNET_COINS_LABEL' } as const;

/**
 * With 8 decimals, 150,000,000 units are 1.5 coins.
 */
const bitcoin = { networkType: 'bitcoin', decimals: 8 } as const;
/**
 * One coin is 10^18 units, beyond the 2^53 up to which a JavaScript number counts every integer
 * exactly.
 */
const ethereum = { networkType: 'ethereum', decimals: 18 } as const;
const ripple = { networkType: 'ripple', decimals: 6 } as const;

/**
 * Bases for the coins that have several rows. This one leaves features out, as its rows differ in
 * them; the next four share theirs.
 */
const btc = { ...bitcoin, symbol: 'btc', explorer: getIndexer('btc') } as const;
const ltc = { ...bitcoin, symbol: 'ltc', explorer: getIndexer('ltc'), features: SIGN } as const;
const btg = { ...bitcoin, symbol: 'btg', explorer: getIndexer('btg'), features: SIGN } as const;
const dgb = { ...bitcoin, symbol: 'dgb', explorer: getIndexer('dgb'), features: SIGN } as const;
const vtc = { ...bitcoin, symbol: 'vtc', explorer: getIndexer('vtc'), features: SIGN } as const;
const test = { ...bitcoin, ...TEST, symbol: 'test', explorer: getIndexer('test') } as const;
/**
 * Its paths are the same as those of the testnet rows, so a path can't tell which of the two coins
 * it belongs to.
 */
const regtest = { ...bitcoin, ...TEST, symbol: 'regtest', explorer: LOCAL } as const;

// biome-ignore format: one row a line
const ROWS = [
  { ...btc, name: 'Bitcoin', bip43Path: "m/84'/0'/i'", features: BOTH },
  { ...btc, name: 'Bitcoin (Taproot)', accountType: 'taproot', bip43Path: "m/86'/0'/i'", features: RBF },
  { ...btc, name: 'Bitcoin (Legacy Segwit)', accountType: 'segwit', bip43Path: "m/49'/0'/i'", features: BOTH },
  { ...btc, name: 'Bitcoin (Legacy)', accountType: 'legacy', bip43Path: "m/44'/0'/i'", features: BOTH },
  { ...ltc, name: 'Litecoin', bip43Path: "m/84'/2'/i'" },
  { ...ltc, name: 'Litecoin (segwit)', accountType: 'segwit', bip43Path: "m/49'/2'/i'" },
  { ...ltc, name: 'Litecoin (legacy)', accountType: 'legacy', bip43Path: "m/44'/2'/i'" },
  { ...ethereum, name: 'Ethereum', symbol: 'eth', bip43Path: "m/44'/60'/0'/0/i", chainId: 1, hasBaseFee: true, label: 'TR_NETWORK_ETHEREUM_LABEL', tooltip: 'TR_NETWORK_ETHEREUM_TOOLTIP', explorer: getIndexer('eth', 'address'), features: SIGN },
  { ...ethereum, name: 'Ethereum Classic', symbol: 'etc', bip43Path: "m/44'/61'/0'/0/i", chainId: 61, explorer: getIndexer('etc', 'address'), features: SIGN },
  { ...ripple, name: 'XRP', symbol: 'xrp', bip43Path: "m/44'/144'/i'/0/0", explorer: XRP },
  { ...bitcoin, name: 'Bitcoin Cash', symbol: 'bch', bip43Path: "m/44'/145'/i'", explorer: getIndexer('bch'), features: SIGN },
  { ...btg, name: 'Bitcoin Gold', bip43Path: "m/49'/156'/i'" },
  { ...btg, name: 'Bitcoin Gold (legacy)', accountType: 'legacy', bip43Path: "m/44'/156'/i'" },
  { ...bitcoin, name: 'Dash', symbol: 'dash', bip43Path: "m/44'/5'/i'", explorer: getIndexer('dash'), features: SIGN },
  { ...dgb, name: 'DigiByte', bip43Path: "m/49'/20'/i'" },
  { ...dgb, name: 'DigiByte (legacy)', accountType: 'legacy', bip43Path: "m/44'/20'/i'" },
  { ...bitcoin, name: 'Dogecoin', symbol: 'doge', bip43Path: "m/44'/3'/i'", explorer: getIndexer('doge'), features: SIGN },
  { ...bitcoin, name: 'Namecoin', symbol: 'nmc', bip43Path: "m/44'/7'/i'", explorer: getIndexer('nmc'), features: SIGN },
  { ...vtc, name: 'Vertcoin', bip43Path: "m/49'/28'/i'" },
  { ...vtc, name: 'Vertcoin (legacy)', accountType: 'legacy', bip43Path: "m/44'/28'/i'" },
  { ...bitcoin, name: 'Zcash', symbol: 'zec', bip43Path: "m/44'/133'/i'", explorer: getIndexer('zec'), features: SIGN },
  { ...test, name: 'Bitcoin Testnet', bip43Path: "m/84'/1'/i'", features: BOTH },
  { ...test, name: 'Bitcoin Testnet (taproot)', accountType: 'taproot', bip43Path: "m/86'/1'/i'", features: RBF },
  { ...test, name: 'Bitcoin Testnet (segwit)', accountType: 'segwit', bip43Path: "m/49'/1'/i'", features: BOTH },
  { ...test, name: 'Bitcoin Testnet (legacy)', accountType: 'legacy', bip43Path: "m/44'/1'/i'", features: BOTH },
  { ...regtest, name: 'Bitcoin Regtest', bip43Path: "m/84'/1'/i'", features: BOTH },
  { ...regtest, name: 'Bitcoin Regtest (taproot)', accountType: 'taproot', bip43Path: "m/86'/1'/i'", features: RBF },
  { ...regtest, name: 'Bitcoin Regtest (segwit)', accountType: 'segwit', bip43Path: "m/49'/1'/i'", features: BOTH },
  { ...regtest, name: 'Bitcoin Regtest (legacy)', accountType: 'legacy', bip43Path: "m/44'/1'/i'", features: BOTH },
  { ...ethereum, ...TEST, name: 'Ethereum Ropsten', symbol: 'trop', bip43Path: "m/44'/1'/0'/0/i", chainId: 3, hasBaseFee: true, explorer: getIndexer('trop', 'address'), features: SIGN },
  { ...ripple, ...TEST, name: 'XRP Testnet', symbol: 'txrp', bip43Path: "m/44'/144'/i'/0/0", explorer: XRP_TEST },
] as const satisfies readonly NetworkRow[];

/**
 * Repeated symbols collapse: the four 'btc' rows add one member to the union.
 */
export type NetworkSymbol = (typeof ROWS)[number]['symbol'];
/**
 * Picks the rows by their literal networkType, which the spread constants keep only because they
 * are "as const".
 */
export type BitcoinSymbol = Extract<(typeof ROWS)[number], { networkType: 'bitcoin' }>['symbol'];
/**
 * A row with its symbol narrowed from any string to the known ones.
 */
export type NetworkEntry = Omit<NetworkRow, 'symbol'> & { symbol: NetworkSymbol };

/** What the application offers, in the order of every list of coins and accounts. */
export const NETWORKS: readonly NetworkEntry[] = ROWS;

/** One row for each coin: that of its normal accounts. */
export const COIN_NETWORKS = NETWORKS.filter(({ accountType }) => !accountType);
