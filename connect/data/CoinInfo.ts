/*
 * Turns the raw coin lists of a JSON file into typed records and finds them by name or by
 * derivation path. `parseCoinsJson` has to run first: it checks and converts the entries and
 * appends them to three arrays in this module, which are empty until then. The lookups by name or
 * path go through `find`, which returns copies, while `getAllNetworks` and some capabilities give
 * out the stored records themselves. Further helpers derive a network with the key version that
 * suits an account's purpose.
 */
import type { Network } from '@orvel/utxo';

export interface Backend {
  /** "tallymoor" or "ripple": which worker speaks with the servers. */
  type: string;
  url: string[];
}

export interface CoinSupport {
  connect: boolean;
  orvel: boolean;
  /** The first firmware of each hardware model that knows the coin; false where none does. */
  brenik1: string | false;
  brenik2: string | false;
}

interface CoinCommon {
  veskar?: Backend;
  label: string;
  name: string;
  shortcut: string;
  /**
   * The coin type without the hardened bit, since `find` clears that bit in the path before
   * comparing. It isn't unique: several test networks share 1.
   */
  slip44: number;
  support: CoinSupport;
  decimals: number;
  /** Minutes between blocks; -1 when unknown. */
  blocktime: number;
  /**
   * For bitcoin-like coins this is a rate per byte, rounded from the limit per kilobyte. Misc
   * coins without known limits have -1 in both fields.
   */
  minFee: number;
  maxFee: number;
}

export interface BitcoinCoinInfo extends CoinCommon {
  type: 'bitcoin';
  cashAddrPrefix?: string;
  curveName: string;
  /** Level name to satoshi per byte. */
  defaultFees: Record<string, number>;
  dustLimit: number;
  forceBip143: boolean;
  hashGenesisBlock: string;
  maxAddressLength: number;
  maxFeeSatoshiKb: number;
  minAddressLength: number;
  minFeeSatoshiKb: number;
  segwit: boolean;
  /**
   * The ordinary public key version, which is also in `network.bip32.public`. The two optional
   * versions below replace it there for segwit accounts.
   */
  xPubMagic: number;
  xPubMagicSegwitNative?: number;
  xPubMagicSegwit?: number;
  taproot?: boolean;
  /**
   * What the utxo library needs to read and write addresses, keys and transactions of this coin.
   */
  network: Network;
  /**
   * True for the shortcuts BTC and TEST only, so Regtest isn't included.
   */
  isBitcoin: boolean;
  hasTimestamp: boolean;
  /**
   * The same number as `blocktime`.
   */
  blocks: number;
}

export interface EthereumCoinInfo extends CoinCommon {
  type: 'ethereum';
  chain: string;
  chainId: number;
  /** In wei and gas units, while `minFee` and `maxFee` are in GWEI. */
  defaultFees: { label: string; feePerUnit: string; feeLimit: string }[];
  rskip60: boolean;
  /**
   * Declared although it is never set, so that `network` can be read from any coin without
   * checking its type first.
   */
  network?: undefined;
}

/**
 * Covers two lists of the file, `misc` and `nem`, which share one array and differ here only in
 * `type`.
 */
export interface MiscCoinInfo extends CoinCommon {
  type: 'misc' | 'nem';
  curve: string;
  defaultFees: Record<string, number>;
  network?: undefined;
}

export type AnyCoinInfo = BitcoinCoinInfo | EthereumCoinInfo | MiscCoinInfo;

/**
 * An entry as it stands in the file, where null means that the coin lacks something. The types are
 * only asserted: what is really checked at run time are the fields listed in `NEEDED`.
 */
