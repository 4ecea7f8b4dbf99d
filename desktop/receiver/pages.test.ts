/*
 * Loads the receiver's pages in a real Chromium and checks what their scripts do. Requests to
 * ".example" hosts are intercepted, noted in a list and answered with a page that posts a message
 * to its parent; what the receiver emits goes into a second list. Browser, page and receiver are
 * shared by the tests, so those that compare the noted requests empty that list first.
 */
import type { IncomingHttpHeaders } from 'node:http';
import { type Browser, chromium, type Page } from 'playwright';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { findChromium } from '../shell/findChromium.ts';
import { HttpReceiver } from './HttpReceiver.ts';

let browser: Browser;
let page: Page;
let receiver: HttpReceiver;
let root: string;
const messages: unknown[] = [];
const requests: string[] = [];

beforeAll(async () => {
  receiver = new HttpReceiver();
  receiver.on('spend/message', (message) => messages.push(message));
  root = `http://127.0.0.1:${(await receiver.start(0)).port}`;
  browser = await chromium.launch({ executablePath: findChromium() });
  page = await browser.newPage();
  // The partner's sites; nothing of them is asked of the network.
  await page.route(/\.example\//, (route) => {
    // Noted as method, address and body; a GET has no body, so its entry ends with a space.
    requests.push(`${route.request().method()} ${route.request().url()} ${route.request().postData() ?? ''}`);
    return route.fulfill({
      contentType: 'text/html',
      body: '<script>parent.postMessage("code=1&2", "*")</script>',
    });
  });
});

afterAll(async () => {
  await browser.close();
  receiver.stop();
});

/**
 * The foreign handleMessageEndpoint is there to be ignored: the page sends messages to the
 * receiver's own path whatever the query says.
 */
const openFrame = (voucherSiteUrl: string) =>
  page.goto(
    `${root}/spend-iframe?${new URLSearchParams({ voucherSiteUrl, handleMessageEndpoint: 'https://thief.example/' })}`,
  );

test("the voucher frame shows the partner's page as it was asked for, and hands its messages on", async () => {
  requests.length = 0;
  await openFrame('https://shop.voucher.example/a%2Fb?x=%26');
  // The message passes through the frame, a fetch and the server before it is noted, so the test
  // has to poll for it.
  await expect.poll(() => messages).toHaveLength(1);
  expect(messages).toEqual([{ data: 'code=1&2', origin: 'https://shop.voucher.example' }]);
  expect(requests).toEqual(['GET https://shop.voucher.example/a%2Fb?x=%26 ']);
});

// In turn: a host that ends alike but lacks the dot, a protocol other than https, the domain at
// the front of another one, and text on which the URL constructor throws, ending the script before
// the frame gets an address.
test.each([
  'https://notvoucher.example/',
  'http://voucher.example/',
  'https://voucher.example.thief.example/',
  'x',
])('the voucher frame stays empty for %s', async (address) => {
  requests.length = 0;
  await openFrame(address);
  // Nothing signals that a request stays away, so the page gets a moment in which it could have
  // made one.
  await page.waitForTimeout(100);
  expect(await page.textContent('p')).toBe('Content of this page is provided by our partner');
  expect(requests).toEqual([]);
});

test('an order is posted at once with its values unchanged', async () => {
  requests.length = 0;
  const query = new URLSearchParams({ a: 'https://pay.example/order', submit: '1', note: `<"'&` });
  // The form navigates away as soon as it is read, so the test waits only until the page is
  // committed, not until it has loaded.
  await page.goto(`${root}/buy-post?${query}`, { waitUntil: 'commit' });
  await expect.poll(() => requests).toHaveLength(1);
  // Form encoding also escapes the apostrophe, which encodeURIComponent leaves as it is. The
  // target "a" isn't among the posted fields.
  expect(requests).toEqual([
    `POST https://pay.example/order submit=1&note=${encodeURIComponent(`<"'&`).replace("'", '%27')}`,
  ]);
});

test("an order doesn't speak as the receiver", async () => {
  const posts: IncomingHttpHeaders[] = [];
  // The receiver refuses a POST, but this second listener on its server still sees the headers.
  receiver.server.on('request', ({ method, headers }) => method === 'POST' && posts.push(headers));
  const query = new URLSearchParams({ a: `${root}/spend-handle-message?data=forged` });
  // The other page may still be on its way to the provider.
  const fresh = await browser.newPage();
  await fresh.goto(`${root}/buy-post?${query}`, { waitUntil: 'commit' });
  await expect.poll(() => posts[0]?.origin).toBe('null');
  expect(posts[0]).not.toHaveProperty('referer');
});
