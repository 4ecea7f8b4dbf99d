/*
 * Reads the user agent to judge the browser against a configured list and to pick the installer
 * that suits the system. Where there is no `window` or no user agent, the answers fall back to
 * "unknown" and no installer is suggested. The two suggest functions share one marking step, which
 * writes its result into the info object they receive.
 */
import Bowser from 'bowser';
import type { ConnectConfig } from '../data/DataManager.ts';
import { TransportInfo, UdevInfo } from '../data/index.ts';

const getUserAgent = (): string | undefined =>
  typeof window === 'undefined' ? undefined : window.navigator?.userAgent;

export const getBrowserState = (supported: ConnectConfig['supportedBrowsers']) => {
  const userAgent = getUserAgent();
  if (!userAgent) {
    return { name: 'unknown', osname: 'unknown', mobile: false, supported: false, outdated: false };
  }
  const { browser, os, platform } = Bowser.parse(userAgent);
  const mobile = platform.type === 'mobile';
  // A mobile browser is looked up in the list only if it offers WebUSB.
  const isReachable = !mobile || 'usb' in window.navigator;
  // The keys of the list are lower case, so "Chrome" is looked up as "chrome".
  const entry = isReachable ? supported[(browser.name ?? '').toLowerCase()] : undefined;
  const outdated = entry !== undefined && entry.version > Number.parseInt(browser.version ?? '', 10);
  return {
    name: `${browser.name}: ${browser.version}; ${os.name}: ${os.version};`,
    osname: os.name ?? 'unknown',
    mobile,
    supported: entry !== undefined && !outdated,
    outdated,
  };
};

export const getOS = (): string => {
  const userAgent = getUserAgent();
  return (userAgent && Bowser.parse(userAgent).os.name?.toLowerCase()) || 'unknown';
};

const RPM_SYSTEMS = /CentOS|Fedora|Mandriva|Mageia|Red Hat|Scientific|SUSE/;

/** The kind of installer that fits the user's system. */
export const getSuggestedPlatform = (): string | undefined => {
  const userAgent = getUserAgent() ?? '';
  switch (getOS()) {
    case 'linux':
      // "i386" to "i686" mean 32 bits; any other Linux counts as 64-bit. Fedora on x86_64 thus
      // gives "rpm64".
      return `${RPM_SYSTEMS.test(userAgent) ? 'rpm' : 'deb'}${/Linux i[3456]86/.test(userAgent) ? 32 : 64}`;
    case 'macos':
      return 'mac';
    case 'windows':
      return /Win64|WOW64/.test(userAgent) ? 'win64' : 'win32';
    default:
      return undefined;
  }
};

const markPreferred = <Info extends { packages: TransportInfo.InstallerPackage[] }>(info: Info): Info => {
  // A mark that is already there wins, so the first suggestion lasts even if the user agent
  // changes.
  if (info.packages.some(({ preferred }) => preferred)) return info;
  const suggested = getSuggestedPlatform();
  if (suggested) {
    // The packages are copied, but the new list is set on `info` itself, so whoever holds that
    // object sees the marks.
    info.packages = info.packages.map((installer) => ({
      ...installer,
      preferred: installer.platform.includes(suggested),
    }));
  }
  return info;
};

export const suggestBridgeInstaller = () => markPreferred(TransportInfo.getBridgeInfo());

export const suggestUdevInstaller = () => markPreferred(UdevInfo.getUdevInfo());
