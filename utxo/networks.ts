export interface Network {
  /** Header of signed messages; nothing here interprets it. */
  messagePrefix: string;
  /** Human-readable part of segwit addresses; empty or absent without segwit. */
  bech32?: string;
  /** Version numbers of extended keys. */
  bip32: { public: number; private: number };
  /** Versions of base58 addresses; above 255 they are written as two bytes. */
  pubKeyHash: number;
  scriptHash: number;
  /** Version of private keys in wallet import format. */
  wif: number;
  forkId?: number;
  /** Zcash-like networks: the consensus branch of each transaction version that can be read. */
  consensusBranchId?: Record<number, number>;
}

export type NetworkFamily = 'bitcoinCash' | 'dash' | 'decred' | 'peercoin' | 'zcash';

const MAIN_KEYS = { public: 0x0488b21e, private: 0x0488ade4 };
const TEST_KEYS = { public: 0x043587cf, private: 0x04358394 };

export const bitcoin: Network = {
  messagePrefix: '\x18Bitcoin Signed Message:\n',
  bech32: 'bc',
  bip32: MAIN_KEYS,
  pubKeyHash: 0x00,
  scriptHash: 0x05,
  wif: 0x80,
};

export const regtest: Network = {
  messagePrefix: '\x18Bitcoin Signed Message:\n',
  bech32: 'bcrt',
  bip32: TEST_KEYS,
  pubKeyHash: 0x6f,
  scriptHash: 0xc4,
  wif: 0xef,
};

export const testnet: Network = { ...regtest, bech32: 'tb' };

export const bitcoincash: Network = { ...bitcoin, bech32: '', forkId: 0 };

export const bitcoincashTest: Network = { ...regtest, bech32: '', forkId: 0 };

export const bitcoingold: Network = {
  messagePrefix: '\x1dBitcoin Gold Signed Message:\n',
  bech32: 'btg',
  bip32: MAIN_KEYS,
  pubKeyHash: 0x26,
  scriptHash: 0x17,
  wif: 0x80,
  forkId: 79,
};

export const litecoin: Network = {
  messagePrefix: '\x19Litecoin Signed Message:\n',
  bech32: 'ltc',
  bip32: { public: 0x019da462, private: 0x019d9cfe },
  pubKeyHash: 0x30,
  scriptHash: 0x32,
  wif: 0xb0,
};

export const litecoinTest: Network = {
  messagePrefix: '\x19Litecoin Signed Message:\n',
  bech32: 'tltc',
  bip32: TEST_KEYS,
  pubKeyHash: 0x6f,
  scriptHash: 0x3a,
  wif: 0xb0,
};

export const dash: Network = {
  messagePrefix: '\x19DarkCoin Signed Message:\n',
  bech32: '',
  bip32: { public: 0x02fe52cc, private: 0x02fe52f8 },
  pubKeyHash: 0x4c,
  scriptHash: 0x10,
  wif: 0xcc,
};

export const dashTest: Network = {
  messagePrefix: '\x19DarkCoin Signed Message:\n',
  bech32: '',
  bip32: TEST_KEYS,
  pubKeyHash: 0x8c,
  scriptHash: 0x13,
  wif: 0xef,
};

export const zcash: Network = {
  messagePrefix: '\x16ZCash Signed Message:\n',
  bech32: '',
  bip32: MAIN_KEYS,
  pubKeyHash: 0x1cb8,
  scriptHash: 0x1cbd,
  wif: 0x80,
  consensusBranchId: { 1: 0, 2: 0, 3: 0x5ba81b19, 4: 0xf5b9230b },
};

export const zcashTest: Network = {
  messagePrefix: '\x16ZCash Signed Message:\n',
  bech32: '',
  bip32: TEST_KEYS,
  pubKeyHash: 0x1d25,
  scriptHash: 0x1cba,
  wif: 0xef,
  consensusBranchId: { 1: 0, 2: 0, 3: 0x5ba81b19, 4: 0xf5b9230b },
};

export const peercoin: Network = {
  messagePrefix: '\x19Peercoin Signed Message:\n',
  bech32: 'pc',
  bip32: MAIN_KEYS,
  pubKeyHash: 0x37,
  scriptHash: 0x75,
  wif: 0x00,
};

export const peercoinTest: Network = {
  messagePrefix: '\x19Peercoin Signed Message:\n',
  bech32: 'tpc',
  bip32: TEST_KEYS,
  pubKeyHash: 0x6f,
  scriptHash: 0xc4,
  wif: 0x00,
};

export const komodo: Network = {
  messagePrefix: '\x17Komodo Signed Message:\n',
  bech32: '',
  bip32: MAIN_KEYS,
  pubKeyHash: 0x3c,
  scriptHash: 0x55,
  wif: 0xbc,
  consensusBranchId: { 1: 0, 2: 0, 3: 0x5ba81b19, 4: 0x76b809bb },
};

export const decred: Network = {
  messagePrefix: '\x17Decred Signed Message:\n',
  bech32: '',
  bip32: { public: 0x02fda926, private: 0x02fda4e8 },
  pubKeyHash: 0x073f,
  scriptHash: 0x071a,
  wif: 0x22de,
};

export const decredTest: Network = {
  messagePrefix: '\x17Decred Signed Message:\n',
  bech32: '',
  bip32: { public: 0x043587d1, private: 0x04358397 },
  pubKeyHash: 0x0f21,
  scriptHash: 0x0efc,
  wif: 0x230e,
};

export const decredSim: Network = {
  messagePrefix: '\x17Decred Signed Message:\n',
  bech32: '',
  bip32: { public: 0x0420bd3d, private: 0x0420b903 },
  pubKeyHash: 0x0e91,
  scriptHash: 0x0e6c,
  wif: 0x2307,
};

const FAMILIES = new Map<unknown, Network[]>([
  ['bitcoinCash', [bitcoincash, bitcoincashTest]],
  ['dash', [dash, dashTest]],
  ['decred', [decred, decredTest, decredSim]],
  ['peercoin', [peercoin, peercoinTest]],
  ['zcash', [zcash, zcashTest, komodo]],
] satisfies [NetworkFamily, Network[]][]);

/**
 * Whether a network belongs to a family. It compares values, since a coin's network is usually a record of
 * its own with the same versions as an entry of the table.
 */
export function isNetworkType(family: unknown, network: unknown): boolean {
  const given = network as Network | undefined | null;
  // Only what equals an entry in all its numbers can match, so their ranges need no check of their own.
  return (
    FAMILIES.get(family)?.some(
      (member) =>
        member.bip32.public === given?.bip32?.public &&
        member.bip32.private === given.bip32.private &&
        member.pubKeyHash === given.pubKeyHash &&
        member.scriptHash === given.scriptHash &&
        (member.bech32 || '') === (given.bech32 || '') &&
        (member.forkId || 0) === (given.forkId || 0),
    ) ?? false
  );
}
