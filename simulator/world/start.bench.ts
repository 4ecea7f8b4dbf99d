/*
 * Starts three scenes in turn and prints how long each took.
 */
import { startWorld } from './startWorld.ts';

for (const scene of ['empty', 'usual', 'large'] as const) {
  const world = await startWorld({ scene, port: 0, servicesPort: 0 });
  console.log(`the ${scene} scene is ready in ${world.milliseconds} ms`);
  await world.stop();
}
