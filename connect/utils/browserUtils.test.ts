/*
 * Fakes the browser by stubbing the globals that hold the user agent, then checks the suggested
 * platform, the marks on installer packages and the verdict on the browser. The stubs are removed
 * after each test, so each one begins without a `window`, which stands for an unknown system.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TransportInfo } from '../data/index.ts';
import {
  getBrowserState,
  getSuggestedPlatform,
  suggestBridgeInstaller,
  suggestUdevInstaller,
} from './browserUtils.ts';

const openPage = (userAgent: string) => {
  vi.stubGlobal('navigator', { userAgent });
  // The shorthand reads the global `navigator`, so that one must be stubbed first.
  vi.stubGlobal('window', { navigator });
};

const release = {
  version: [2, 0, 27],
  directory: 'bridge/{version}/',
  packages: [
    { name: 'rpm', platform: ['rpm64'], url: 'b-{version}.rpm' },
    { name: 'Windows', platform: ['win32', 'win64'], url: 'b.exe', signature: 'b.exe.asc' },
  ],
  changelog: '',
};

// Marks stay on the stored info, so it is parsed anew before each test.
beforeEach(() => void TransportInfo.parseBridgeJSON([release]));
afterEach(() => vi.unstubAllGlobals());

const FEDORA = 'Mozilla/5.0 (X11; Fedora; Linux x86_64; rv:120.0) Gecko/20100101 Firefox/120.0';
const WINDOWS =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/58.0.0.0 Safari/537.36';
const ANDROID =
  'Mozilla/5.0 (Linux; Android 13; Pixel 7) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/116.0.0.0 Mobile Safari/537.36';

// Fedora appears in the list of RPM systems, while the second agent names no such system and gets
// deb, with `i686` making it 32-bit. Taking `Win64; x64` out of the Windows agent leaves no 64-bit
// token, hence win32. Android matches no case and gets no installer.
it.each([
  [FEDORA, 'rpm64'],
  [
    'Mozilla/5.0 (X11; Linux i686) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/100.0.0.0 Safari/537.36',
    'deb32',
  ],
  [
    'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/16.0 Safari/605.1.15',
    'mac',
  ],
  [WINDOWS, 'win64'],
  [WINDOWS.replace('Win64; x64', 'rv'), 'win32'],
  [ANDROID, undefined],
])('suggests an installer for %s', (userAgent, platform) => {
  openPage(userAgent);
  expect(getSuggestedPlatform()).toBe(platform);
});

it('marks the package that fits, once the system is known', () => {
  const preferred = () => suggestBridgeInstaller().packages.map((installer) => installer.preferred);
  // No page is open yet, so no platform is suggested and the packages stay unmarked.
  expect(preferred()).toEqual([undefined, undefined]);
  openPage(FEDORA);
  expect(preferred()).toEqual([true, false]);
  expect(suggestUdevInstaller().packages.find((installer) => installer.preferred)?.name).toBe('RPM package');
  openPage(WINDOWS);
  // The mark set for Fedora stands although the page is now on Windows, because info that already
  // has a preferred package is returned as it is.
  expect(preferred()).toEqual([true, false]);
  expect(TransportInfo.getBridgeInfo().packages).toEqual([
    { name: 'rpm', platform: ['rpm64'], url: 'bridge/2.0.27/b-2.0.27.rpm', preferred: true },
    {
      name: 'Windows',
      platform: ['win32', 'win64'],
      url: 'bridge/2.0.27/b.exe',
      signature: 'bridge/2.0.27/b.exe.asc',
      preferred: false,
    },
  ]);
});

it('judges browsers by the configured list', () => {
  const list = { chrome: { version: 59, download: '', update: '' } };
  expect(getBrowserState(list)).toMatchObject({ name: 'unknown', supported: false });
  openPage(WINDOWS);
  // Chrome 58 is below the listed 59, so it is outdated; 60 passes below.
  expect(getBrowserState(list)).toMatchObject({ osname: 'Windows', supported: false, outdated: true });
  openPage(WINDOWS.replace('Chrome/58', 'Chrome/60'));
  expect(getBrowserState(list)).toMatchObject({ supported: true, outdated: false });
  openPage(ANDROID);
  // Chrome 116 is new enough, but a mobile browser without `usb` on its navigator is not looked up
  // in the list, so it is neither supported nor outdated.
  expect(getBrowserState(list)).toMatchObject({ mobile: true, supported: false, outdated: false });
});
