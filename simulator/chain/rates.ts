import { createHash } from 'node:crypto';
import { now } from '../now.ts';

export interface Ticker {
  ts: number;
  rates: Record<string, number>;
}

export const DAY = 86_400;

// biome-ignore format: a table
const PER_DOLLAR: Record<string, number> = {
  usd: 1, eur: 0.92, gbp: 0.78, aed: 3.67, ars: 980, aud: 1.52, bdt: 118, bhd: 0.377, bmd: 1, brl: 5.5,
  cad: 1.37, chf: 0.87, clp: 940, cny: 7.2, czk: 23.1, dkk: 6.86, hkd: 7.8, huf: 365, idr: 15_900, ils: 3.7,
  inr: 84, jpy: 150, krw: 1_370, kwd: 0.307, lkr: 298, mmk: 2_100, mxn: 18.9, myr: 4.5, nok: 10.8, nzd: 1.66,
  php: 57.5, pkr: 279, pln: 3.97, rub: 92, sar: 3.75, sek: 10.6, sgd: 1.34, thb: 35.2, try: 33.5, twd: 32.1,
  vef: 0.1, vnd: 25_100, zar: 18.2, xdr: 0.755, xag: 0.034, xau: 0.00041,
};

/** Swings of a price, as length in days and share of the price: the longer, the wider. */
const SWINGS = [
  [520, 0.24],
  [140, 0.11],
  [45, 0.07],
  [13, 0.04],
  [4, 0.02],
  [1, 0.012],
] as const;

/** Between -1 and 1, and always the same for a text. */
const noise = (text: string): number => createHash('sha256').update(text).digest().readInt32BE() / 2 ** 31;

const wander = (name: string, day: number): number =>
  SWINGS.reduce((sum, [days, share]) => {
    const step = Math.floor(day / days);
    const eased = (1 - Math.cos((day / days - step) * Math.PI)) / 2;
    const [from, to] = [noise(`${name} ${days} ${step}`), noise(`${name} ${days} ${step + 1}`)];
    return sum + share * (from + (to - from) * eased);
  }, 0);

export interface Priced {
  shortcut: string;
  /** The price in dollars that it moves around. */
  usd: number;
  /** Pegged to the dollar. */
  isStable?: boolean;
}

/** A coin's price in every currency: a fixed function of the day. Coins move partly with each other. */
export function ratesOn({ shortcut, usd, isStable }: Priced, time: number): Record<string, number> {
  const day = Math.floor(time / DAY);
  const dollars =
    usd * Math.exp((0.8 * wander('market', day) + 0.6 * wander(shortcut, day)) / (isStable ? 400 : 1));
  return Object.fromEntries(
    Object.entries(PER_DOLLAR).map(([code, rate]) => [code, Number((dollars * rate).toPrecision(6))]),
  );
}

/** The day's rates, until others are set. */
export class Rates {
  readonly #set: Ticker[] = [];
  readonly #days = new Map<number, Record<string, number>>();

  constructor(readonly coin: Priced) {}

  set(rates: Record<string, number>): void {
    this.#set.push({ ts: now(), rates });
  }

  at(time: number): Record<string, number> {
    const day = Math.floor(time / DAY);
    if (!this.#days.has(day)) this.#days.set(day, ratesOn(this.coin, time));
    return this.#set.findLast(({ ts }) => ts <= time)?.rates ?? this.#days.get(day)!;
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
