import { httpRequest } from '../env/httpRequest.ts';
import { versionCompare } from '../env/versionUtils.ts';
import { ConnectSettings } from './ConnectSettings.ts';
import { type Asset, loadAsset, naming } from './loadAsset.ts';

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

/** Ways to the lists for which carried copies stand in. */
const awaited = new Map<string, () => Promise<boolean>>();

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

    awaited.clear();
    await Promise.all([
      ...config.assets.map(async (asset) => {
        const askServer = await loadAsset(asset, suffix, (content) => {
          DataManager.assets[asset.name] = content;
        });
        if (askServer) awaited.set(asset.name, askServer);
      }),
      ...config.messages.map(async ({ name, json }) => {
        DataManager.messages[name] = await naming(json, async () =>
          checkSchema(await httpRequest(json + suffix, 'json')),
        );
      }),
    ]);
  },

  /** Takes what the makers' server hasn't given at the start, and asks again where no answer is on its way. */
  complete(onArrival: () => void): void {
    for (const [name, askServer] of awaited) {
      void askServer().then((hasCome) => {
        if (!hasCome) return;
        awaited.delete(name);
        onArrival();
      });
    }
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
