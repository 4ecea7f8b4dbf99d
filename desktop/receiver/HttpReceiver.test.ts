/*
 * Starts a real receiver on loopback before each test and calls it over HTTP. The listeners put
 * the first value of each event into one shared list, so a test can compare the page that came
 * back with what was handed on. A refused request shows as undefined, because the receiver cuts
 * the connection instead of answering.
 */
import { request } from 'node:http';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { HttpReceiver } from './HttpReceiver.ts';

let receiver: HttpReceiver;
let port: number;
const events: unknown[] = [];

/** The page that answers, or nothing when the connection is closed without an answer. */
const ask = (path: string, referer?: string, method = 'GET') =>
  new Promise<string | undefined>((resolve) => {
    request({ port, path, method, headers: referer ? { referer } : {} }, async (response) => {
      let body = '';
      for await (const part of response) body += part;
      resolve(body);
    })
      .on('error', () => resolve(undefined))
      .end();
  });

beforeEach(async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  receiver = new HttpReceiver();
  // The list outlives a test, so it is emptied here; otherwise one test's events would show up in
  // the next one's comparison.
  events.length = 0;
  for (const event of ['oauth/response', 'buy/redirect', 'sell/redirect', 'spend/message'] as const)
    receiver.on(event, (...values: unknown[]) => events.push(values[0]));
  // Port 0 lets the system pick a free port, which is then read back for the requests.
  port = (await receiver.start(0)).port;
});

afterEach(() => receiver.stop());

test('hands on what comes back from the browser', async () => {
  expect(await ask('/oauth?code=abc&state=xyz')).toContain('You may now close this window.');
  // Without a query there is nothing to hand on, so this request adds no entry to the expected
  // list; the sell return below lacks "p" and adds none either.
  await ask('/oauth');
  await ask('/oauth?code=def', 'https://accounts.google.com/');
  await ask('/buy-redirect?p=%2Fcoinmarket-redirect%2Fdetail%2Fbtc%2Fnormal%2F0%2Fx', 'https://pay.example/');
  await ask('/sell-redirect?q=1');
  await ask('/spend-handle-message?data=x%20y&origin=z', `http://127.0.0.1:${port}/spend-iframe`);
  expect(events).toEqual([
    { search: '?code=abc&state=xyz' },
    { search: '?code=def' },
    '/coinmarket-redirect/detail/btc/normal/0/x',
    { data: 'x y', origin: 'z' },
  ]);
});

// Paths and plain hosts must match as a whole, so "/oauth/" and "notlocalhost" fail; a wildcard is
// compared with its leading dot, which the bare domain lacks.
test.each([
  ['another method', '/oauth?code=1', undefined, 'POST'],
  ['an unknown path', '/oauth/', undefined, 'GET'],
  ["another site's page", '/spend-handle-message?data=1', 'https://site.example/', 'GET'],
  ['a message without a page', '/spend-handle-message?data=1', undefined, 'GET'],
  ['a host that only ends alike', '/spend-handle-message?data=1', 'http://notlocalhost/', 'GET'],
  ['the bare domain of a wildcard', '/spend-handle-message?data=1', 'https://upstream.example/', 'GET'],
])('leaves %s unanswered', async (_, path, referer, method) => {
  expect(await ask(path, referer, method)).toBeUndefined();
  expect(events).toEqual([]);
});

test("takes messages from the makers' subdomains", async () => {
  expect(await ask('/spend-handle-message?data=1', 'https://a.vexlon.example/x')).toBeDefined();
});

test('forwards an order as a form with every value escaped', async () => {
  const query = new URLSearchParams({ a: 'https://pay.example/?a=1&b=2', '"><b>': `<'"&` });
  const page = await ask(`/buy-post?${query}`);
  expect(page).toContain('action="https://pay.example/?a=1&#38;b=2"');
  expect(page).toContain('name="&#34;&#62;&#60;b&#62;" value="&#60;&#39;&#34;&#38;"');
});

// The first two parse as URLs but have the wrong protocol; the last two don't parse at all.
test.each(['javascript:alert(1)', 'file:///etc/passwd', 'pay.example', ''])(
  'forwards no order to "%s"',
  async (target) => expect(await ask(`/buy-post?a=${encodeURIComponent(target)}&x=1`)).not.toContain('<form'),
);

test('knows the addresses of its routes only', () => {
  expect(receiver.getRouteAddress('/oauth')).toBe(`http://127.0.0.1:${port}/oauth`);
  for (const path of ['/', '/oauth/', undefined]) expect(receiver.getRouteAddress(path)).toBeUndefined();
});

// The receiver from beforeEach still holds this port.
test('fails when its port is taken', async () => {
  await expect(new HttpReceiver().start(port)).rejects.toMatchObject({ code: 'EADDRINUSE' });
});
