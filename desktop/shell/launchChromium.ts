import type { ChildProcess } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import { writeWhole } from '../writeWhole.ts';
import { cleanProfile } from './cleanProfile.ts';
import { DevTools } from './DevTools.ts';
import { findSnap } from './findChromium.ts';
import { lendProfile, takeProfileBack } from './lendProfile.ts';
import { findProfileBrowser } from './profileBrowser.ts';
import { releaseProfile } from './releaseProfile.ts';
import { spawnBound } from './spawnBound.ts';

export interface Place {
  /** The browser's file. */
  program: string;
  /** The profile's folder, where this browser can reach it. */
  profile: string;
}

export interface LaunchOptions extends Place {
  /** The name by which the desktop matches the window to its menu entry. */
  name: string;
  /** The address that the window loads. */
  src: string;
  size?: { width: number; height: number };
  /** Port of the SOCKS proxy on loopback that takes every connection but those to this machine. */
  proxyPort: number;
  /** For a page from a development server: other origins may be read, and insecure ones loaded. */
  relaxed: boolean;
}

/** What a browser offers and an application must not: it would keep passphrases, translate amounts, call home. */
const PREFERENCES = {
  browser: { custom_chrome_frame: false, enable_spellchecking: false },
  // Even with the checking off, it would fetch the dictionary of the user's language at the first word typed.
  spellcheck: { dictionary: '', dictionaries: [] },
  credentials_enable_service: false,
  profile: {
    password_manager_enabled: false,
    // The browser would send what it derives from a passphrase to its maker.
    password_manager_leak_detection: false,
    // Exporting a second file is no reason to ask.
    default_content_setting_values: { automatic_downloads: 1 },
  },
  // Its list of exported files would lie cut off over the page's left edge.
  download_bubble: { partial_view_enabled: false },
  autofill: { profile_enabled: false, credit_card_enabled: false },
  translate: { enabled: false },
  safebrowsing: { enabled: false },
  search: { suggest_enabled: false },
  alternate_error_pages: { enabled: false },
  net: { network_prediction_options: 2 },
  // Every server is told these, so they are the same for everybody. The page learns the user's own from the shell.
  intl: { accept_languages: 'en-US,en', selected_languages: 'en-US,en' },
};

const SWITCHES = [
  '--remote-debugging-pipe',
  '--no-first-run',
  '--no-default-browser-check',
  '--password-store=basic',
  '--hide-crash-restore-bubble',
  '--disable-extensions',
  '--disable-sync',
  '--disable-breakpad',
  '--disable-default-apps',
  '--disable-domain-reliability',
  '--disable-client-side-phishing-detection',
  '--disable-background-mode',
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  // A page that was left must be gone, and not go on holding a device from the cache.
  '--disable-back-forward-cache',
  // These together stop the browser's own calls home. Some come only on a machine with a network.
  '--gaia-url=http://127.0.0.1:9/',
  '--component-updater=url-source=http://127.0.0.1:9/',
  '--disable-background-networking',
  // The last is no such call: with it the page's scripts are compiled anew at every start, past the code cache.
  '--disable-features=NetworkTimeServiceQuerying,OptimizationHints,Translate,MediaRouter,WebRtcHideLocalIpsWithMdns,BackgroundResourceFetch',
  // Only this machine is reached without the proxy, and no name is looked up beside it. By its name, "localhost",
  // even that goes through it: so the page's first request can wait until everything is ready.
  '--proxy-bypass-list=<-loopback>;127.0.0.1;[::1]',
  '--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE [::1]',
  '--webrtc-ip-handling-policy=disable_non_proxied_udp',
];

/** What every start of the browser needs, also one that only hands its address to the running browser. */
export const startSwitches = (userId: number | undefined): string[] => [
  // Otherwise a bar above the page warns every user of the switches that keep names from being looked up here.
  '--test-type',
  // Without its sandbox the browser is a risk, but as root it starts in no other way.
  ...(userId === 0 ? ['--no-sandbox'] : []),
];

export const browserSwitches = (
  { profile, name, src, size, proxyPort, relaxed }: LaunchOptions,
  userId: number | undefined,
): string[] => [
  ...SWITCHES,
  `--user-data-dir=${profile}`,
  // Otherwise it lies where the system's other caches do, if the profile has its usual place.
  `--disk-cache-dir=${join(profile, 'cache')}`,
  `--class=${name}`,
  `--proxy-server=socks5://127.0.0.1:${proxyPort}`,
  ...(size ? [`--window-size=${size.width},${size.height}`] : []),
  ...(relaxed ? ['--disable-web-security', '--allow-running-insecure-content'] : []),
  ...startSwitches(userId),
  `--app=${src}`,
];

type Preferences = { [name: string]: unknown };

const isGroup = (value: unknown): value is Preferences =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const overlay = (stored: unknown, ours: Preferences): Preferences => {
  const result: Preferences = isGroup(stored) ? { ...stored } : {};
  for (const [name, value] of Object.entries(ours))
    result[name] = isGroup(value) ? overlay(result[name], value) : value;
  return result;
};

const readPreferences = (file: string): unknown => {
  try {
    return JSON.parse(readFileSync(file, 'utf8'));
  } catch {
    // A new profile, or a damaged file, which the browser would replace as well.
    return {};
  }
};

/** At every start, so that a later version's preferences reach an older profile too. */
const writePreferences = (profile: string) => {
  const file = join(profile, 'Default', 'Preferences');
  const stored = readPreferences(file);
  const wanted = JSON.stringify(overlay(stored, PREFERENCES));
  // The start would wait for the disk.
  if (wanted !== JSON.stringify(stored)) writeWhole(file, wanted);
};

export interface Browser extends Place {
  process: ChildProcess;
  devTools: DevTools;
  /** Its last words, which say why it couldn't start: no display, no usable sandbox. */
  getLastOutput(): Promise<string>;
}

const NO_BROWSER =
  'There is no browser to show the window. Install Chromium (on Ubuntu: "sudo snap install chromium") or Google Chrome.';

const KEPT_OUTPUT = 2000;
const OUTPUT_TIMEOUT = 500;

/** Makes the profile ready for a start, and finds the browser for it. */
export const prepareProfile = async (profile: string): Promise<Place> => {
  const program = findProfileBrowser(profile);
  if (!program) throw new Error(NO_BROWSER);
  releaseProfile(profile);
  await takeProfileBack(profile);
  cleanProfile(profile);
  writePreferences(profile);
  const snap = findSnap(program);
  return { program, profile: snap ? await lendProfile(profile, snap) : profile };
};

/** Starts the system's Chromium with one application window. */
export const launchChromium = (options: LaunchOptions): Browser => {
  const child = spawnBound(options.program, browserSwitches(options, process.getuid?.()), {
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
  });
  const [, , errors, input, output] = child.stdio;
  let text = '';
  errors?.setEncoding('utf8').on('data', (part) => {
    text = (text + part).slice(-KEPT_OUTPUT);
  });
  const ended = new Promise((resolve) => errors?.on('close', resolve));
  return {
    program: options.program,
    profile: options.profile,
    process: child,
    devTools: new DevTools(input as Writable, output as Readable),
    getLastOutput: () => Promise.race([ended, wait(OUTPUT_TIMEOUT)]).then(() => text.trim()),
  };
};
