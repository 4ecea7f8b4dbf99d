/*
 * Pins down what passes for "host:port": ports from 1 to 65535, and IPv6 in brackets, which the
 * result drops.
 */
import { expect, test } from 'vitest';
import { parseHostAndPort } from './parseHostAndPort.ts';

test.each([
  ['127.0.0.1:9050', { host: '127.0.0.1', port: 9050 }],
  ['tor-box.lan:1', { host: 'tor-box.lan', port: 1 }],
  ['[::1]:9150', { host: '::1', port: 9150 }],
])('%s', (address, parts) => expect(parseHostAndPort(address)).toEqual(parts));

test.each([
  '',
  '9050',
  'localhost',
  'localhost:',
  'localhost:0',
  'localhost:65536',
  'a b:1',
  'http://a:1',
  'a:1;direct://',
  '::1:9050',
  'a:1\n',
])('refuses "%s"', (address) => expect(parseHostAndPort(address)).toBeUndefined());
