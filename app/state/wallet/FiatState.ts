/** What one unit of a coin is worth, by currency code. */
export type FiatRates = Record<string, number>;

/** A coin by its symbol; a token also by its contract and the coin that it lives on. */
export interface FiatTicker {
  symbol: string;
  mainNetworkSymbol?: string;
  tokenAddress?: string;
}

export interface CurrentRates {
  symbol: string;
  /** In milliseconds. 0 when nobody has answered yet. */
  ts: number;
  rates: FiatRates;
}

export interface LastWeekRates {
  symbol: string;
  /** Their times are in seconds. */
  tickers: { ts: number; rates: FiatRates }[];
  /** Of the download, in milliseconds. */
  ts: number;
}

export interface CoinFiatRates extends FiatTicker {
  current?: CurrentRates;
  lastWeek?: LastWeekRates;
}

export interface FiatState {
  coins: CoinFiatRates[];
}
