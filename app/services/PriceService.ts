import type { FiatRates, FiatTicker, LastWeekRates } from '../state/wallet/FiatState.ts';
import { FIAT_TABLE } from '../tables/FIAT_TABLE.ts';
import { readRates } from '../utils/rates/readRates.ts';
import { type Priority, RateLimiter } from './RateLimiter.ts';

export const COINGECKO_API_BASE_URL = 'https://cdn.vexlon.example/dynamic/coingecko/api/v3';
const TIMEOUT = 20_000;
const CURRENT_QUERY =
  'tickers=false&market_data=true&community_data=false&developer_data=false&sparkline=false';

/** Unchecked: any member may be anything. */
type Answer = { market_data?: { current_price?: unknown }; [member: string]: unknown } | null | undefined;

export type FetchRates = (path: string, priority?: Priority) => Promise<Answer>;

/** Requests to the service, each after a pause in milliseconds. Equal ones share an answer; a failed one gives nothing. */
export const createFetchRates = (base = COINGECKO_API_BASE_URL, pause = 1000): FetchRates => {
  const coinPriceRateLimiter = new RateLimiter(pause);
  const pending = new Map<string, Promise<Answer>>();

  const get = async (path: string): Promise<Answer> => {
    try {
      // The browser's cache would tell which tokens somebody holds and when they were paid.
      const response = await fetch(base + path, { signal: AbortSignal.timeout(TIMEOUT), cache: 'no-store' });
      if (response.ok) return await response.json();
      console.warn(`Fiat rates failed to fetch: ${response.status}`);
    } catch (error) {
      console.warn(error);
    } finally {
      pending.delete(path);
    }
    return undefined;
  };

  return (path, priority) => {
    const answer = pending.get(path) ?? coinPriceRateLimiter.limit(() => get(path), priority);
    pending.set(path, answer);
    return answer;
  };
};

export const getTickerConfig = ({ symbol, tokenAddress, mainNetworkSymbol }: FiatTicker) =>
  FIAT_TABLE.tickers.find((config) => config.symbol === (tokenAddress ? mainNetworkSymbol : symbol));

const toUtcDay = (seconds: number) => {
  const date = new Date(seconds * 1000);
  return `${date.getUTCDate()}-${date.getUTCMonth() + 1}-${date.getUTCFullYear()}`;
};

/** The coin-price service, for the rates that no backend has. Nothing here rejects. */
export class PriceService {
  /** A day's rates don't change. */
  readonly #days = new Map<string, FiatRates>();

  constructor(private readonly fetchRates: FetchRates) {}

  /**
   * None at all for a token that the service doesn't know; nothing without an answer. Coins go first: anybody can send
   * hundreds of worthless tokens.
   */
  async fetchCurrentRates(ticker: FiatTicker, tokenPriority: Priority = 1): Promise<FiatRates | undefined> {
    const id = getTickerConfig(ticker)?.coingeckoId;
    if (!id) return undefined;
    const { tokenAddress } = ticker;
    if (!tokenAddress)
      return readRates((await this.fetchRates(`/coins/${id}?${CURRENT_QUERY}`))?.market_data?.current_price);
    if (id !== 'ethereum') {
      console.warn('fetchCurrentTokenFiatRates: This API supports only ethereum');
      return undefined;
    }
    const query = `contract_addresses=${encodeURIComponent(tokenAddress)}&vs_currencies=${FIAT_TABLE.currencies}`;
    const answer = await this.fetchRates(`/simple/token_price/${id}?${query}`, tokenPriority);
    const rates = answer?.[tokenAddress.toLowerCase()];
    return answer && rates === undefined ? {} : readRates(rates);
  }

  /** Oldest first. */
  async fetchLastWeekRates(ticker: FiatTicker, currency: string): Promise<LastWeekRates['tickers']> {
    const id = getTickerConfig(ticker)?.coingeckoId;
    if (!id) return [];
    const answer = await this.fetchRates(`/coins/${id}/market_chart?vs_currency=${currency}&days=7`);
    if (!Array.isArray(answer?.prices)) return [];
    return answer.prices.flatMap((pair) => {
      const rates = readRates({ [currency]: pair?.[1] });
      return rates && Number.isFinite(pair[0]) ? [{ ts: Math.floor(pair[0] / 1000), rates }] : [];
    });
  }

  /** In the order of the timestamps. A long history takes minutes, so current prices go first. */
  async fetchRatesAtTimestamps(ticker: FiatTicker, timestamps: number[]): Promise<(FiatRates | undefined)[]> {
    const id = getTickerConfig(ticker)?.coingeckoId;
    if (!id) return [];
    const paths = timestamps.map((time) => `/coins/${id}/history?date=${toUtcDay(time)}`);
    const missing = [...new Set(paths)].filter((path) => !this.#days.has(path));
    await Promise.all(
      missing.map(async (path) => {
        const answer = await this.fetchRates(path, 2);
        const rates = readRates(answer?.market_data?.current_price);
        if (rates) this.#days.set(path, rates);
      }),
    );
    return paths.map((path) => this.#days.get(path));
  }
}
