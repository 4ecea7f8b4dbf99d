/*
 * Builds the core's iframe page and a host page with Vite, serves them from a temporary folder and
 * drives them in a real Chromium against simulated devices. The server, device, daemon and browser
 * are started once and shared by the tests, while each test opens pages of its own. Events
 * reported by the library are gathered in window.events inside the page, and the helpers look into
 * that array from outside. The last test brings its own device and browser context, because it
 * blocks the daemon and goes over USB.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { extname, join } from 'node:path';
import {
  createUsb,
  type StartedDaemon,
  type StartedDevice,
  startDaemon,
  startDevice,
} from '@orvel/simulator';
import { type Browser, chromium, type Page } from 'playwright';
import { build } from 'vite';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { findChromium } from '../../desktop/shell/findChromium.ts';
import type { BrenikConnectClient } from '../index.ts';
import { positions } from '../test/person.ts';
import { SEED, settings } from '../test/startHost.ts';

declare global {
  interface Window {
    BrenikConnect: BrenikConnectClient;
    events: { type: string }[];
  }
}

/**
 * Scripts and frames may come from the page's own origin only, so an inline script would be
 * blocked and reported; connections are open because the daemon answers on another port, which is
 * another origin.
 */
const CONTENT_POLICY = "default-src 'self';connect-src *;img-src 'self' data:";
const TYPES: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.json': 'application/json',
};
const BASE = '/static/connect/';

const folder = mkdtempSync(join(tmpdir(), 'core-page-'));
let server: Server;
let port: number;
let device: StartedDevice;
let daemon: StartedDaemon;
let browser: Browser;

/** The built pages, as the desktop program serves them. */
const serve = () =>
  createServer(({ url = '', headers }, response) => {
    // "/static/connect/iframe.html?a=1" becomes "iframe.html": pathname drops the query, and the
    // rest is looked up in the build folder.
    const file = new URL(url, 'http://localhost').pathname.replace(BASE, '');
    try {
      const content = readFileSync(join(folder, file));
      const isForeign = !headers.host?.startsWith('localhost');
      response.writeHead(200, {
        'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream',
        ...(isForeign ? {} : { 'Content-Security-Policy': CONTENT_POLICY }),
      });
      response.end(content);
    } catch {
      // readFileSync throws for a file that isn't there, before a header has been written, so the
      // status can still be set here.
      response.writeHead(404).end();
    }
  });

beforeAll(async () => {
  const root = join(import.meta.dirname, '..');
  // The built pages keep their folders, which is why the tests open the host page at
  // test/host.html below the base.
  const input = [join(root, 'iframe.html'), join(root, 'test/host.html')];
  await build({
    configFile: join(root, 'vite.config.ts'),
    logLevel: 'error',
    build: { outDir: folder, rollupOptions: { input } },
  });
  server = serve();
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, resolve));
  port = (server.address() as AddressInfo).port;
  device = await startDevice({ model: 'ilvar', seed: SEED, pin: '1234', auto: true });
  daemon = await startDaemon({ devices: [device.port] });
  // The browser comes last because its resolver rule needs the daemon's port.
  browser = await chromium.launch({
    executablePath: findChromium(),
    // The page asks the daemon's usual port.
    args: [`--host-resolver-rules=MAP 127.0.0.1:21325 127.0.0.1:${daemon.port}`],
  });
});

afterAll(async () => {
  // The optional calls let the teardown go on when beforeAll has failed halfway and left some of
  // these unset.
  await browser?.close();
  server?.close();
  await Promise.all([device?.stop(), daemon?.stop()]);
  rmSync(folder, { recursive: true, force: true });
});

/** Embeds the core's page in the host's and notes what it says. */
const init = (page: Page, webusb = false) =>
  page.evaluate(
    async (given) => {
      window.events = [];
      // The listeners are put on before init, so that what is reported while it runs is noted too.
      for (const stream of ['UI_EVENT', 'DEVICE_EVENT', 'TRANSPORT_EVENT']) {
        window.BrenikConnect.on(stream, (event) => window.events.push(event));
      }
      await window.BrenikConnect.init(given);
    },
    { ...settings, webusb, connectSrc: `http://localhost:${port}${BASE}` },
  );

const open = async (host: string) => {
  const page = await browser.newPage();
  // Filled by the listeners for as long as the page lives, also with uncaught errors, so a test
  // checks it at its end.
  const violations: string[] = [];
  page.on('console', (message) => {
    if (message.text().includes('Content Security Policy')) violations.push(message.text());
  });
  page.on('pageerror', (error) => violations.push(error.message));
  await page.goto(`http://${host}:${port}${BASE}test/host.html`);
  await init(page);
  return { page, violations };
};

/**
 * Searches all the events noted so far, so it also resolves when the event came before the
 * question.
 */
const heard = (page: Page, type: string) =>
  page.waitForFunction((t) => window.events.some((e) => e.type === t), type);

