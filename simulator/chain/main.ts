/*
 * Starts one server for the chains of all coins, on the port given as --port or else 19121, and
 * prints where it listens.
 */
import { parseArgs } from 'node:util';
import { runProgram } from '../runProgram.ts';
import { Chains } from './Chains.ts';
import { startServer } from './server.ts';

await runProgram('The chain servers', async () => {
  const { values } = parseArgs({ options: { port: { type: 'string', default: '19121' } } });
  const port = await startServer(new Chains(), Number(values.port));
  console.log(`Every coin's chain is at http://127.0.0.1:${port}/COIN, such as /regtest. Ctrl-C ends it.`);
  return { port };
});