interface BitcoinEntry {
  address_type: number;
  address_type_p2sh: number;
  bech32_prefix: string | null;
  blocktime_seconds: number;
  cashaddr_prefix: string | null;
  coin_label: string;
  coin_name: string;
  coin_shortcut: string;
  consensus_branch_id: Record<string, number> | null;
  curve_name: string;
  decimals: number;
  default_fee_b: Record<string, number>;
  dust_limit: number;
  force_bip143: boolean;
  fork_id: number | null;
  hash_genesis_block: string;
  max_address_length: number;
  maxfee_kb: number;
  min_address_length: number;
  minfee_kb: number;
  segwit: boolean;
  signed_message_header: string;
  slip44: number;
  support: CoinSupport;
  taproot?: boolean;
  veskar: Backend | null;
  xprv_magic: number;
  xpub_magic: number;
  xpub_magic_segwit_native: number | null;
  xpub_magic_segwit_p2sh: number | null;
}

/**
 * The entry has no fees or fee limits, so `toEthereumCoin` gives every chain the same ones.
 */
interface EthereumEntry {
  veskar: Backend | null;
  chain: string;
  chain_id: number;
  name: string;
  shortcut: string;
  rskip60: boolean;
  slip44: number;
  support: CoinSupport;
}

interface MiscEntry {
  veskar: Backend | null;
  curve: string;
  name: string;
  shortcut: string;
  slip44: number;
  support: CoinSupport;
  decimals: number;
}

/**
 * Compared exactly, including case, so `tPPC` must keep its small first letter.
 */
const WITH_TIMESTAMP = ['CPC', 'PPC', 'tPPC'];

/**
 * Nulls become undefined through `??`, which lets a 0 or an empty string through as a real value.
 * The fee limits go from a kilobyte to a byte and are rounded: 2000000 becomes 2000, 1499 becomes
 * 1, and anything below 500 becomes 0.
 */
const toBitcoinCoin = (coin: BitcoinEntry): BitcoinCoinInfo => {
  // Seconds become whole minutes, with halves rounded up: 150 seconds are 2.5 minutes and give 3,
  // while 15 seconds give 0.
  const blocktime = Math.round(coin.blocktime_seconds / 60);
  return {
    type: 'bitcoin',
    veskar: coin.veskar ?? undefined,
    blocktime,
    cashAddrPrefix: coin.cashaddr_prefix ?? undefined,
    label: coin.coin_label,
    name: coin.coin_name,
    shortcut: coin.coin_shortcut,
    curveName: coin.curve_name,
    defaultFees: coin.default_fee_b,
    dustLimit: coin.dust_limit,
    forceBip143: coin.force_bip143,
    hashGenesisBlock: coin.hash_genesis_block,
    maxAddressLength: coin.max_address_length,
    maxFeeSatoshiKb: coin.maxfee_kb,
    minAddressLength: coin.min_address_length,
    minFeeSatoshiKb: coin.minfee_kb,
    segwit: coin.segwit,
    slip44: coin.slip44,
    support: coin.support,
    xPubMagic: coin.xpub_magic,
    xPubMagicSegwitNative: coin.xpub_magic_segwit_native ?? undefined,
    xPubMagicSegwit: coin.xpub_magic_segwit_p2sh ?? undefined,
    taproot: coin.taproot,
    network: {
      messagePrefix: coin.signed_message_header,
      bech32: coin.bech32_prefix ?? undefined,
      bip32: { public: coin.xpub_magic, private: coin.xprv_magic },
      pubKeyHash: coin.address_type,
      scriptHash: coin.address_type_p2sh,
      forkId: coin.fork_id ?? undefined,
      consensusBranchId: coin.consensus_branch_id ?? undefined,
      wif: 0,
    },
    isBitcoin: coin.coin_shortcut === 'BTC' || coin.coin_shortcut === 'TEST',
    hasTimestamp: WITH_TIMESTAMP.includes(coin.coin_shortcut),
    maxFee: Math.round(coin.maxfee_kb / 1000),
    minFee: Math.round(coin.minfee_kb / 1000),
    blocks: blocktime,
    decimals: coin.decimals,
  };
};

