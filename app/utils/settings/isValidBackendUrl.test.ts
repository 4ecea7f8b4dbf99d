import { expect, test } from 'vitest';
import { isValidBackendUrl } from './isValidBackendUrl.ts';

test.each([
  ['https://btc.home.example', true],
  ['wss://node.example:9130/websocket', true],
  ['http://pi', true],
  ['HTTPS://NODE.EXAMPLE/', true],
  ['http://127.0.0.1:19121/btc/', true],
  ['http://a:9130', true],
  ['ws://my_node.lan', true],
  ['ftp://node.example', false],
  ['https://node.example/?key=1', false],
  ['https://node.example/index.html', false],
  ['https://node.example//btc', false],
  ['https://me:secret@node.example', false],
  ['https://node.example.', false],
  ['https://node.example:123456', false],
  ['https://node .example', false],
])('%s is a backend: %s', (url, isValid) => {
  expect(isValidBackendUrl(url)).toBe(isValid);
});

test.each(['https://', 'https://node.example/'])(
  'a long text behind %s is refused, not pondered',
  (start) => {
    expect(isValidBackendUrl(`${start}${'a'.repeat(100_000)}!`)).toBe(false);
  },
);
