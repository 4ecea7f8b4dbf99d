/*
 * Starts real worlds and questions them over their sockets and HTTP, so that scenes, indexers,
 * prices, news and faults are checked together. Expected figures are worked out from the scenes'
 * tables. The first block shares one world, while the large scene gets its own.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { connect } from '../chain/client.ts';
import { TOKENS } from '../chain/ethereum/contracts.ts';
import { DAY } from '../chain/rates.ts';
import { now } from '../now.ts';
import { RECEIVERS, SCENE_ACCOUNTS } from './accounts.ts';
import { type StartedWorld, startWorld } from './startWorld.ts';

const { everyday, savings, older, eth, xrp } = SCENE_ACCOUNTS;
const PRICES = '/dynamic/coingecko/api/v3';

describe('the usual scene', () => {
  let world: StartedWorld;
  // What a test sets stays for those after it, such as the XRP rate below. Port 0 lets the system
  // pick free ports, so runs don't collide.
  beforeAll(async () => {
    world = await startWorld({ port: 0, servicesPort: 0 });
  });
  afterAll(() => world.stop());

  const ask = async (coin: string, method: string, params: object) => {
    const url = world.backends[coin]!;
    const client = await (coin === 'xrp' ? connect(url, 'command') : connect(`${url}/websocket`));
    // Each question has its own connection, which is closed even when the answer is an error.
    return client.ask(method, params).finally(client.close);
  };
  // biome-ignore lint/suspicious/noExplicitAny: answers are looked at as they come
  const get = async (path: string): Promise<any> => (await fetch(world.services.url + path)).json();

  test.each([everyday, savings, older, eth])(
    'the history of $path leads to its balance',
    async ({ coin, descriptor }) => {
      const { balance, txs } = await ask(coin, 'getAccountInfo', { descriptor });
      const history = await ask(coin, 'getBalanceHistory', { descriptor });
      // Replays the history from zero: the sum must stay above zero after each entry and end at
      // the reported balance.
      let sum = 0n;
      for (const { received, sent } of history) {
        sum += BigInt(received) - BigInt(sent);
        expect(sum).toBeGreaterThan(0n);
      }
      expect(String(sum)).toBe(balance);
      // Leaves room for one transaction without an entry of its own.
      expect(history.length).toBeGreaterThanOrEqual(txs - 1);
      // The tightest case is the savings account, whose first transfer is 352.9 days old.
      expect(history[0].time).toBeLessThan(now() - 350 * DAY);
    },
  );

  test('one payment is pending, tokens are held, and XRP went both ways', async () => {
    // The pending 0.0042 bitcoin in satoshis.
    expect(await ask('btc', 'getAccountInfo', everyday)).toMatchObject({ unconfirmedBalance: '420000' });
    const { tokens, nonce } = await ask('eth', 'getAccountInfo', eth);
    // The scene has four transfers out of this account, two in ether, one in USDT and one more in
    // ether, and each raises the nonce by one.
    expect(nonce).toBe('4');
    // 1200 - 350 + 275.5 = 1125.5 USDT, with six decimals.
    expect(tokens).toContainEqual(expect.objectContaining({ symbol: 'USDT', balance: '1125500000' }));
    const account = { account: xrp.descriptor };
    // 1500 - 400 + 825.25 - 60 = 1865.25 XRP, less 20 drops in fees for the two payments sent.
    expect((await ask('xrp', 'account_info', account)).result.account_data.Balance).toBe('1865249980');
    const { transactions } = (await ask('xrp', 'account_tx', account)).result;
    expect(transactions[0].tx).toMatchObject({ Account: xrp.descriptor, Destination: RECEIVERS.xrp });
    // The ledger counts seconds from the year 2000, so the offset turns its date into Unix time. A
    // precision of -3 allows a gap of under 500 seconds, room for the time since the world
    // started.
    expect(transactions[0].tx.date + 946_684_800).toBeCloseTo(now() - 14.2 * DAY, -3);
  });

  test('the indexer and the price service agree, day by day', async () => {
    // Months count from zero, so this is 5 March. The price service takes midnight of that date,
    // so equal rates also show that a rate holds for the whole day.
    const noon = Date.UTC(2021, 2, 5, 12) / 1000;
    const { tickers } = await ask('btc', 'getFiatRatesForTimestamps', { timestamps: [noon, noon + DAY] });
    expect(Object.keys(tickers[0].rates)).toHaveLength(46);
    expect(tickers[1].rates.usd).not.toBe(tickers[0].rates.usd);
    expect((await get(`${PRICES}/coins/bitcoin/history?date=5-3-2021`)).market_data.current_price).toEqual(
      tickers[0].rates,
    );

    // Set on the chain and then read from the price service, which shows that both use the same
    // rates.
    await world.chain.control('xrp', 'rates', { usd: 7 });
    expect(await get(`${PRICES}/coins/ripple?market_data=true`)).toEqual({
      market_data: { current_price: { usd: 7 } },
    });
    const { prices } = await get(`${PRICES}/coins/ripple/market_chart?vs_currency=usd&days=7`);
    expect(prices[0][0] / 1000).toBeCloseTo(now() - 7 * DAY, -3);

    // Upper case goes in and the table's own spelling must come back. The second contract has no
    // price, and toEqual would fail if it appeared in the answer.
    const contracts = `${TOKENS.USDT.contract.toUpperCase()},${TOKENS.BTC.contract}`;
    expect(
      await get(`${PRICES}/simple/token_price/ethereum?contract_addresses=${contracts}&vs_currencies=usd`),
    ).toEqual({
      [TOKENS.USDT.contract]: { usd: expect.closeTo(1, 2) },
    });
  });

  test('the news come in the number asked for, with their pictures', async () => {
    const posts = await get('/posts?limit=10');
    expect(posts).toHaveLength(10);
    // Only the path of the picture's address is kept, so the request goes to this world and not to
    // the host it names.
    const picture = await fetch(world.services.url + new URL(posts[9].thumbnail).pathname);
    expect(picture.headers.get('content-type')).toBe('image/svg+xml');
  });

  test('faults strike their path in turn, and requests can be read', async () => {
    const { services } = world;
    const path = '/posts';
    // All five wait on the same path and strike in the order they were added, one request each;
    // only the last has more than one turn.
    await services.fault({ path, fault: 'error', status: 503 });
    await services.fault({ path, fault: 'junk' });
    await services.fault({ path, fault: 'reset' });
    await services.fault({ path, fault: 'wrong', set: { title: 7 } });
    await services.fault({ path, fault: 'silence', times: 9 });
    // Even a failed answer must carry the caller's origin, or a browser would hide its status from
    // the page.
    const failed = await fetch(services.url + path, { headers: { origin: 'http://localhost' } });
    expect([failed.status, failed.headers.get('access-control-allow-origin')]).toEqual([
      503,
      'http://localhost',
    ]);
    // The junk arrives whole but is no JSON, hence a SyntaxError; the reset breaks off the body,
    // which fetch reports as a TypeError.
    await expect(get(path)).rejects.toThrow(SyntaxError);
    await expect(get(path)).rejects.toThrow(TypeError);
    expect(await get(`${path}?limit=2`)).toMatchObject([{ title: 7 }, { title: 7 }]);
    // Silence still has its nine turns here, so without healing the next request would meet it.
    await services.heal();
    expect(await get(`${path}?limit=1`)).toHaveLength(1);
    // Control calls are not logged, so the last entry is the request just made.
    expect((await services.requests(path)).at(-1)).toMatchObject({ method: 'GET', query: { limit: '1' } });
  });
});

test('the large scene has 10,000 transactions and 6,000 unspent outputs', async () => {
  const world = await startWorld({ scene: 'large', port: 0, servicesPort: 0 });
  const client = await connect(`${world.backends.btc}/websocket`);
  expect(await client.ask('getAccountInfo', everyday)).toMatchObject({ txs: 10_000 });
  // 8,000 outputs received, less 4,000 spent by 2,000 payments, plus 2,000 of change.
  expect(await client.ask('getAccountUtxo', everyday)).toHaveLength(6_000);
  client.close();
  await world.stop();
});
