/** The core's settings: how the host wants it, completed by what the configuration says of that host. */
export interface ConnectSettings {
  /** Address of the configuration file, relative to the core page. */
  configSrc: string;
  version: string;
  debug: boolean;
  /** Of several hosts that want a new device, the one with the lowest number gets it first. */
  priority: number;
  /** A trusted host hears every event, and its calls ask for no permission and no confirmation. */
  trustedHost: boolean;
  /** Base address of the core's pages. */
  connectSrc?: string;
  iframeSrc: string;
  popup: boolean;
  popupSrc: string;
  webusbSrc: string;
  transportReconnect: boolean;
  webusb: boolean;
  pendingTransportEvent: boolean;
  supportedBrowser: boolean;
  manifest?: Manifest;
  env: string;
  lazyLoad: boolean;
  timestamp: number;
  /** Seconds. */
  interactionTimeout: number;
  origin?: string;
  /** Id of a calling browser extension. */
  extension?: string;
  hostLabel?: string;
  hostIcon?: string;
}

export interface Manifest {
  email: string;
  appUrl: string;
}

const DEFAULT_PRIORITY = 2;
const VERSION = '8.2.3';
const DEFAULT_BASE = `https://connect.vexlon.example/${VERSION.split('.')[0]}/`;

/** Follows a blank in the user agent of the desktop program, in any letter case. */
const DESKTOP_MARKER = ' orvel/';

/**
 * Hosts that may serve the core's pages in place of the default one, with their subdomains. Only domains of
 * the makers belong here: on a shared hosting domain anyone could put a page that speaks with the device.
 */
const PAGE_HOSTS = ['vexlon.example', 'brenik.example', 'vexlon-dev.example'];

const ALLOWED_PAGES = [
  ...PAGE_HOSTS.map((host) => new RegExp(`^https://([A-Za-z0-9_-]+\\.)*${host.replaceAll('.', '\\.')}/`)),
  /^https?:\/\/localhost:[58]\d{3}\//,
];

const corsValidator = (url: unknown): string | undefined =>
  typeof url === 'string' && ALLOWED_PAGES.some((form) => form.test(url)) ? url : undefined;

const getEnv = (): string => {
  const { chrome, navigator } = globalThis as {
    chrome?: { runtime?: { onConnect?: unknown } };
    navigator?: { product?: string; userAgent?: string };
  };
  if (chrome?.runtime?.onConnect) return 'webextension';
  if (navigator?.product === 'ReactNative') return 'mobile';
  if (navigator?.userAgent?.toLowerCase().includes(DESKTOP_MARKER)) return 'desktop';
  return 'web';
};

const pages = (base: string) => ({
  iframeSrc: `${base}iframe.html`,
  popupSrc: `${base}popup.html`,
  webusbSrc: `${base}webusb.html`,
});

let current: ConnectSettings = {
  configSrc: './data/config.json',
  version: VERSION,
  debug: false,
  priority: DEFAULT_PRIORITY,
  trustedHost: false,
  connectSrc: DEFAULT_BASE,
  popup: true,
  ...pages(DEFAULT_BASE),
  transportReconnect: false,
  webusb: true,
  pendingTransportEvent: true,
  supportedBrowser: !/Trident|MSIE|Edge/.test(globalThis.navigator?.userAgent ?? ''),
  manifest: undefined,
  env: 'web',
  lazyLoad: false,
  timestamp: Date.now(),
  interactionTimeout: 600,
};

/** The address in the page's own query that asks for other core pages; undefined when it doesn't ask. */
const readPageOverride = (search: string): { src?: string } | undefined => {
  const piece = search
    .slice(1)
    .split('&')
    .find((part) => part.includes('brenik-connect-src'));
  if (piece === undefined) return undefined;
  try {
    return { src: decodeURIComponent(piece.split('=')[1] ?? '') };
  } catch {
    return {};
  }
};

const readManifest = ({ email, appUrl }: Record<string, unknown>): Manifest | undefined =>
  typeof email === 'string' && typeof appUrl === 'string' ? { email, appUrl } : undefined;

const BOOLEANS = ['transportReconnect', 'webusb', 'popup', 'lazyLoad', 'pendingTransportEvent'] as const;
const NUMBERS = ['timestamp', 'interactionTimeout'] as const;

/** Reads a host's settings over those of the last call. Values of the wrong kind are passed over. */
const parse = (host?: object): ConnectSettings => {
  const input = (host ?? {}) as Record<string, unknown>;
  const settings = { ...current };
  const page = globalThis.location as Location | undefined;

  if (typeof input.debug === 'boolean') settings.debug = input.debug;
  else if (typeof input.debug === 'string') settings.debug = input.debug === 'true';

  if (typeof input.connectSrc === 'string') settings.connectSrc = input.connectSrc;
  const globalOverride = (globalThis as Record<string, unknown>).__BRENIK_CONNECT_SRC;
  for (const override of [
    typeof globalOverride === 'string' ? { src: globalOverride } : undefined,
    page?.search ? readPageOverride(page.search) : undefined,
  ]) {
    if (!override) continue;
    settings.connectSrc = corsValidator(override.src);
    settings.debug = true;
  }
  Object.assign(settings, pages(settings.connectSrc || DEFAULT_BASE));

  for (const key of BOOLEANS) {
    const value = input[key];
    if (typeof value === 'boolean') settings[key] = value;
  }
  if (page?.protocol === 'file:') {
    settings.origin = `file://${page.pathname}`;
    settings.webusb = false;
  }
  if (typeof input.extension === 'string') settings.extension = input.extension;
  settings.env = typeof input.env === 'string' ? input.env : getEnv();
  for (const key of NUMBERS) {
    const value = input[key];
    if (typeof value === 'number') settings[key] = value;
  }
  if (typeof input.manifest === 'object') {
    settings.manifest = readManifest((input.manifest ?? {}) as Record<string, unknown>);
  }

  current = settings;
  return settings;
};

export const ConnectSettings = { parse, corsValidator, getEnv, DEFAULT_PRIORITY };
