/*
 * Builds the gallery into a temporary folder, serves it and drives it in Chromium, checking
 * accessibility, page errors and width. The setup steps depend on each other in that order, and
 * the teardown undoes them in reverse.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import axe from 'axe-core';
import { type Browser, chromium, type Page } from 'playwright';
import { build, type PreviewServer, preview } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { findChromium } from '../../desktop/shell/findChromium.ts';

const configFile = join(import.meta.dirname, 'vite.config.ts');

let folder: string;
let server: PreviewServer;
let browser: Browser;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'orvel-gallery-'));
  // Both calls need the same outDir: it overrides the one in the config file, so preview serves
  // this build and the regular output stays untouched.
  const options = { configFile, root: import.meta.dirname, build: { outDir: folder } };
  await build({ ...options, logLevel: 'error' });
  // Port 0 lets the system pick a free port; the test reads the address from resolvedUrls.
  server = await preview({ ...options, preview: { port: 0 } });
  browser = await chromium.launch({ executablePath: findChromium() });
});

// The optional calls cover a setup that failed before the server or browser existed.
afterAll(async () => {
  await browser?.close();
  await server?.close();
  await rm(folder, { recursive: true, force: true });
});

const findFaults = async (page: Page) => {
  // Defines window.axe in the page, which the next call uses.
  await page.evaluate(axe.source);
  const { violations } = await page.evaluate(() =>
    (window as unknown as { axe: typeof axe }).axe.run(
      // A tooltip's note floats outside of every landmark.
      { exclude: ['[role=tooltip]'] },
      {
        // The palettes are given; their contrast is known and kept.
        rules: { 'color-contrast': { enabled: false } },
      },
    ),
  );
  // One string per rule, so a failed comparison prints the offending markup.
  return violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join('\n')}`);
};

test('the gallery holds to the content policy, fits a narrow window and has a name for everything', async () => {
  const page = await browser.newPage({ viewport: { width: 1100, height: 900 } });
  const errors: string[] = [];
  // Listeners go on before the page loads, because blocked content is reported on the console
  // during loading.
  page.on('pageerror', ({ message }) => errors.push(message));
  page.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) errors.push(message.text());
  });
  await page.goto(server.resolvedUrls?.local[0] ?? '', { waitUntil: 'networkidle' });

  // What floats is there only while it is open.
  await page.getByRole('button', { name: 'More' }).first().click();
  await page.getByText('Confirmations').hover();
  await page.getByRole('tooltip').waitFor();
  await page.getByRole('combobox', { name: 'Currency' }).first().press('ArrowDown');
  expect(await findFaults(page)).toEqual([]);
  await page.getByRole('button', { name: 'Range' }).click();
  await page.getByRole('button', { name: 'Open' }).first().click();
  expect(await findFaults(page)).toEqual([]);
  await page.keyboard.press('Escape');

  await page.setViewportSize({ width: 400, height: 800 });
  // Content reaching to 430 pixels would make this 430.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(400);
  expect(errors).toEqual([]);
});
