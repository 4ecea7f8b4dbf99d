/*
 * Runs the xdg-open that startBrowser writes, with a fake chromium that appends its arguments to a
 * file instead of opening a window.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startBrowser } from './startBrowser.ts';

test("the demo's xdg-open starts Chromium with the shop's switches, and leads our hosts to the local server", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'orvel-browser-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  writeFileSync(join(folder, 'chromium'), `#!/bin/sh\necho "$@" >>'${folder}/starts'\n`, { mode: 0o755 });
  // Has to come before startBrowser, which looks for the browser as soon as it is called.
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`);

  const { bin } = startBrowser(folder, async () => ['--shop']);
  for (const host of ['exchange.swapry.example', 'other.example']) {
    execFileSync(join(bin, 'xdg-open'), [`https://${host}/a?b=$c`]);
  }
  // The two starts don't wait for each other, so their lines are sorted. Until the file exists the
  // read throws, and the poll tries again. The $c must arrive as it was sent, not expanded by a
  // shell.
  await expect
    .poll(
      () =>
        readFileSync(join(folder, 'starts'), 'utf8')
          .match(/--shop.*/g)
          ?.sort(),
      { timeout: 10_000 },
    )
    .toEqual(['--shop http://127.0.0.1:3330/a?b=$c', '--shop https://other.example/a?b=$c']);
});
