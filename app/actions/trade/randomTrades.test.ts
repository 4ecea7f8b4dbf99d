import type { PartnerManners } from '@orvel/simulator';
import { expect, test, vi } from 'vitest';
import { createRandom, readSeeds } from '../../testing/random.ts';
import { startTrader } from '../../testing/startTrader.ts';

const MANNERS: PartnerManners[] = [
  {},
  { blank: 'empty', numbers: true },
  { decimals: 5, isTerse: true },
  { keeps: true, statuses: 'disordered' },
  { isSlow: true, statuses: 'repeated' },
  { logins: 2, delay: 100 },
  { expires: true },
];
const REQUESTS = [
  'exchange/trade',
  'exchange/watch',
  'sell/fiat/trade',
  'sell/fiat/confirm',
  'sell/voucher/',
];
const DECIMALS: Record<string, number> = { BTC: 8, XRP: 6 };

test.each(readSeeds('1'))(
  'random trades with seed %i: each is paid at most once and as agreed, and the partner knows in the end',
  async (seed) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    const { random, pick } = createRandom(seed);
    const trader = await startTrader();
    const { world, roads, finish, getState, account } = trader;
    for (const symbol of ['btc', 'eth'] as const) await world.partner.register(account(symbol).descriptor);

    const refusals: string[] = [];
    for (let count = 0; count < 12; count++) {
      await world.partner.behave(pick(MANNERS));
      if (random(2)) {
        const fault = pick(['reset', 'lost', 'junk', 'error'] as const);
        await world.services.fault({ path: `/api/${pick(REQUESTS)}`, fault });
      }
      const name = pick(Object.keys(roads) as (keyof typeof roads)[]);
      const key = await roads[name]().catch(
        (error: Error) => void refusals.push(`${name}: ${error.message}`),
      );
      await world.services.heal();
      if (key) await finish(key);
    }

    const { trades } = getState().wallet.coinmarket;
    const paid = trades.filter(({ txid }) => txid);
    expect(paid.length, refusals.join('\n')).toBeGreaterThan(0);
    await vi.waitFor(() =>
      expect(getState().wallet.coinmarket.trades.filter((trade) => trade.needsConfirmation)).toEqual([]),
    );

    const orders = await world.partner.orders();
    for (const { id, kind, deposit, payments } of orders) {
      // All swaps are paid to one contract.
      if (!deposit || kind === 'swap') continue;
      const { txid, data } = paid.find(({ key }) => key === id) ?? {};
      // A voucher's price is the partner's word, which may be rounded.
      const price = data?.cryptoAmount ?? deposit.amount;
      const amount = String(Math.round(Number(price) * 10 ** DECIMALS[deposit.ticker]!));
      expect(payments, `${kind} ${id}`).toEqual(txid ? [{ txid, amount }] : []);
    }
    const swaps = new Set(
      orders.flatMap(({ kind, payments }) => (kind === 'swap' ? payments.map(({ txid }) => txid) : [])),
    );
    const sent = paid.flatMap(({ data }) => data.receiveTxHash ?? []);
    expect([...swaps].sort()).toEqual(sent.sort());
    await trader.stop();
  },
);
