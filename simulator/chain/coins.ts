/**
 * The parameters of every chain that is served, from the chains' published ones. They are kept here on
 * purpose: a mistake in the application's own coin data has to meet a server that knows better.
 */

export interface BitcoinCoin {
  kind: 'bitcoin';
  name: string;
  shortcut: string;
  decimals: number;
  testnet: boolean;
  slip44: number;
  pubKeyHash: number;
  scriptHash: number;
  /** Human-readable part of segwit addresses. */
  bech32?: string;
  cashAddress?: string;
  /** Versions of extended public keys, by the kind of address that they stand for. */
  xpub: { legacy: number; nested?: number; native?: number };
  /** How transactions are written. */
  format: 'bitcoin' | 'peercoin' | 'zcash' | 'dash';
  /** Coins that split off with replay protection mix this into every signature hash. */
  forkId?: number;
  /** Branch ids that signature hashes of newer Zcash-like transactions are bound to, by version. */
  branchIds?: Record<number, number>;
  /** Satoshi per 1000 bytes that a payment usually costs. */
  fee: number;
  /** The least that nodes pass on, per 1000 bytes. */
  leastFee: number;
  /** Satoshi per byte that an output has to be worth, at what it costs to make and to spend it; 3 by default. */
  dustRate?: number;
  /** The smallest output, where it doesn't follow from the output's size. */
  leastOutput?: number;
  usd: number;
}

export interface EthereumCoin {
  kind: 'ethereum';
  name: string;
  shortcut: string;
  decimals: number;
  testnet: boolean;
  chainId: number;
  /** Wei per unit of gas. */
  fee: number;
  /** Blocks take nothing that pays less than their base fee. */
  hasBaseFee: boolean;
  usd: number;
}

export interface LedgerCoin {
  kind: 'ledger';
  name: string;
  shortcut: string;
  decimals: number;
  testnet: boolean;
  usd: number;
}

export type Coin = BitcoinCoin | EthereumCoin | LedgerCoin;

const MAIN = 0x0488b21e;
const MAIN_SEGWIT = { legacy: MAIN, nested: 0x049d7cb2, native: 0x04b24746 };
const TEST_SEGWIT = { legacy: 0x043587cf, nested: 0x044a5262, native: 0x045f1cf6 };

const bitcoinLike = (
  shortcut: string,
  name: string,
  slip44: number,
  [pubKeyHash, scriptHash]: [number, number],
  xpub: BitcoinCoin['xpub'],
  fee: number,
  usd: number,
  others: Partial<BitcoinCoin> = {},
): BitcoinCoin => ({
  kind: 'bitcoin',
  name,
  shortcut,
  decimals: 8,
  testnet: false,
  slip44,
  pubKeyHash,
  scriptHash,
  xpub,
  format: 'bitcoin',
  fee,
  leastFee: 1_000,
  usd,
  ...others,
});

const ethereumLike = (
  shortcut: string,
  name: string,
  chainId: number,
  fee: number,
  usd: number,
  { testnet = false, hasBaseFee = true } = {},
): EthereumCoin => ({
  kind: 'ethereum',
  name,
  shortcut,
  decimals: 18,
  testnet,
  chainId,
  fee,
  hasBaseFee,
  usd,
});

