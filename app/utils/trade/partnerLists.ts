/*
 * Turns the partner's lists into lookups: providers by name, and sets of currency codes in lower
 * case. Purchases and sales share one path, while exchanges also check the providers' tickers
 * against the list of coins. A list without providers still gives a record, with empty lookups.
 */
import type { BuyInfo, ExchangeInfo, SellInfo } from '../../state/wallet/CoinmarketState.ts';
import type {
  BuyList,
  BuyProviderInfo,
  ExchangeCoinInfo,
  ExchangeProviderInfo,
  ProviderInfo,
  SellList,
} from '../../state/wallet/partnerRecords.ts';

// Each gives nothing for a list that failed.

/** Without a prototype, as the names that are looked up come from outside. */
const byName = <Provider extends ProviderInfo>(providers: Provider[]): Record<string, Provider> =>
  Object.assign(Object.create(null), Object.fromEntries(providers.map((entry) => [entry.name, entry])));

/**
 * 'BTC' from one provider and 'btc' from another become a single 'btc', so a code must be in lower
 * case before it is looked up here.
 */
const collect = <Entry>(entries: Entry[], getCodes: (entry: Entry) => string[] | undefined) =>
  new Set(entries.flatMap((entry) => getCodes(entry) ?? []).map((code) => code.toLowerCase()));

const getFiatInfo = <Provider extends BuyProviderInfo>(providers: Provider[]) => ({
  providerInfos: byName(providers),
  supportedFiatCurrencies: collect(providers, (provider) => provider.tradedFiatCurrencies),
  supportedCryptoCurrencies: collect(providers, (provider) => provider.tradedCoins),
});

export const getBuyInfo = (list?: BuyList): BuyInfo | undefined =>
  list && !list.error ? { buyInfo: list, ...getFiatInfo(list.providers ?? []) } : undefined;

export const getSellInfo = (list?: SellList): SellInfo | undefined =>
  list && !list.error ? { sellList: list, ...getFiatInfo(list.providers ?? []) } : undefined;

export const getExchangeInfo = (
  providers?: ExchangeProviderInfo[],
  coins?: ExchangeCoinInfo[],
): ExchangeInfo | undefined => {
  // Empty arrays pass, as only a missing list counts as failed.
  if (!providers || !coins) return undefined;
  const listed = collect(coins, ({ ticker }) => (ticker ? [ticker] : []));
  // Both sets are in lower case already, so the comparison ignores case: of BTC and XYZ, with only
  // btc among the coins, btc is left.
  const offered = (field: 'buyTickers' | 'sellTickers') =>
    new Set([...collect(providers, (provider) => provider[field])].filter((ticker) => listed.has(ticker)));
  return {
    providerInfos: byName(providers),
    buySymbols: offered('buyTickers'),
    sellSymbols: offered('sellTickers'),
  };
};
