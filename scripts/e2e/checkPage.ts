/*
 * Checks one page of the running app through two functions that run inside the browser and return
 * strings, so that a failed check names the elements at fault. Faults are looked for at the usual
 * window size, sideways scrolling at the least one. Both are polled, which gives a page time to
 * settle.
 */
import axe from 'axe-core';
import type { Page } from 'playwright';
import { expect } from 'vitest';
import type { StartedApp } from './startApp.ts';

const LEAST_WINDOW = { width: 770, height: 700 };
const USUAL_WINDOW = { width: 1280, height: 800 };

const findFaults = (page: Page) =>
  page.evaluate(async () => {
    // The palettes are given; their contrast is known and kept.
    const rules = { 'color-contrast': { enabled: false } };
    const { violations } = await (window as unknown as { axe: typeof axe }).axe.run(
      { exclude: ['iframe', '[role=tooltip]'] },
      { rules },
    );
    // The log is cut out, so that its words don't count as raw text; without a log, the empty
    // string changes nothing.
    const log = document.querySelector('[data-test="@log/content"]')?.textContent ?? '';
    // biome-ignore lint/performance/useDomNodeTextContent: only what is shown
    const text = document.body.innerText.replace(log, '');
    // A key such as TR_SEND_ALL counts as raw text, a plain BTC doesn't. A picture that is still
    // loading isn't complete, and so isn't called broken.
    return [
      ...violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html.slice(0, 160)}`)),
      ...(text.match(/\b(?:[A-Z]+_[A-Z_]{2,}|undefined|NaN)\b|\[object/g) ?? []),
      ...[...document.images]
        .filter((image) => image.complete && !image.naturalWidth)
        .map(({ src }) => `broken: ${src}`),
    ];
  });

const findSidewaysScrolling = (page: Page) =>
  page.evaluate(() =>
    [
      document.documentElement,
      ...document.querySelectorAll<HTMLElement>('main, [role=dialog], [role=dialog] > *'),
    ]
      .filter(({ scrollWidth, offsetWidth }) => scrollWidth > offsetWidth + 1)
      .map(({ outerHTML }) => outerHTML.slice(0, 120)),
  );

/** What must hold on every page: no error, raw text, broken picture, barrier or sideways scrolling. Takes its picture too. */
export const checkPage = async ({ page, picture, errors }: StartedApp, name: string) => {
  // A newly loaded document has lost the script, so it is put in again wherever it is missing.
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  await page.setViewportSize(USUAL_WINDOW);
  await picture(name);
  await expect.poll(() => findFaults(page), { message: name }).toEqual([]);
  await page.setViewportSize(LEAST_WINDOW);
  await expect.poll(() => findSidewaysScrolling(page), { message: name }).toEqual([]);
  await page.setViewportSize(USUAL_WINDOW);
  // Comes last, so that errors raised while the window changed its size count too.
  expect(errors, name).toEqual([]);
};