export const coins: Coin[] = [
  bitcoinLike('BTC', 'Bitcoin', 0, [0, 5], MAIN_SEGWIT, 20_000, 64_000, { bech32: 'bc' }),
  bitcoinLike('REGTEST', 'Regtest', 1, [111, 196], TEST_SEGWIT, 10_000, 20_000, {
    bech32: 'bcrt',
    testnet: true,
  }),
  bitcoinLike('TEST', 'Testnet', 1, [111, 196], TEST_SEGWIT, 10_000, 20_000, { bech32: 'tb', testnet: true }),
  bitcoinLike('ZNY', 'BitZeny', 123, [81, 5], MAIN_SEGWIT, 20_000, 0.002, { bech32: 'bz' }),
  bitcoinLike('BCH', 'Bitcoin Cash', 145, [0, 5], { legacy: MAIN }, 2_000, 250, {
    cashAddress: 'bitcoincash',
    forkId: 0,
  }),
  bitcoinLike('BTG', 'Bitcoin Gold', 156, [38, 23], MAIN_SEGWIT, 10_000, 15, { bech32: 'btg', forkId: 79 }),
  bitcoinLike('XRC', 'Bitcoin Rhodium', 10291, [61, 123], { legacy: MAIN }, 10_000, 0.2),
  bitcoinLike('DASH', 'Dash', 5, [76, 16], { legacy: 0x02fe52cc }, 10_000, 40, { format: 'dash' }),
  bitcoinLike('DGB', 'DigiByte', 20, [30, 63], MAIN_SEGWIT, 100_000, 0.01, {
    bech32: 'dgb',
    leastFee: 100_000,
    dustRate: 30,
  }),
  bitcoinLike('DOGE', 'Dogecoin', 3, [30, 22], { legacy: 0x02facafd }, 1_000_000, 0.08, {
    leastFee: 100_000,
    leastOutput: 1_000_000,
  }),
  bitcoinLike('FJC', 'Fujicoin', 75, [36, 16], MAIN_SEGWIT, 50_000_000, 0.0001, {
    bech32: 'fc',
    leastFee: 10_000_000,
  }),
  bitcoinLike('GAME', 'GameCredits', 101, [38, 62], MAIN_SEGWIT, 1_000_000, 0.01, {
    bech32: 'game',
    leastFee: 100_000,
  }),
  bitcoinLike('KOTO', 'Koto', 510, [0x1836, 0x183b], { legacy: MAIN }, 10_000, 0.001, {
    format: 'zcash',
    branchIds: { 3: 0x5ba81b19, 4: 0x2bb40e60 },
  }),
  bitcoinLike(
    'LTC',
    'Litecoin',
    2,
    [48, 50],
    { legacy: 0x019da462, nested: 0x01b26ef6, native: 0x04b24746 },
    100_000,
    80,
    { bech32: 'ltc', dustRate: 30 },
  ),
  bitcoinLike('MONA', 'Monacoin', 22, [50, 55], MAIN_SEGWIT, 1_000_000, 0.4, {
    bech32: 'mona',
    leastFee: 100_000,
  }),
  bitcoinLike('MUE', 'MonetaryUnit', 31, [16, 76], { legacy: MAIN }, 10_000, 0.001),
  bitcoinLike('NMC', 'Namecoin', 7, [52, 13], { legacy: MAIN }, 100_000, 1.5, { leastFee: 100_000 }),
  bitcoinLike('PPC', 'Peercoin', 6, [55, 117], MAIN_SEGWIT, 10_000, 0.5, {
    bech32: 'pc',
    leastFee: 10_000,
    leastOutput: 10_000,
    decimals: 6,
    format: 'peercoin',
  }),
  bitcoinLike('tPPC', 'Peercoin Testnet', 1, [111, 196], TEST_SEGWIT, 10_000, 0.5, {
    bech32: 'tpc',
    leastFee: 10_000,
    leastOutput: 10_000,
    decimals: 6,
    format: 'peercoin',
    testnet: true,
  }),
  bitcoinLike('POLIS', 'Polis', 1997, [55, 56], { legacy: 0x03e25d7e }, 10_000, 0.2),
  bitcoinLike('RVN', 'Ravencoin', 175, [60, 122], { legacy: MAIN }, 1_000_000, 0.02, { leastFee: 1_000_000 }),
  bitcoinLike('VTC', 'Vertcoin', 28, [71, 5], MAIN_SEGWIT, 100_000, 0.1, {
    bech32: 'vtc',
    leastFee: 100_000,
  }),
  bitcoinLike('ZEC', 'Zcash', 133, [0x1cb8, 0x1cbd], { legacy: MAIN }, 10_000, 30, {
    format: 'zcash',
    branchIds: { 3: 0x5ba81b19, 4: 0xe9ff75a6 },
  }),
  ethereumLike('ETH', 'Ethereum', 1, 20_000_000_000, 2_900),
  ethereumLike('ETC', 'Ethereum Classic', 61, 1_000_000_000, 20, { hasBaseFee: false }),
  ethereumLike('tROP', 'Ethereum Testnet Ropsten', 3, 5_000_000_000, 1_500, { testnet: true }),
  { kind: 'ledger', name: 'XRP', shortcut: 'XRP', decimals: 6, testnet: false, usd: 1.4 },
  { kind: 'ledger', name: 'XRP Testnet', shortcut: 'tXRP', decimals: 6, testnet: true, usd: 1.4 },
];
