const MAINNET: Record<string, string> = { test: 'btc', txrp: 'xrp', trop: 'eth' };

export const isTestnetSymbol = (symbol: string): boolean => Object.hasOwn(MAINNET, symbol);

/** The coin whose test network this is, or the coin itself. */
export const mainnetSymbolOf = (symbol: string): string =>
  isTestnetSymbol(symbol) ? MAINNET[symbol]! : symbol;
