import type { TokenInfo } from '@orvel/connect';
import { formatAmount } from '../amount/formatAmount.ts';

/** The tokens worth showing, with their balances in the token's unit. */
export const formatTokens = (tokens: readonly TokenInfo[] = []): TokenInfo[] =>
  tokens.flatMap((token) => {
    const { symbol, balance, name, decimals } = token;
    if (!symbol || !balance || !name) return [];
    return [{ ...token, symbol: symbol.toLowerCase(), balance: formatAmount(balance, decimals) }];
  });
