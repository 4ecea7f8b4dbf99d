/*
 * Starts the desktop on a display of its own, questions the page in its window and takes a
 * screenshot.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Desktop, startDesktop } from './testing/startDesktop.ts';
import { type Display, startDisplay } from './testing/startDisplay.ts';

let display: Display;
let desktop: Desktop;

beforeAll(async () => {
  display = await startDisplay();
  desktop = await startDesktop({ display });
});

// The reverse of the start: the desktop was given the display, so it stops first.
afterAll(async () => {
  await desktop.stop();
  display.stop();
});

test('shows one window', async () => {
  expect(
    await desktop.run(() => [document.title, location.href, isSecureContext, navigator.userAgent]),
  ).toEqual([]);
  console.log(
    display.titles(),
    desktop.lines.filter((l) => l.includes('Focus')),
  );
  display.screenshot('/tmp/exp/shot.png');
});
