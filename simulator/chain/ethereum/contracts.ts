export interface Token {
  contract: string;
  name: string;
  symbol: string;
  decimals: number;
}

/** The tokens of every Ethereum-like chain here. */
export const TOKENS = {
  LOC: {
    contract: '0x7c9e1d5a0b3f4826e8ad2c6b91f05e3d4a8b7c60',
    name: 'Local Token',
    symbol: 'LOC',
    decimals: 6,
  },
  USDT: {
    contract: '0xdac17f958d2ee523a2206206994597c13d831ec7',
    name: 'Tether USD',
    symbol: 'USDT',
    decimals: 6,
  },
  DAI: {
    contract: '0x6b175474e89094c44da98b954eedeac495271d0f',
    name: 'Dai Stablecoin',
    symbol: 'DAI',
    decimals: 18,
  },
  // Worthless, and bears a coin's ticker in the hope of being taken for it.
  BTC: {
    contract: '0x3b0c52f1d8e94a67b5c2a90d41e7f8365ca1d2e4',
    name: 'Bitcoin Reward',
    symbol: 'BTC',
    decimals: 8,
  },
} satisfies Record<string, Token>;

export type TokenSymbol = keyof typeof TOKENS;

export const CONTRACTS = {
  /** Its `deposit(token, amount)` takes the caller's tokens, although the call goes to no token. */
  pool: '0x51f3a7c09d2e48b6a1c7e5f40b93d8262e6fa0c1',
  /** Every call of it fails, and so does every estimate. */
  failing: '0xbad0c4e1975a3f28d6b0e47c1a59f3820d7e6b14',
};

export const SELECTORS = { transfer: '0xa9059cbb', approve: '0x095ea7b3', deposit: '0x47e7ef24' };

export const findToken = (contract: string): Token | undefined =>
  Object.values(TOKENS).find((token) => token.contract === contract.toLowerCase());

/** The data of a call that takes an address and numbers. */
export const writeCall = (name: keyof typeof SELECTORS, address: string, ...numbers: bigint[]): string =>
  SELECTORS[name] + [BigInt(address), ...numbers].map((word) => word.toString(16).padStart(64, '0')).join('');

export function readCall(name: keyof typeof SELECTORS, data: string) {
  const call = new RegExp(`^${SELECTORS[name]}0{24}(.{40})(.{64})`).exec(data.toLowerCase());
  return call ? { address: `0x${call[1]}`, value: BigInt(`0x${call[2]}`) } : undefined;
}