/**
 * The default price of 5000000000 wei is 5 GWEI and so lies between `minFee` and `maxFee`, which
 * are in GWEI. With the limit of 21000 gas, a plain transfer costs at most 105000000000000 wei.
 */
const toEthereumCoin = (coin: EthereumEntry): EthereumCoinInfo => ({
  type: 'ethereum',
  veskar: coin.veskar ?? undefined,
  blocktime: -1,
  chain: coin.chain,
  chainId: coin.chain_id,
  defaultFees: [{ label: 'normal', feePerUnit: '5000000000', feeLimit: '21000' }],
  minFee: 1,
  maxFee: 10000,
  label: coin.name,
  name: coin.name,
  shortcut: coin.shortcut,
  rskip60: coin.rskip60,
  slip44: coin.slip44,
  support: coin.support,
  network: undefined,
  decimals: 16,
});

/**
 * Takes the type first and returns the converter, so that one function can serve both lists in
 * `map`.
 */
const toMiscCoin =
  (type: 'misc' | 'nem') =>
  (coin: MiscEntry): MiscCoinInfo => {
    // Only the two Ripple coins have known fees. The shortcut is put in lower case first, so
    // `tXRP` matches too; the other coins get -1 for unknown.
    const isXrp = ['xrp', 'txrp'].includes(coin.shortcut.toLowerCase());
    return {
      type,
      veskar: coin.veskar ?? undefined,
      blocktime: -1,
      curve: coin.curve,
      defaultFees: { Normal: isXrp ? 12 : -1 },
      minFee: isXrp ? 10 : -1,
      maxFee: isXrp ? 10000 : -1,
      label: coin.name,
      name: coin.name,
      shortcut: coin.shortcut,
      slip44: coin.slip44,
      support: coin.support,
      network: undefined,
      decimals: coin.decimals,
    };
  };

/**
 * The records of the module, filled only through `add`. Their order matters, because a lookup
 * returns the first match, for example when several coins share a coin type.
 */
const bitcoinCoins: BitcoinCoinInfo[] = [];
const ethereumCoins: EthereumCoinInfo[] = [];
const miscCoins: MiscCoinInfo[] = [];

/** What a record can't do without: a wrong number here would make wrong addresses or paths. */
const NEEDED: Record<string, Record<string, 'string' | 'number' | 'object'>> = {
  bitcoin: {
    coin_shortcut: 'string',
    coin_name: 'string',
    coin_label: 'string',
    slip44: 'number',
    decimals: 'number',
    address_type: 'number',
    address_type_p2sh: 'number',
    xpub_magic: 'number',
    xprv_magic: 'number',
    dust_limit: 'number',
    default_fee_b: 'object',
    support: 'object',
  },
  eth: { shortcut: 'string', name: 'string', slip44: 'number', chain_id: 'number', support: 'object' },
  misc: { shortcut: 'string', name: 'string', slip44: 'number', decimals: 'number', support: 'object' },
  nem: { shortcut: 'string', name: 'string', slip44: 'number', decimals: 'number', support: 'object' },
};

/**
 * A list that is missing or null counts as empty, but any other value that isn't an array is an
 * error. `key` must be one of the keys of `NEEDED`. The first bad field stops the reading.
 */
function readList<Entry>(file: object, key: string): Entry[] {
  const list = (file as Record<string, unknown>)[key] ?? [];
  if (!Array.isArray(list)) throw new Error(`"${key}" is not a list of coins`);
  list.forEach((entry, index) => {
    for (const [field, kind] of Object.entries(NEEDED[key]!)) {
      // The optional access lets an entry that is itself null fail the check below like any other
      // bad entry, instead of causing a TypeError.
      const value = entry?.[field];
      // Null needs its own test because `typeof null` is 'object', so it would pass for `support`.
      if (value === null || typeof value !== kind) {
        // An entry without a shortcut is named by its position, counted from 0: the third one is
        // reported as coin "2".
        const name = entry?.coin_shortcut ?? entry?.shortcut ?? index;
        throw new Error(`coin "${name}" in the list "${key}" has no valid "${field}"`);
      }
    }
  });
  return list;
}

