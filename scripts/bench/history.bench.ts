/*
 * Fills a simulated chain with 10,000 payments to one account, then times reading that account
 * page by page through Veskar and through a plain WebSocket that sends the same request. Both talk
 * to the same server, so the ratio shows what Veskar adds. Afterwards it reads every page three
 * times and prints the process's memory after each pass, where steady growth would mean that
 * something is kept.
 */
import { once } from 'node:events';
import { startChain, useWebWorkers } from '@orvel/simulator';
import { WebSocket } from 'ws';
import { TallymoorWorker } from '../../backends/factories.ts';
import { Veskar } from '../../backends/Veskar.ts';
import { compare } from './compare.ts';

const TRANSACTIONS = 10_000;
const PAGE = 25;
const descriptor =
  'vpub5ZMGqWnzwfRVXPJbzdseh3GeZZxxp9apgA2iRcgWb3uiFk2knV9unkD8uZgX95e3vdLLjZP86BUxY6p8svtcCGndq8aPwM6AccgQfk1KZb3';

useWebWorkers();
const chain = await startChain();
const server = `${chain.url}/regtest`;
const veskar = new Veskar({ name: 'REGTEST', worker: TallymoorWorker, server: [server] });

const { addresses } = await veskar.getAccountInfo({ descriptor, details: 'tokens', gap: 500 });
for (let i = 0; i < TRANSACTIONS; i += 100) {
  // The unused addresses are fetched once and taken in turns of 100: i = 600 takes entries 100 to
  // 199 again. The amounts, 1000 + i + n, still differ from payment to payment.
  const payments = addresses!.unused.slice(i % 500, (i % 500) + 100);
  await Promise.all(
    payments.map(({ address }, n) =>
      chain.control('regtest', 'pay', { address, amount: String(1000 + i + n) }),
    ),
  );
  await chain.control('regtest', 'mine', 1);
}

const socket = new WebSocket(`${server.replace('http', 'ws')}/websocket`);
await once(socket, 'open');
let id = 0;
/**
 * This takes the next message as the answer without comparing ids, so calls must not overlap;
 * compare awaits each one.
 */
const readBare = async (page: number) => {
  const params = { descriptor, details: 'txs', page, pageSize: PAGE };
  socket.send(JSON.stringify({ id: String(id++), method: 'getAccountInfo', params }));
  const [data] = await once(socket, 'message');
  return JSON.parse(String(data));
};
const read = (page: number) => veskar.getAccountInfo({ descriptor, details: 'txs', page, pageSize: PAGE });

const pages = TRANSACTIONS / PAGE;
/**
 * Separate counters give both sides the same sequence of pages, 1 to 400 and then 1 again.
 */
let [next, nextBare] = [0, 0];
await compare(
  `read a page of an account with ${TRANSACTIONS.toLocaleString('en')} transactions (peer: a bare socket)`,
  () => read((next++ % pages) + 1),
  () => readBare((nextBare++ % pages) + 1),
);

const memory = () => Math.round(process.memoryUsage().rss / 2 ** 20);
const sizes: number[] = [];
for (let round = 0; round < 3; round++) {
  for (let page = 1; page <= pages; page++) await read(page);
  sizes.push(memory());
}
console.log(`memory after each reading of all ${pages} pages: ${sizes.join(', ')} MB`);

veskar.dispose();
socket.terminate();
await chain.stop();
