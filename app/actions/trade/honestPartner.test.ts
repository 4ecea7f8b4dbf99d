import type { PartnerManners } from '@orvel/simulator';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTrader } from '../../testing/startTrader.ts';

let trader: Awaited<ReturnType<typeof startTrader>>;
beforeAll(async () => {
  trader = await startTrader();
  for (const symbol of ['btc', 'eth'] as const)
    await trader.world.partner.register(trader.account(symbol).descriptor);
});
afterAll(() => trader.stop());

test("an approval isn't asked for again while it waits for its block, not even by a new order", async () => {
  const { world, openSwap, pay, until, transactions } = trader;
  const { account, order } = await openSwap();
  const { approvalSendTxHash } = await pay('exchange', account, order);
  const pending = { status: 'APPROVAL_PENDING', approvalSendTxHash };
  await until(() => transactions('eth').some(({ txid }) => txid === approvalSendTxHash));
  expect((await openSwap()).order).toMatchObject(pending);
  await world.mine('eth');
});

test.each(['exchange', 'sell'] as const)('%s: an order that has expired is not paid', async (road) => {
  const { world, roads } = trader;
  await world.partner.behave({ expires: true });
  await expect(roads[road]()).rejects.toThrow('The order has expired');
  await world.partner.behave({});
  expect((await world.partner.orders()).at(-1)).toMatchObject({ status: 'ERROR', payments: [] });
});

test.each<PartnerManners>([
  { blank: 'null' },
  { blank: 'empty', numbers: true },
  { decimals: 5, isTerse: true, isSlow: true },
  { keeps: true, statuses: 'repeated' },
  { statuses: 'disordered', delay: 150 },
  { statuses: 'skipped', logins: 3 },
])('a partner with %j is paid once for each trade, and all of them end well', async (manners) => {
  const { world, roads, finish } = trader;
  await world.partner.behave(manners);
  for (const road of Object.values(roads)) {
    const { kind, payments } = await finish(await road());
    expect(payments, kind).toHaveLength(kind === 'buy' ? 0 : 1);
  }
});
