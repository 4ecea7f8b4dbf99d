import { parseArgs } from 'node:util';
import { startServer } from './server.ts';

try {
  const { values } = parseArgs({ options: { port: { type: 'string', default: '19121' } } });
  const port = await startServer(Number(values.port));
  console.log(`Every coin's chain is at http://127.0.0.1:${port}/COIN, such as /regtest. Ctrl-C ends it.`);
  process.send?.({ port });
} catch (error) {
  console.error(`The chain servers can't start: ${(error as Error).message}`);
  process.exit(1);
}

for (const signal of ['SIGTERM', 'SIGINT'] as const) process.on(signal, () => process.exit(0));
// Started by a test or a script: never outlive it.
process.on('disconnect', () => process.exit(0));
