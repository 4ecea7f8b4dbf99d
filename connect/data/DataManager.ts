import { httpRequest, type ReplyTypes } from '../env/httpRequest.ts';
import { versionCompare } from '../env/versionUtils.ts';
import { parseCoinsJson } from './CoinInfo.ts';
import { ConnectSettings } from './ConnectSettings.ts';
import { parseFirmware } from './FirmwareInfo.ts';
import { parseBridgeJSON } from './TransportInfo.ts';

export interface WhitelistEntry {
  /** A whole origin, or a bare host or domain. */
  origin: string;
  priority: number;
}

export interface KnownHost {
  origin: string;
  label: string;
  icon?: string;
}

export interface Asset {
  name: string;
  url: string;
  /** The copy that lies beside the core page, for when `url` can't be reached or holds nothing usable. */
  fallback?: string;
  type?: keyof ReplyTypes;
}

/** Elements of `min` and `max` belong to the first and the second hardware model. */
export interface FirmwareRule {
  coin?: string | string[];
  coinType?: string;
  methods?: string[];
  capabilities?: string[];
  min?: string[];
  max?: string[];
  comment?: string[];
}

export interface ConnectConfig {
  webusb: { vendorId: string; productId: string }[];
  whitelist: WhitelistEntry[];
  management: { origin: string }[];
  knownHosts: KnownHost[];
  resources: { bridge: string };
  assets: Asset[];
  messages: { name: string; range: { min: string[]; max?: string[] }; json: string }[];
  supportedBrowsers: Record<string, { version: number; download: string; update: string }>;
  supportedFirmware: FirmwareRule[];
}

/** How long the start waits for the makers' server before it takes the carried lists. */
const SERVER_TIMEOUT = 5000;

const PARSERS: Record<string, (content: never) => unknown> = {
  bridge: parseBridgeJSON,
  coins: parseCoinsJson,
  'firmware-k1': (list: unknown) => parseFirmware(list, 1),
  'firmware-k2': (list: unknown) => parseFirmware(list, 2),
};

/** Does something with a data file, so that a failure names the file. */
async function naming<T>(address: string, read: () => T | Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error);
    if (message.includes(address)) throw error;
    throw new Error(`The data file ${address} can't be used: ${message}`, { cause: error });
  }
}

const LISTS = ['whitelist', 'management', 'knownHosts', 'assets', 'messages', 'supportedFirmware'] as const;

const checkConfig = (config: ConnectConfig): ConnectConfig => {
  const missing = LISTS.find((name) => !Array.isArray(config?.[name]));
  if (missing) throw new Error(`it has no list "${missing}"`);
  return config;
};

const checkSchema = (schema: { nested?: { MessageType?: unknown } } | null): object => {
  if (!schema?.nested?.MessageType) throw new Error('it holds no messages');
  return schema;
};

/** The host of an origin as the lists may name it: without scheme, user, port and its lower subdomains. */
const getDomain = (origin: string): string | undefined => {
  try {
    return new URL(origin).hostname.split('.').slice(-2).join('.');
  } catch {
    return undefined;
  }
};

const findOrigin = <Entry extends { origin: string }>(list: Entry[], origin = ''): Entry | undefined => {
  const domain = getDomain(origin);
  return domain === undefined
    ? undefined
    : list.find((entry) => entry.origin === origin || entry.origin === domain);
};

/** Only a page on the web may meet an old copy in the browser's cache. */
const getSuffix = ({ env, timestamp }: ConnectSettings) => (env === 'web' ? `?r=${timestamp}` : '');

/** Fetches an asset and hands it to its parser; the carried copy stands in for what a server doesn't give. */
async function loadAsset({ name, url, fallback, type = 'json' }: Asset, suffix: string): Promise<unknown> {
  const read = async (address: string, signal?: AbortSignal) => {
    const content = await httpRequest(address + suffix, type, { signal });
    PARSERS[name]?.(content as never);
    return content;
  };
  if (fallback === undefined) return naming(url, () => read(url));
  try {
    return await read(url, AbortSignal.timeout(SERVER_TIMEOUT));
  } catch {
    return naming(fallback, () => read(fallback));
  }
}

const isWithoutPage = () => typeof window === 'undefined' || !window.location;

/** The data that the core starts with, loaded once and read by all its parts. */
export const DataManager = {
  settings: undefined as ConnectSettings | undefined,
  config: undefined as ConnectConfig | undefined,
  assets: {} as Record<string, unknown>,
  messages: {} as Record<string, object>,

  /** Completes the settings in place with what the configuration says of the host, then loads the data. */
  async load(settings: ConnectSettings, withAssets = true): Promise<void> {
    const suffix = getSuffix(settings);
    DataManager.settings = settings;
    const { configSrc } = settings;
    const config = await naming(configSrc, async () =>
      checkConfig(await httpRequest(configSrc + suffix, 'json')),
    );
    DataManager.config = config;

    const entry = DataManager.isWhitelisted(settings.origin ?? '');
    settings.trustedHost = (isWithoutPage() || entry !== undefined) && !settings.popup;
    if (!settings.trustedHost) settings.popup = true;
    if (!settings.trustedHost && !entry) settings.debug = false;
    settings.priority = DataManager.getPriority(entry);
    const host = DataManager.getHostLabel(settings.extension || settings.origin || '');
    if (host) {
      settings.hostLabel = host.label;
      settings.hostIcon = host.icon;
    }
    if (settings.popup && settings.webusb && settings.env !== 'webextension') settings.webusb = false;
    if (!withAssets) return;

    await Promise.all([
      ...config.assets.map(async (asset) => {
        DataManager.assets[asset.name] = await loadAsset(asset, suffix);
      }),
      ...config.messages.map(async ({ name, json }) => {
        DataManager.messages[name] = await naming(json, async () =>
          checkSchema(await httpRequest(json + suffix, 'json')),
        );
      }),
    ]);
  },

  /** The schema for a device's firmware. */
  getProtobufMessages(version?: number[]): object {
    const byDefault = DataManager.messages.default!;
    if (!version?.length) return byDefault;
    const model = version[0]! - 1;
    const entry = DataManager.config?.messages.find(
      ({ range: { min, max } }) =>
        versionCompare(version, min[model] ?? '') >= 0 &&
        versionCompare(version, max?.[model] ?? version) <= 0,
    );
    return (entry && DataManager.messages[entry.name]) ?? byDefault;
  },

  isWhitelisted(origin: string): WhitelistEntry | undefined {
    return DataManager.config && findOrigin(DataManager.config.whitelist, origin);
  },

  isManagementAllowed(): { origin: string } | undefined {
    return DataManager.config && findOrigin(DataManager.config.management, DataManager.settings?.origin);
  },

  getPriority(entry?: WhitelistEntry): number {
    return entry ? entry.priority : ConnectSettings.DEFAULT_PRIORITY;
  },

  getHostLabel(origin: string): KnownHost | undefined {
    return DataManager.config?.knownHosts.find((host) => host.origin === origin);
  },

  getSettings,

  getDebugSettings: () => false,

  /** Only after `load`. */
  getConfig(): ConnectConfig {
    return DataManager.config!;
  },
};

function getSettings(): ConnectSettings | undefined;
function getSettings<Key extends keyof ConnectSettings>(key: Key): ConnectSettings[Key] | undefined;
function getSettings(key?: keyof ConnectSettings) {
  const { settings } = DataManager;
  return typeof key === 'string' ? settings?.[key] : settings;
}
