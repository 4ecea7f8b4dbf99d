/*
 * Checks the environment helpers with globals replaced by stubs, and the feature, address and
 * random text helpers with plain values. The stubs are removed after each test, so none leaks into
 * the next.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { FeatureName } from '../../tables/FEATURE_FLAG_DEFAULTS.ts';
import { getOsName, getSystemTheme, resolveStaticPath } from './environment.ts';
import { isFeatureEnabled } from './isFeatureEnabled.ts';
import { getOnionUrl } from './onionUrl.ts';
import { randomAlphanumeric } from './randomAlphanumeric.ts';

afterEach(() => vi.unstubAllGlobals());

// The first row shows that Windows is tested before macOS, even when the process contradicts it.
// Android and Chrome OS also report a Linux platform here, so the user agent tells them apart.
test.each([
  ['darwin', 'Win32', '', 'windows'],
  ['linux', '', '', 'linux'],
  ['', 'Linux armv8l', 'Mozilla/5.0 (Linux; Android 12)', 'android'],
  ['', 'Linux x86_64', 'Mozilla/5.0 (X11; CrOS x86_64)', 'chromeos'],
  ['', 'Linux x86_64', 'Mozilla/5.0 (X11; Linux x86_64)', 'linux'],
  ['', 'iPad', '', 'ios'],
  ['', 'iPad Simulator', '', ''],
])('process %j on platform %j with %j is %j', (processPlatform, platform, userAgent, name) => {
  vi.stubGlobal('process', { platform: processPlatform });
  vi.stubGlobal('navigator', { platform, userAgent });
  expect(getOsName()).toBe(name);
});

test('without media queries the system is light', () => {
  // Has to run before the stub, as it needs a global without matchMedia.
  expect(getSystemTheme()).toBe('light');
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  expect(getSystemTheme()).toBe('dark');
});

test('features differ by where the page runs', () => {
  expect(isFeatureEnabled('FILE_SYSTEM_SYNC')).toBe(true);
  expect(isFeatureEnabled('FILE_SYSTEM_SYNC', 'web')).toBe(false);
  // A name that objects inherit must not pass for a flag.
  expect(isFeatureEnabled('toString' as FeatureName)).toBe(false);
});

test('paths of static files begin with one slash', () => {
  expect(['a.png', '/a.png', '//a.png'].map(resolveStaticPath)).toEqual(Array(3).fill('/static/a.png'));
});

// Subdomain, path and query are kept, port and fragment dropped. The last two labels alone decide
// the domain, so a known name further left doesn't count.
test.each([
  ['https://btc1.tallymoor.example:8443/tx/5?a=1&b=2#top', 'http://btc1.tallymoor.onion/tx/5?a=1&b=2'],
  ['https://vexlon.example/coins', 'http://vexlon.onion/coins'],
  ['https://vexlon.example.attacker.example/', undefined],
  ['no address', undefined],
])('%s is %s within Tor', (url, onionUrl) => {
  expect(getOnionUrl(url)).toBe(onionUrl);
});

test('random texts use all letters and digits alike', () => {
  const counts = new Map<string, number>();
  for (const character of randomAlphanumeric(62_000)) {
    counts.set(character, (counts.get(character) ?? 0) + 1);
  }
  // 26 capitals, 26 small letters and 10 digits.
  expect(counts.size).toBe(62);
  // Six standard deviations around the 1000 that are expected.
  expect([...counts.values()].every((count) => Math.abs(count - 1000) < 190)).toBe(true);
  expect(randomAlphanumeric(0)).toBe('');
});
