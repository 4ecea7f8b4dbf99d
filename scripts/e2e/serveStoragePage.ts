/*
 * Bundles the storage page into one script in memory, serves it on the loopback address and opens
 * it in a browser with a persistent profile. The profile folder outlives both `close` and `kill`,
 * so that stored data can be searched on the disk or met again by the next browser. The browser
 * starts with the first `openPage`; either way of ending it clears the shared variable, which
 * makes the next call launch another. `stop` comes last, because it removes the profile.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type BrowserContext, chromium } from 'playwright';
import { build, type Rolldown } from 'vite';
import { findChromium } from '../../desktop/shell/findChromium.ts';
import { searchFolder } from './searchFolder.ts';

/** The store and its database without screens, in a Chromium whose profile is on the disk. */
export const serveStoragePage = async () => {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: 'error',
    define: { 'process.env.NODE_ENV': '"production"' },
    build: {
      write: false,
      lib: {
        entry: join(import.meta.dirname, '../../app/testing/storagePage.ts'),
        formats: ['iife'],
        name: 'storagePage',
      },
    },
  })) as [Rolldown.RolldownOutput];
  const server = createServer(({ url }, response) => {
    response.setHeader('content-type', `text/${url === '/' ? 'html' : 'javascript'}; charset=utf-8`);
    response.end(url === '/' ? '<script src="page.js"></script>' : output[0].code);
  }).listen(0, '127.0.0.1');
  // Port 0 lets the system choose a free port, so the address can be read only once the server
  // listens.
  await once(server, 'listening');
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const profile = mkdtempSync(join(tmpdir(), 'orvel-storage-'));
  let browser: BrowserContext | undefined;
  const close = async () => {
    await browser?.close();
    browser = undefined;
  };

  return {
    origin,
    profile,
    openPage: async () => {
      browser ??= await chromium.launchPersistentContext(profile, { executablePath: findChromium() });
      const page = await browser.newPage();
      await page.goto(origin);
      return page;
    },
    /** The files of the browser's profile in which a text stands. */
    search: (text: string) => searchFolder(profile, { text }),
    /** Ends every process of the browser at once; the next page starts it again. */
    kill: async () => {
      const session = await browser!.browser()!.newBrowserCDPSession();
      const { processInfo } = await session.send('SystemInfo.getProcessInfo');
      const closed = browser!.waitForEvent('close');
      // The negative number addresses the whole process group of that id. The wait for `close` is
      // set up before the signal, or the event could pass unheard.
      process.kill(-processInfo.find(({ type }) => type === 'browser')!.id, 'SIGKILL');
      await closed;
      browser = undefined;
    },
    close,
    stop: async () => {
      // The browser ends first, as it would otherwise still write into the folder that is removed
      // below.
      await close();
      server.close();
      rmSync(profile, { recursive: true, force: true, maxRetries: 5 });
    },
  };
};
