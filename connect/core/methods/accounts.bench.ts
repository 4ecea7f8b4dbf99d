/*
 * Measures how long account discovery takes on a simulated wallet, and how much of that time is
 * spent waiting. It first pays 10000 to twenty unused addresses of each account and mines one
 * block, then reads the whole bundle again and again and prints the average per round.
 */
import { performance } from 'node:perf_hooks';
import { startWallet, succeed } from '../../test/startWallet.ts';

const KINDS = [44, 49, 84, 86];
const ADDRESSES = 20;
const ROUNDS = 10;

const wallet = await startWallet();
const { chain, connect } = wallet;
const bundle = KINDS.map((purpose) => ({ coin: 'regtest', path: `m/${purpose}'/1'/0'`, details: 'txs' }));
for (const { path } of bundle) {
  const { unused } = (await wallet.getAccount(path)).addresses!;
  for (const { address } of unused.slice(0, ADDRESSES)) {
    await chain.control('regtest', 'pay', { address, amount: '10000' });
  }
}
await chain.control('regtest', 'mine', 1);

const start = performance.now();
/**
 * A starting point: handed back after the loop, it limits the utilization to the measured rounds.
 */
const before = performance.eventLoopUtilization();
for (let round = 0; round < ROUNDS; round++) {
  const accounts = await succeed(connect.getAccountInfo({ bundle }));
  // A round that finds too few used addresses would look fast, so it ends the run.
  if (accounts.some((account) => account?.addresses?.used.length !== ADDRESSES)) throw new Error('not found');
}
const elapsed = performance.now() - start;
// The core has this program's event loop for itself, and waits whenever that stands still.
const { utilization } = performance.eventLoopUtilization(before);
console.log(
  `finding ${KINDS.length} accounts with ${ADDRESSES} used addresses each: ${(elapsed / ROUNDS).toFixed(0)} ms, ` +
    `of which ${(100 - utilization * 100).toFixed(0)} % waiting for the device and the indexer`,
);
await wallet.stop();
process.exit();
