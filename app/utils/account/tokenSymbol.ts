import type { TokenInfo } from '@orvel/connect';
import type { Account } from '../../state/wallet/Account.ts';

const isSame = (a: string, b = '') => a.toLowerCase() === b.toLowerCase();

/** Letters beyond these may look just like them. */
const isPlain = (symbol: string) => /^[!-~]*$/.test(symbol);

/**
 * What a token is called among the coin and the other tokens of its account. Anybody can give a token any symbol
 * and send it to anybody: one that could be taken for another gets the start of its contract.
 */
export const getTokenSymbol = (
  { symbol = '', address }: Pick<TokenInfo, 'symbol' | 'address'>,
  { symbol: coin, tokens }: Pick<Account, 'symbol' | 'tokens'>,
): string => {
  const hasTwin = tokens.some((other) => isSame(symbol, other.symbol) && !isSame(address, other.address));
  return hasTwin || isSame(symbol, coin) || !isPlain(symbol) ? `${symbol} (${address.slice(0, 8)}…)` : symbol;
};

/** A symbol as it is shown: in capitals, but for the start of a contract. */
export const capitalizeSymbol = (symbol: string): string =>
  symbol.replace(/^[^(]*/, (name) => name.toUpperCase());
