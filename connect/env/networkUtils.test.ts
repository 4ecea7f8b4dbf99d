/*
 * Checks how origins are cut from addresses and how requests succeed or fail, with files read from
 * disk and a stubbed `fetch`.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { getOrigin, httpRequest } from './networkUtils.ts';

afterEach(() => vi.unstubAllGlobals());

// The match ends at the first "://", so the one in the query doesn't count; at least one character
// has to stand before it.
it.each([
  ['https://brenik.example:8088/a?b=c://d', 'https://brenik.example:8088'],
  ['file:///home/user/index.html', 'file://'],
  ['http://localhost', 'http://localhost'],
  ['brenik.example', 'unknown'],
  ['://brenik', 'unknown'],
])('finds the origin of %s', (address, origin) => {
  expect(getOrigin(address)).toBe(origin);
});

it('reads the carried files where there is no page', async () => {
  expect(await httpRequest('./data/bridge/latest.txt')).toBe('2.0.27');
  expect(await httpRequest('./data/bridge/latest.txt', 'binary')).toEqual(new TextEncoder().encode('2.0.27'));
  // A missing file becomes a 404 reply, so it fails with the same text as a request over HTTP.
  await expect(httpRequest('./data/none.json', 'json')).rejects.toThrow(
    'httpRequest error: ./data/none.json Not Found',
  );
});

it('takes only successful replies', async () => {
  vi.stubGlobal('fetch', async () => new Response('{}', { status: 503, statusText: 'Busy' }));
  const address = 'https://brenik.example/a.json';
  await expect(httpRequest(address, 'json')).rejects.toThrow(`httpRequest error: ${address} Busy`);
});
