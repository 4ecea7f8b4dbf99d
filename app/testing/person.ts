import { waitFor } from '@orvel/connect/testing';
// biome-ignore lint/style/noRestrictedImports: part of the tests, which run on the software device
import type { StartedDevice } from '@orvel/simulator';

/** What somebody does who holds a software device. Each act waits until the device asks for it. */
export const personWith = (device: StartedDevice) => {
  const asked = () =>
    waitFor(async () => {
      const state = await device.state();
      return state.waits && state;
    }, 'a question of the device');
  const act = async (name: string, body?: string) => {
    const state = (await asked()) as Awaited<ReturnType<StartedDevice['state']>>;
    await device.control(name, body);
    return state;
  };
  return {
    asked,
    press: () => act('press'),
    refuse: () => act('refuse'),
    type: (text: string) => act('type', text),
    /** The keys that spell a PIN on the shuffled keypad. */
    findKeys: async (pin: string) => {
      const matrix = await waitFor(async () => (await device.state()).matrix, 'the keypad');
      return [...pin].map((digit) => matrix.indexOf(digit) + 1);
    },
  };
};
