import { SCENE_SEED } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { type StartedApp, startApp } from '../../../scripts/e2e/startApp.ts';
import { personWith } from '../../testing/person.ts';

const WORDS = SCENE_SEED.split(' ');

let app: StartedApp;
afterEach(() => app.stop());

const click = (name: string | RegExp) =>
  app.page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .last()
    .click();

test.each(['ilvar', 'sorn'] as const)(
  'an empty %s is recovered from its words, and finds its coins',
  { timeout: 240_000 },
  async (model) => {
    app = await startApp({
      firstRun: true,
      devices: [{ model, seed: undefined, label: undefined, auto: false }],
    });
    const { page, device } = app;
    const person = personWith(device);
    for (const name of ['Confirm', 'Setup Vexlon', 'Continue', /Recover wallet/]) await click(name);

    if (model === 'sorn') {
      await click('Start recovery');
      await person.press();
      for (const text of ['12', ...WORDS]) await person.type(text);
    } else {
      for (const name of [/12 words/, /Standard recovery/]) await click(name);
      await person.press();
      // It asks in an order of its own, and for as many false words as true ones.
      let asked = '';
      for (let count = 0; count < 24; count++) {
        const read = async () => {
          const { recovery_fake_word, recovery_word_pos, screen } = await device.state();
          return { word: recovery_fake_word ?? WORDS[recovery_word_pos! - 1], screen: screen.join() };
        };
        await expect.poll(() => read().then(({ word, screen }) => !!word && screen !== asked)).toBe(true);
        const { word, screen } = await read();
        asked = screen;
        await page.getByRole('combobox').fill(word!);
        if (count === 0) await app.picture('recovery-word');
        await page.getByRole('option', { name: word, exact: true }).click();
      }
    }

    await app.see('Recovery completed');
    await app.picture(`recovery-${model}`);
    for (const name of ['Continue', 'Skip', 'Skip PIN', 'Complete setup', 'Access Orvel']) await click(name);
    await page.getByTestId('@passphrase-type/standard').click();
    await page.getByTestId('@dashboard/graph').waitFor();
    expect(app.errors).toEqual([]);
  },
);
