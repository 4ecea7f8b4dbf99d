/*
 * Builds the browser's switch list from fixed options and a user id and checks what it contains,
 * without starting a browser.
 */
import { expect, test } from 'vitest';
import { browserSwitches } from './launchChromium.ts';

const options = {
  program: '/b',
  profile: '/p',
  name: 'orvel',
  src: 'http://localhost/',
  proxyPort: 1,
  relaxed: false,
};

test('only root goes without the sandbox, and only the development program without web security', () => {
  // Keeps just the switches that concern these rules, in list order; an undefined id, as where
  // `process.getuid` is missing, counts as not root.
  const find = (userId: number | undefined, relaxed = false) =>
    browserSwitches({ ...options, relaxed }, userId).filter((name) => /sandbox|security|insecure/.test(name));
  expect(find(0)).toEqual(['--no-sandbox']);
  for (const userId of [1, 1000, undefined]) expect(find(userId)).toEqual([]);
  expect(find(1000, true)).toEqual(['--disable-web-security', '--allow-running-insecure-content']);
});

test('nobody is shown a warning about the switches above the page', () => {
  for (const userId of [0, 1000]) expect(browserSwitches(options, userId)).toContain('--test-type');
});
