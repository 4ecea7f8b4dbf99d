/*
 * Answers price queries for coins and Ethereum tokens. A coin's id leads through its shortcut to
 * the running chain, whose rates are read at request time, so a rate changed on the chain shows
 * here at once. Tokens are priced from a fixed table instead. Times are in seconds throughout,
 * except in the chart's points.
 */
import { TOKENS } from '../chain/ethereum/contracts.ts';
import { DAY, type Priced, Rates } from '../chain/rates.ts';
import { now } from '../now.ts';
import { type Answer, NOT_FOUND, type Route, type Service } from './service.ts';

const BASE = '/dynamic/coingecko/api/v3';
const HOUR = 3600;

/** The coins that have a price, by the service's names for them. */
// biome-ignore format: a table
export const PRICED_COINS: Readonly<Record<string, string>> = {
  bitcoin: 'btc', ethereum: 'eth', 'ethereum-classic': 'etc', ripple: 'xrp', litecoin: 'ltc',
  'bitcoin-cash': 'bch', 'bitcoin-gold': 'btg', dash: 'dash', digibyte: 'dgb', dogecoin: 'doge',
  vertcoin: 'vtc', namecoin: 'nmc', zcash: 'zec',
};

/** By contract. The token that poses as bitcoin has no price. */
export const TOKEN_PRICES = new Map<string, Priced>([
  [TOKENS.USDT.contract, { shortcut: 'USDT', usd: 1, isStable: true }],
  [TOKENS.DAI.contract, { shortcut: 'DAI', usd: 1, isStable: true }],
  [TOKENS.LOC.contract, { shortcut: 'LOC', usd: 2.4 }],
]);

const marketData = (rates: Rates, time: number): Answer => ({
  json: { market_data: { current_price: rates.at(time) } },
});

/** The coin-price service. Its rates are the indexers' own, also those that a test has set. */
export const prices: Service = {
  hosts: ['cdn.vexlon.example'],
  start: ({ chains }) => {
    // The group stops at a slash and the pattern is anchored at both ends, so
    // "/coins/bitcoin/history" can't match the route with an empty rest, whatever the order of the
    // routes.
    const coinRoute = (
      rest: string,
      answer: (rates: Rates, query: Record<string, string>) => Answer,
    ): Route => [
      'GET',
      new RegExp(`^${BASE}/coins/([^/]+)${rest}$`),
      async ({ params: [id], query }) => {
        const served = await chains.get(PRICED_COINS[id!] ?? '');
        return served ? answer(served.server.chain.rates, query) : NOT_FOUND;
      },
    ];
    return {
      routes: [
        coinRoute('', (rates) => marketData(rates, now())),
        coinRoute('/history', (rates, { date = '' }) => {
          // The day comes first: "5-3-2021" becomes Date.UTC(2021, 2, 5) / 1000 = 1614902400,
          // midnight of 5 March. A missing date leaves month and year undefined, which gives NaN
          // and the 400 below.
          const [day, month, year] = date.split('-').map(Number);
          const time = Date.UTC(year!, month! - 1, day) / 1000;
          return Number.isNaN(time)
            ? { status: 400, json: { error: 'invalid date' } }
            : marketData(rates, time);
        }),
        coinRoute('/market_chart', (rates, { vs_currency: currency = '', days }) => {
          if (!(currency in rates.at(now()))) return { status: 400, json: { error: 'invalid vs_currency' } };
          const start = now() - Number(days) * DAY;
          // One point an hour with both ends included: 7 days give 7 * 24 + 1 = 169 points, the
          // last one at the present. If "days" is missing or not a number, the length is NaN,
          // which Array.from takes as zero, so the chart is empty.
          const times = Array.from({ length: Number(days) * 24 + 1 }, (_, hour) => start + hour * HOUR);
          return { json: { prices: times.map((time) => [time * 1000, rates.at(time)[currency]]) } };
        }),
        [
          'GET',
          `${BASE}/simple/token_price/ethereum`,
          ({ query: { contract_addresses: contracts = '', vs_currencies: currencies = '' } }) => {
            // The table is searched in lower case, and the answer's keys are in lower case too,
            // however the caller wrote them. A contract without a price is left out of the answer,
            // and one named twice appears once.
            const found = contracts
              .toLowerCase()
              .split(',')
              .flatMap((contract) => {
                const token = TOKEN_PRICES.get(contract);
                return token ? [[contract, new Rates(token).current(currencies.split(',')).rates]] : [];
              });
            return { json: Object.fromEntries(found) };
          },
        ],
      ],
    };
  },
};