/** Coins that are known already stay as they are, so that reading the file again changes nothing. */
function add<Coin extends AnyCoinInfo>(known: Coin[], coins: Coin[]) {
  // The set is built before anything is pushed, so new coins are compared with the known ones and
  // not with each other. Case matters here, unlike in `find`.
  const shortcuts = new Set(known.map(({ shortcut }) => shortcut));
  known.push(...coins.filter(({ shortcut }) => !shortcuts.has(shortcut)));
}

export const parseCoinsJson = (file: object): void => {
  // One of the four lists is enough. The empty object stands in for a null file, which then fails
  // with this message too.
  if (!Object.keys(NEEDED).some((key) => Object.hasOwn(file ?? {}, key)))
    throw new Error('it has no list of coins');
  const bitcoin = readList<BitcoinEntry>(file, 'bitcoin').map(toBitcoinCoin);
  const ethereum = readList<EthereumEntry>(file, 'eth').map(toEthereumCoin);
  const misc = readList<MiscEntry>(file, 'misc').map(toMiscCoin('misc'));
  const nem = readList<MiscEntry>(file, 'nem').map(toMiscCoin('nem'));
  // Nothing is stored until all four lists have been read and converted, so an error in any of
  // them leaves the records as they were.
  add(bitcoinCoins, bitcoin);
  add(ethereumCoins, ethereum);
  add(miscCoins, [...misc, ...nem]);
};

/**
 * A deep copy by way of JSON, fit for plain data only. Fields that are undefined are missing from
 * the copy. Undefined itself is returned directly, because JSON has no text for it and parsing
 * would throw.
 */
export const cloneCoinInfo = <T>(value: T): T =>
  value === undefined ? value : JSON.parse(JSON.stringify(value));

type NameOrPath = string | readonly number[];

/**
 * Returns a copy of the first match or undefined. Text must equal one of the given names in full,
 * apart from case. For a path only the second part counts, so the purpose and the account play no
 * role.
 */
function find<Coin extends AnyCoinInfo>(
  coins: Coin[],
  nameOrPath: NameOrPath,
  names: (coin: Coin) => string[],
): Coin | undefined {
  if (typeof nameOrPath === 'string') {
    const text = nameOrPath.toLowerCase();
    return cloneCoinInfo(coins.find((coin) => names(coin).some((name) => name.toLowerCase() === text)));
  }
  // The mask clears the hardened bit: 0x80000000 + 60 becomes 60, and a plain 60 stays as it is. A
  // path with no second part starts from -1 and ends up as 2147483647. A default of 0 would find
  // Bitcoin instead.
  const coinType = (nameOrPath[1] ?? -1) & 0x7fffffff;
  return cloneCoinInfo(coins.find(({ slip44 }) => slip44 === coinType));
}

/**
 * Only bitcoin-like coins have a label of their own in the data, so only here is it searched as
 * well.
 */
export const getBitcoinNetwork = (nameOrPath: NameOrPath) =>
  find(bitcoinCoins, nameOrPath, ({ name, shortcut, label }) => [name, shortcut, label]);

export const getEthereumNetwork = (nameOrPath: NameOrPath) =>
  find(ethereumCoins, nameOrPath, ({ name, shortcut }) => [name, shortcut]);

export const getMiscNetwork = (nameOrPath: NameOrPath) =>
  find(miscCoins, nameOrPath, ({ name, shortcut }) => [name, shortcut]);

/**
 * The order decides between coins that share a name or coin type: a path with type 1 leads to a
 * bitcoin-like test coin before an Ethereum one is looked at.
 */
