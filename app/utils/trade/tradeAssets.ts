import type { AccountParams } from '../../state/RouterState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { ExchangeInfo } from '../../state/wallet/CoinmarketState.ts';
import type { ExchangeCoinInfo, QuoteRequest } from '../../state/wallet/partnerRecords.ts';

/** The value is the partner's ticker. */
export interface AssetOption {
  value: string;
  label: string;
}

/** The value is a token's contract, or the coin's ticker: anybody can give a token any symbol. */
export interface SendAssetOption extends AssetOption {
  ticker: string;
  contract?: string;
}

const SWAPRY_SYMBOLS = new Map([['usdt', 'usdt20']]);
const BUY_TOKENS = ['usdt', 'usdc', 'dai', 'gusd'];

/** What the partner calls a coin or a token. */
export const toSwapryTicker = (symbol: string): string =>
  (SWAPRY_SYMBOLS.get(symbol.toLowerCase()) ?? symbol).toUpperCase();

/** Of tickers and of addresses that may carry a checksum. */
export const isSameCode = (a?: string, b?: string): boolean => !!a && a.toLowerCase() === b?.toLowerCase();

export const buildOption = (value: string): AssetOption => ({ value, label: value.toUpperCase() });

export const getAccountParams = ({ symbol, index, accountType }: Account): AccountParams => ({
  symbol,
  accountIndex: index,
  accountType,
});

export const getUnusedAddressFromAccount = (account: Account): { address?: string; path?: string } =>
  account.networkType === 'bitcoin'
    ? (account.addresses?.unused[0] ?? {})
    : { address: account.descriptor, path: account.path };

/** The partner's tokens live on Ethereum itself; an account of another network would never show them. */
export const getBuyCryptoOptions = (symbol: string): AssetOption[] =>
  [symbol, ...(symbol === 'eth' ? BUY_TOKENS : [])].map((asset) => ({
    value: toSwapryTicker(asset),
    label: asset.toUpperCase(),
  }));

/**
 * The network on which an asset of the partner lives; the wallet may not know it. Nothing for a token of some other
 * chain, as it may bear the ticker of a coin that the wallet has.
 */
export const getAssetSymbol = (ticker: string, coins: ExchangeCoinInfo[] = []): string | undefined => {
  const listed = coins.filter((coin) => isSameCode(coin.ticker, ticker));
  const isOn = (chain: string) => listed.every(({ token }) => isSameCode(token || ticker, chain));
  if (isOn(ticker)) return ticker.toLowerCase();
  return isOn('ETH') ? 'eth' : undefined;
};

/** The account's coin, and those of its tokens that the partner takes and knows as tokens. */
export const getSellCryptoOptions = (
  { symbol, tokens }: Account,
  { sellSymbols }: ExchangeInfo,
  coins: ExchangeCoinInfo[],
): [SendAssetOption, ...SendAssetOption[]] => {
  const taken = (symbol === 'eth' ? tokens : [])
    .map((token) => ({ ticker: toSwapryTicker(token.symbol ?? ''), contract: token.address }))
    .filter(
      ({ ticker }) =>
        sellSymbols.has(ticker.toLowerCase()) &&
        !isSameCode(ticker, symbol) &&
        getAssetSymbol(ticker, coins) === 'eth',
    );
  const coin = toSwapryTicker(symbol);
  return [
    { value: coin, label: coin, ticker: coin },
    ...taken.map(({ ticker, contract }) => {
      const hasTwin = taken.some((other) => other.ticker === ticker && other.contract !== contract);
      return {
        value: contract,
        label: hasTwin ? `${ticker} (${contract.slice(0, 8)}…)` : ticker,
        ticker,
        contract,
      };
    }),
  ];
};

/** By category, in the partner's order. */
export const getReceiveCryptoOptions = (
  sent: string,
  { buySymbols }: ExchangeInfo,
  coins: ExchangeCoinInfo[],
) => {
  const groups = new Map<string, (AssetOption & { name: string })[]>();
  for (const { ticker, name, category } of coins) {
    if (!ticker || !name || !category || isSameCode(ticker, sent)) continue;
    if (!buySymbols.has(ticker.toLowerCase())) continue;
    groups.set(category, [...(groups.get(category) ?? []), { ...buildOption(ticker.toUpperCase()), name }]);
  }
  return [...groups].map(([label, options]) => ({ label, options }));
};

/** Whether the coin that a request buys or pays is one of this account. */
export const isRequestOf = ({ symbol, tokens }: Account, request: QuoteRequest): boolean => {
  if ('wantCrypto' in request) {
    return getBuyCryptoOptions(symbol).some(({ value }) => isSameCode(value, request.receiveCurrency));
  }
  if ('amountInCrypto' in request) return isSameCode(request.cryptoCurrency, symbol);
  const held = [symbol, ...(symbol === 'eth' ? tokens.map((token) => token.symbol ?? '') : [])];
  return held.some((asset) => isSameCode(toSwapryTicker(asset), request.send));
};
