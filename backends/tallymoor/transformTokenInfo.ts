import { type Fields, readAddress, readAmount, readCount, readRecords, readText } from '../fields.ts';
import type { TallymoorToken, TokenInfo } from '../records.ts';

/** Contracts keep them in one byte. */
const MAX_DECIMALS = 255;
const SYMBOL_LENGTH = 20;
const NAME_LENGTH = 60;

/** What a token says of itself, which anybody may have written. Without true decimals its amounts mean nothing. */
export const readTokenFields = ({
  name,
  symbol,
  decimals: given,
}: Fields): Pick<TokenInfo, 'name' | 'symbol' | 'decimals'> | undefined => {
  const decimals = readCount(given ?? 0, MAX_DECIMALS);
  if (decimals === undefined) return undefined;
  return { name: readText(name, NAME_LENGTH), symbol: readText(symbol, SYMBOL_LENGTH), decimals };
};

/** The ERC20 tokens of a list; nothing when it holds none. */
export const transformTokenInfo = (tokens?: TallymoorToken[]): TokenInfo[] | undefined => {
  const entries = readRecords(tokens).flatMap((entry): TokenInfo[] => {
    if (entry.type !== 'ERC20') return [];
    const address = readAddress(entry.contract);
    const token = readTokenFields(entry);
    return address && token
      ? [{ type: entry.type, ...token, address, balance: readAmount(entry.balance) }]
      : [];
  });
  return entries.length > 0 ? entries : undefined;
};