export const getCoinInfo = (nameOrPath: NameOrPath): AnyCoinInfo | undefined =>
  getBitcoinNetwork(nameOrPath) ?? getEthereumNetwork(nameOrPath) ?? getMiscNetwork(nameOrPath);

/**
 * Builds a new network with another public key version and leaves the given coin unchanged; the
 * private version stays the same. Returns undefined if the coin has no segwit or no such version,
 * so the caller can choose what to fall back on.
 */
const withPublicVersion = (coin: BitcoinCoinInfo, version?: number): Network | undefined =>
  coin.segwit && typeof version === 'number'
    ? { ...coin.network, bip32: { ...coin.network.bip32, public: version } }
    : undefined;

export const getSegwitNetwork = (coin: BitcoinCoinInfo) => withPublicVersion(coin, coin.xPubMagicSegwit);

export const getBech32Network = (coin: BitcoinCoinInfo) =>
  withPublicVersion(coin, coin.xPubMagicSegwitNative);

const HARDENED = 0x80000000;

/** The coin as an account of the path's purpose sees it: with the key versions of that kind of account. */
export const fixCoinInfoNetwork = (coin: BitcoinCoinInfo, path: readonly number[]): BitcoinCoinInfo => {
  // The copy comes first because its network or `segwit` is overwritten below, and the caller's
  // coin must stay as it is.
  const copy = cloneCoinInfo(coin);
  // Purpose 84 takes the native segwit version and 49 the nested one; a coin without that version
  // keeps its ordinary network. Any other purpose, such as 44 or 86, and an empty path keep the
  // network but lose `segwit`.
  if (path[0] === HARDENED + 84) copy.network = getBech32Network(copy) ?? copy.network;
  else if (path[0] === HARDENED + 49) copy.network = getSegwitNetwork(copy) ?? copy.network;
  else copy.segwit = false;
  return copy;
};

/**
 * Searches the Ethereum networks only, so the path of a coin that is just in another group gives
 * 'Unknown coin'.
 */
export const getCoinName = (path: readonly number[]) => getEthereumNetwork(path)?.name ?? 'Unknown coin';

/**
 * Keeps the first coin of each shortcut in the given order and drops empty places: BTC, undefined,
 * BTC, TEST becomes BTC, TEST. The coins are passed on without being copied.
 */
export const getUniqueNetworks = <Coin extends { shortcut: string }>(
  coins: (Coin | null | undefined)[],
): Coin[] =>
  coins.filter(
    (coin, index): coin is Coin =>
      !!coin && coins.findIndex((other) => other?.shortcut === coin.shortcut) === index,
  );

/** The module's own records: read them, don't change them. */
export const getAllNetworks = (): AnyCoinInfo[] => [...bitcoinCoins, ...ethereumCoins, ...miscCoins];

/**
 * Collects the coins of each capability in the order given and then removes repeats and misses.
 * The result can mix copies with stored records, because two of the cases return a whole array of
 * the module, so callers should only read it.
 */
export const getCoinInfoByCapability = (capabilities: string[]): AnyCoinInfo[] =>
  getUniqueNetworks(
    capabilities.flatMap((capability) => {
      switch (capability) {
        case 'Capability_Bitcoin':
          return [getBitcoinNetwork('Bitcoin'), getBitcoinNetwork('Testnet')];
        case 'Capability_Bitcoin_like':
          return bitcoinCoins;
        case 'Capability_Binance':
          return [getMiscNetwork('BNB')];
        case 'Capability_Ethereum':
          return ethereumCoins;
        case 'Capability_Ripple':
          return [getMiscNetwork('xrp'), getMiscNetwork('txrp')];
        default: {
          // The text between the first and the second underscore is tried as a coin name:
          // 'Capability_Cardano' gives 'Cardano'. An unknown name leaves undefined, which is
          // filtered out at the end, and text without an underscore gives no coin.
          const name = capability.split('_')[1];
          return name === undefined ? [] : [getCoinInfo(name)];
        }
      }
    }),
  );
