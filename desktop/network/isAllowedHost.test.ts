import { expect, test, vi } from 'vitest';
import { findPageHosts } from '../../scripts/building/findPageHosts.ts';

test('the page may ask the hosts that its build names, and no other', async () => {
  const config = JSON.stringify({
    whitelist: [{ origin: 'elsewhere.test' }],
    assets: [{ url: './data/coins.json' }, { url: 'https://data.makers.test:8443/firmware/releases.json' }],
  });
  vi.stubGlobal('__PAGE_HOSTS__', findPageHosts(config, 'https://key@o1.reports.test/42'));
  const { isAllowedHost } = await import('./isAllowedHost.ts');
  const hosts = ['data.makers.test', 'o1.reports.test', 'localhost', 'elsewhere.test', 'reports.test', 'key'];
  expect(hosts.filter(isAllowedHost)).toEqual(['data.makers.test', 'o1.reports.test', 'localhost']);
});
