/*
 * Checks how servers of one chain come to tell different things once they are given habits.
 * Payments and blocks go to the chain through control, habits to a single server through serve,
 * and clients then compare answers and notices. All tests share one chain and its past, so heights
 * are taken relative to a block that was just mined.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { connect } from './client.ts';
import { type StartedChain, startChain } from './startChain.ts';

const ADDRESS = '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2';
const OWNER = 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe';

let chain: StartedChain;
beforeAll(async () => {
  chain = await startChain();
});
afterAll(() => chain.stop());

type Client = Awaited<ReturnType<typeof connect>>;
const open = (server: string) => connect(`${chain.url}/${server}/websocket`);
const pay = () => chain.control('btc', 'pay', { address: ADDRESS, amount: '1000' });
/**
 * Gives the address's pending payments, its confirmed ones, and the height that this server
 * believes in.
 */
const read = async ({ ask }: Client) => {
  const { unconfirmedTxs, txs } = await ask('getAccountInfo', { descriptor: ADDRESS });
  return [unconfirmedTxs, txs, (await ask('getInfo')).bestHeight];
};

test('a server that stands still tells the past, and hears of all that happened once it goes on', async () => {
  const [first, second] = [await open('btc'), await open('btc.2')];
  await second.ask('subscribeNewBlock');
  await second.ask('subscribeAddresses', { addresses: [ADDRESS] });
  await pay();
  await chain.serve('btc.2', { stands: true });
  const { height } = await chain.control('btc', 'mine', 1);
  await pay();
  const blocks = await first.ask('getBlockHash', { height });
  // The first server has the first payment in a block and the second one pending. The other
  // stopped before that block, so it still has the first pending, one block lower.
  expect([await read(first), await read(second)]).toEqual([
    [1, 1, height],
    [1, 0, height - 1],
  ]);
  expect(second.notices).toHaveLength(1);
  // Habits are replaced as a whole, so serving without any lets the server go on. The held notices
  // then arrive in order: the block, then the second payment.
  await chain.serve('btc.2');
  expect(await read(second)).toEqual([1, 1, height]);
  expect(second.notices).toMatchObject([{}, { data: { height, hash: blocks.hash } }, { data: {} }]);

  // An hour ago there was neither a payment nor the one block mined here, hence two zeros and the
  // height before it.
  await chain.serve('btc.2', { behind: 3600 });
  expect(await read(second)).toEqual([0, 0, height - 1]);
  // At 300 ms the delay is short enough to wait out, so the notice has to be polled for.
  await chain.serve('btc.2', { behind: 0.3 });
  await chain.control('btc', 'mine', 1);
  await expect.poll(() => second.notices.at(-1).data).toMatchObject({ height: height + 1 });
  expect(await read(second)).toEqual([0, 2, height + 1]);
  await chain.serve('btc.2', { refuses: true });
  await second.closed;
  await expect(open('btc.2')).rejects.toThrow();
  first.close();
});

test('a server leaves out what it is told to, in answers and notices', async () => {
  const client = await open('btc');
  await client.ask('subscribeAddresses', { addresses: [ADDRESS] });
  // A star stands for each element of a list. The two paths cut different things: answers lose the
  // transaction's own hex but keep that of its outputs, and notices the other way round.
  await chain.serve('btc', { omits: ['data.transactions.*.hex', 'data.tx.vout.*.hex'] });
  await pay();
  const { transactions } = await client.ask('getAccountInfo', { descriptor: ADDRESS });
  expect(transactions[0]).toMatchObject({ vout: [{ hex: expect.any(String) }, {}] });
  expect(transactions[0]).not.toHaveProperty('hex');
  expect(client.notices[0].data.tx).toMatchObject({ hex: expect.any(String) });
  expect(client.notices[0].data.tx.vout[0]).not.toHaveProperty('hex');
  // Habits are checked before they are taken over, and a delay can't be negative.
  await expect(chain.serve('btc', { behind: -1 })).rejects.toThrow();
  client.close();
});

test('a ledger server may keep only its last ledgers', async () => {
  const [whole, short] = await Promise.all(
    ['xrp', 'xrp.2'].map((server) => connect(`${chain.url}/${server}`, 'command')),
  );
  // Mining after each payment puts the three into three different ledgers.
  for (let i = 0; i < 3; i++) {
    await chain.control('xrp', 'pay', { address: OWNER, amount: '20000000' });
    await chain.control('xrp', 'mine', 1);
  }
  await chain.serve('xrp.2', { ledgers: 2 });
  const read = async ({ ask }: Client) => (await ask('account_tx', { account: OWNER })).result;
  const all = (await read(whole!)).transactions;
  const { transactions, marker, ledger_index_min } = await read(short!);
  expect([all.length, marker]).toEqual([3, undefined]);
  // The newest come first, so a server with two ledgers has the first two entries, and its lowest
  // ledger is that of the second.
  expect(transactions).toEqual(all.slice(0, 2));
  expect(ledger_index_min).toBe(all[1].tx.ledger_index);
  // The oldest payment lies in a ledger that the short server has dropped, so it can't be found by
  // its hash either.
  const transaction = all[2].tx.hash;
  expect(await short!.ask('tx', { transaction })).toMatchObject({ error: 'txnNotFound' });
  for (const client of [whole!, short!]) client.close();
});
