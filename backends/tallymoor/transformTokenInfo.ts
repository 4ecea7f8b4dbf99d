import type { TallymoorToken, TokenInfo } from '../records.ts';

/** The ERC20 tokens of a list; nothing when it holds none. */
export const transformTokenInfo = (tokens?: TallymoorToken[]): TokenInfo[] | undefined => {
  const entries = (tokens ?? []).filter(({ type }) => type === 'ERC20');
  if (entries.length === 0) return undefined;
  return entries.map(({ type, name, symbol, contract, balance, decimals }) => ({
    type,
    name,
    symbol,
    address: contract!,
    balance,
    decimals: decimals || 0,
  }));
};
