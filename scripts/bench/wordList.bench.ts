/*
 * Builds a small page around the WordInput component, serves it to a browser and times how long
 * the component takes to handle three keys: one that opens the word list and two letters that
 * narrow it. The page itself does the timing and leaves the last result in a global, which the
 * script reads after each key press. The first round is reported apart from the later ones, since
 * it includes work that is done only once.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium } from 'playwright';
import { build, preview } from 'vite';
import { findChromium } from '../../desktop/shell/findChromium.ts';

/**
 * The first listener runs in the capture phase, before the component's handlers, and the second
 * after the event has bubbled up. Reading offsetHeight forces the layout, which would otherwise
 * happen after the measurement.
 */
const PAGE = `<div id="app"></div>
<script type="module">
  import { IntlProvider } from '@orvel/content';
  import { createElement } from 'react';
  import { createRoot } from 'react-dom/client';
  import { WordInput } from '${join(import.meta.dirname, '../../app/components/device/WordInput.tsx')}';
  const input = createElement(WordInput, { onSubmit() {} });
  createRoot(app).render(createElement(IntlProvider, { language: 'en', messages: {} }, input));

  // From the event to the end of layout: React renders a key's changes before the event reaches the window.
  let start;
  for (const type of ['keydown', 'input']) {
    addEventListener(type, () => { start = performance.now(); }, true);
    addEventListener(type, () => { document.body.offsetHeight; window.took = performance.now() - start; });
  }
</script>`;

// Within the project, so that its packages are found.
const root = await mkdtemp(join(import.meta.dirname, '../../node_modules/.word-list-'));
await writeFile(join(root, 'index.html'), PAGE);
await build({ root, configFile: false, logLevel: 'error' });
const server = await preview({ root, configFile: false, preview: { port: 0 } });
const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
await page.goto(server.resolvedUrls!.local[0]!, { waitUntil: 'networkidle' });

/**
 * The order of the keys matters: the list has to be open before "s" filters it, and "t" narrows
 * what "s" left.
 */
const times = { ArrowDown: [] as number[], s: [] as number[], t: [] as number[] };
for (let round = 0; round < 21; round++) {
  for (const [key, list] of Object.entries(times)) {
    await page.keyboard.press(key);
    // A letter fires keydown and then input, and the later event overwrites the value, so for
    // letters this is the time of the input event.
    list.push(await page.evaluate<number>('window.took'));
  }
  await page.keyboard.press('Escape');
}
for (const [name, [first, ...later]] of [
  ['opening 2048 words', times.ArrowDown],
  ['filtering by a letter', times.s],
  ['by a second letter', times.t],
] as const) {
  // Of the 20 later times the one at index 10 serves as the median.
  console.log(
    `${name}: ${first!.toFixed(1)} ms at first, ${later.sort((a, b) => a - b)[10]!.toFixed(1)} ms after that`,
  );
}

// The server reads from the temporary folder, so it is closed before the folder is removed.
await Promise.all([browser.close(), server.close()]);
await rm(root, { recursive: true });
