/*
 * Reads facts about browser, window and system from globals, with a fallback where a global is
 * absent. The system name combines three sources: the process platform, the navigator's platform
 * and the user agent. Browser and version details go through one shared parser.
 */
import Bowser from 'bowser';

// Each function reads what holds now. Tests and scripts run without a page.

export const getUserAgent = (): string => globalThis.navigator?.userAgent ?? '';
export const getNavigatorPlatform = (): string => globalThis.navigator?.platform ?? '';
export const getNavigatorLanguages = (): readonly string[] => globalThis.navigator?.languages ?? [];

export const getScreenWidth = (): number => globalThis.screen?.width ?? 0;
export const getScreenHeight = (): number => globalThis.screen?.height ?? 0;
/**
 * Infinity rather than 0, so a missing window passes for a large one and not for a tiny one.
 */
export const getWindowWidth = (): number => globalThis.innerWidth ?? Number.POSITIVE_INFINITY;
export const getWindowHeight = (): number => globalThis.innerHeight ?? Number.POSITIVE_INFINITY;

export const getLocationOrigin = (): string => globalThis.location?.origin ?? '';
export const getLocationHostname = (): string => globalThis.location?.hostname ?? '';

/** "linux", "win32", "darwin" and the like, where the page can see it. */
export const getProcessPlatform = (): string => globalThis.process?.platform ?? '';

/**
 * Created on first use and kept, so a user agent that changes later doesn't reach the getters that
 * use the parser.
 */
let parser: Bowser.Parser.Parser | undefined;
export const getUserAgentParser = (): Bowser.Parser.Parser => {
  // The parser takes no empty text.
  parser ??= Bowser.getParser(getUserAgent() || 'unknown');
  return parser;
};

export const isAndroid = (): boolean => getUserAgent().includes('Android');
export const isChromeOs = (): boolean => getUserAgent().includes('CrOS');
/**
 * Android and Chrome OS can report a Linux platform too, so they are ruled out first, unless the
 * process itself says linux.
 */
export const isLinux = (): boolean =>
  getProcessPlatform() === 'linux' ||
  (!isAndroid() && !isChromeOs() && getNavigatorPlatform().startsWith('Linux'));

export type OsName = 'windows' | 'macos' | 'android' | 'chromeos' | 'linux' | 'ios' | '';

/**
 * The order decides when sources disagree: process darwin with platform Win32 gives windows.
 */
export const getOsName = (): OsName => {
  const processPlatform = getProcessPlatform();
  const platform = getNavigatorPlatform();
  if (processPlatform === 'win32' || platform.startsWith('Win')) return 'windows';
  if (processPlatform === 'darwin' || platform.startsWith('Mac')) return 'macos';
  if (isAndroid()) return 'android';
  if (isChromeOs()) return 'chromeos';
  if (isLinux()) return 'linux';
  // Exact names only: "iPad Simulator" gives an empty text.
  return ['iPhone', 'iPad', 'iPod'].includes(platform) ? 'ios' : '';
};

export const getOsVersion = (): string => getUserAgentParser().getOSVersion() ?? '';
/**
 * The argument asks the parser for the name in lower case.
 */
export const getBrowserName = (): string => getUserAgentParser().getBrowserName(true) ?? '';
export const getBrowserVersion = (): string => getUserAgentParser().getBrowserVersion() ?? '';

export const getDarkModeQuery = (): MediaQueryList | undefined =>
  globalThis.matchMedia?.('(prefers-color-scheme: dark)');
export const getSystemTheme = (): 'dark' | 'light' => (getDarkModeQuery()?.matches ? 'dark' : 'light');

/** The address of a picture, video or data file of the application. */
export const resolveStaticPath = (path: string): string => `/static/${path.replace(/^\/+/, '')}`;
