/*
 * Runs the local world as a program: it fills fresh chains with the scene named on the command
 * line, then opens the chain server and the services over those same chains and gives back both
 * ports.
 */
import { parseArgs } from 'node:util';
import { Chains } from '../chain/Chains.ts';
import { startServer } from '../chain/server.ts';
import { runProgram } from '../runProgram.ts';
import { startServices } from '../services/server.ts';
import { SCENES, type SceneName } from './scenes.ts';
import { setScene } from './setScene.ts';

await runProgram('The local world', async () => {
  const text = { type: 'string' } as const;
  const { values } = parseArgs({ options: { scene: text, port: text, 'services-port': text } });
  const chains = new Chains('old');
  // Awaited before the servers start, so no client meets a half-filled chain.
  await setScene(chains, SCENES[values.scene as SceneName]());
  return {
    port: await startServer(chains, Number(values.port)),
    servicesPort: await startServices(chains, Number(values['services-port'])),
  };
});