test('under the content policy of the application a host page reads the device and enters its PIN', async () => {
  const { page, violations } = await open('localhost');
  await heard(page, 'device-connect');
  const features = await page.evaluate(() => window.BrenikConnect.getFeatures());
  expect(features).toMatchObject({ success: true, payload: { initialized: true } });

  // Not awaited yet: the call can end only after the PIN has been sent further down.
  const state = page.evaluate(() => window.BrenikConnect.getDeviceState());
  await heard(page, 'ui-request_pin');
  // The positions depend on the matrix that the device shows at this moment, so it is read only
  // after the PIN was requested.
  const payload = positions((await device.state()).matrix!, '1234');
  await page.evaluate(
    (pin) => window.BrenikConnect.uiResponse({ type: 'ui-receive_pin', payload: pin }),
    payload,
  );
  expect(await state).toMatchObject({ success: true, payload: { state: expect.stringContaining('@') } });

  // The device is free again although the page has kept it and gone without a word.
  await page.evaluate(() => window.BrenikConnect.getFeatures({ keepSession: true }));
  // Reloading throws away window.events, so the device-connect awaited next can only come from the
  // new page.
  await page.reload();
  await init(page);
  await heard(page, 'device-connect');
  expect(violations).toEqual([]);
  await page.close();
});

test("a host is told when the core can't be loaded", async () => {
  const page = await browser.newPage();
  // Makes the dynamic import in page.ts fail; its error text travels to the host and rejects init.
  await page.route(/connectPage/, (route) => route.abort());
  await page.goto(`http://localhost:${port}${BASE}test/host.html`);
  await expect(init(page)).rejects.toThrow('Failed to fetch');
  await page.close();
});

test('a foreign page hears of no device, and none of its calls that need a permission succeeds', async () => {
  const { page } = await open('127.0.0.1');
  const results = await page.evaluate(async () => {
    const { BrenikConnect } = window;
    // A call that waits for a permission doesn't settle, so the race turns 1.5 seconds of silence
    // into a value that can be compared.
    const limit = () => new Promise((resolve) => setTimeout(resolve, 1500, 'unanswered'));
    const pin = await Promise.race([BrenikConnect.changePin(), limit()]);
    const login = BrenikConnect.requestLogin();
    // The page can't answer for the user.
    const grant = { type: 'ui-receive_permission', payload: { granted: true, remember: true } };
    // Repeated every 50 ms so that a grant also arrives after the question has been opened, not
    // just before it.
    const asking = setInterval(() => BrenikConnect.uiResponse(grant), 50);
    const answer = await Promise.race([login, limit()]);
    clearInterval(asking);
    return [pin, answer, window.events];
  });
  expect(results).toEqual([
    expect.objectContaining({ success: false }),
    'unanswered',
    expect.not.arrayContaining([
      expect.objectContaining({ event: expect.stringMatching('DEVICE|TRANSPORT') }),
    ]),
  ]);
  await page.close();
});

test('without the daemon, two pages share a device over USB through the shared worker', async () => {
  const own = await startDevice({ seed: SEED });
  const bus = await startDaemon({ devices: [own.port] });
  // A context of its own keeps the blocked daemon and the injected USB away from the other tests.
  const context = await browser.newContext();
  onTestFinished(async () => {
    await context.close();
    await Promise.all([own.stop(), bus.stop()]);
  });
  await context.route('http://127.0.0.1:21325/**', (route) => route.abort());
  // Runs in each frame but gives USB only to the embedded ones, where the core lives. createUsb is
  // pasted in as source text, so it can't use anything from outside its own body.
  await context.addInitScript(`if (window !== top) {
    const value = (${createUsb})(${JSON.stringify(bus.url)});
    Object.defineProperty(navigator, 'usb', { value });
    addEventListener('pagehide', value.close);
  }`);
  const openPage = async () => {
    const page = await context.newPage();
    await page.goto(`http://localhost:${port}${BASE}test/host.html`);
    await init(page, true);
    return page;
  };
  const params = { device: { path: String(own.port) } };
  const read = (page: Page) => page.evaluate((given) => window.BrenikConnect.getFeatures(given), params);
  const hold = async (page: Page) => {
    // The promise is returned inside an object, because an async function would wait for a bare
    // one, and this call stays open until somebody presses or takes the device. The catch covers a
    // page that is closed meanwhile.
    const outcome = page.evaluate((given) => window.BrenikConnect.changePin(given), params).catch(() => {});
    await expect.poll(async () => (await own.state()).waits).toBe('press');
    return { outcome };
  };
  const getLast = (page: Page, type: string) =>
    page.evaluate((wanted) => window.events.findLast((event) => event.type === wanted), type);

  const first = await openPage();
  await heard(first, 'device-connect');
  await heard(first, 'transport-start');
  expect(await getLast(first, 'transport-start')).toMatchObject({ payload: { type: 'WebUsbPlugin' } });
  expect(await first.getAttribute('iframe', 'allow')).toBe('usb');
  const { outcome } = await hold(first);

  // The second page sees a device held by the first; reading it takes it over and ends the first
  // page's open call.
  const second = await openPage();
  await heard(second, 'device-connect_unacquired');
  expect(await read(second)).toMatchObject({ success: true });
  expect(await outcome).toMatchObject({ payload: { code: 'Device_UsedElsewhere' } });

  await expect.poll(() => getLast(first, 'device-changed')).toMatchObject({ payload: { status: 'used' } });

  // A page that comes now finds the device free only if the closed one has given it back.
  await hold(second);
  await second.close();
  const third = await openPage();
  await expect.poll(() => getLast(third, 'device-connect')).toMatchObject({ payload: { type: 'acquired' } });
  // Polled because the third page may still be busy with the device at the first try.
  await expect.poll(async () => (await read(first)).success).toBe(true);

  // Without USB the core looks for the daemon again.
  await first.evaluate(() => window.BrenikConnect.disableWebUSB());
  await heard(first, 'transport-error');
  await heard(first, 'device-disconnect');
});
