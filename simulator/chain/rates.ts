import { now } from './chain.ts';

export interface Ticker {
  ts: number;
  rates: Record<string, number>;
}

/** The fiat rates and the times from which each was in force. */
export class Rates {
  #tickers: Ticker[];

  constructor(usd: number) {
    const rates = { usd, eur: usd * 0.9, gbp: usd * 0.8, czk: usd * 22, cny: usd * 7 };
    this.#tickers = [{ ts: 0, rates }];
  }

  set(rates: Record<string, number>): void {
    this.#tickers.push({ ts: now(), rates });
  }

  at(time: number): Record<string, number> {
    return this.#tickers.findLast(({ ts }) => ts <= time)!.rates;
  }

  current(currencies: string[] = []): Ticker {
    const rates = this.at(now());
    const wanted = currencies.filter((currency) => currency in rates);
    return {
      ts: now(),
      rates: currencies.length === 0 ? rates : Object.fromEntries(wanted.map((name) => [name, rates[name]!])),
    };
  }
}
