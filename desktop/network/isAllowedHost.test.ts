/*
 * Checks that hosts from the page's build are allowed beside the fixed ones, but not whitelist
 * origins, browser downloads, a parent domain or the user name in a URL.
 */
import { expect, test, vi } from 'vitest';
import { findPageHosts } from '../../scripts/building/findPageHosts.ts';

test('the page may ask the hosts that its build names, and no other', async () => {
  const config = JSON.stringify({
    whitelist: [{ origin: 'elsewhere.test' }],
    supportedBrowsers: { chromium: { download: 'https://www.browser.test/' } },
    assets: [{ url: './data/coins.json' }, { url: 'https://data.makers.test:8443/firmware/releases.json' }],
  });
  vi.stubGlobal('__PAGE_HOSTS__', findPageHosts(config, 'https://key@o1.reports.test/42'));
  // Imported only now, because the list of hosts is built from the global as the module loads.
  const { isAllowedHost } = await import('./isAllowedHost.ts');
  const others = ['elsewhere.test', 'www.browser.test', 'reports.test', 'key'];
  const hosts = ['data.makers.test', 'o1.reports.test', 'localhost', ...others];
  expect(hosts.filter(isAllowedHost)).toEqual(['data.makers.test', 'o1.reports.test', 'localhost']);
});
