/*
 * Works out from a device's reported features what it can do and why it can't serve some coins.
 * `parseCapabilities` turns capability numbers into names, and `getUnavailableCapabilities`
 * compares such names with what the coins need, then checks firmware versions for coins and rules
 * alike. Bounds and support are given per model, chosen by the major version. The firmware
 * revision is read separately.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { PROTO } from '../constants/index.ts';
import { versionCompare } from '../env/versionUtils.ts';

interface Features {
  major_version: number;
  minor_version: number;
  patch_version: number;
  firmware_present?: boolean | null;
  revision?: string | null;
}

interface Coin {
  type: string;
  name: string;
  shortcut: string;
  /** By model, "brenik1" and "brenik2": the first firmware that knows the coin. */
  support: object;
}

interface FirmwareRule {
  capabilities?: string[];
  min?: readonly string[];
  max?: readonly string[];
}

export type UnavailableReason =
  'no-support' | 'no-capability' | 'update-required' | 'brenik-connect-outdated';
export type UnavailableCapabilities = Record<string, UnavailableReason>;

/**
 * Turns the enum around, from name by number to number by name, so that a device's numbers can be
 * looked up.
 */
const CAPABILITY_NAMES = new Map<number, string>(
  Object.entries(PROTO.Enum_Capability).map(([name, number]) => [number, name]),
);

/** What devices can do that don't say it themselves. */
const MODEL_1_CAPABILITIES = [1, 2, 5, 7, 10, 12, 14];
const LATER_CAPABILITIES = [1, 2, 3, 4, 5, 6, 7, 9, 10, 11, 12, 13, 14];

export const parseCapabilities = (
  features?: Pick<Features, 'major_version' | 'firmware_present'> & { capabilities?: number[] | null },
): string[] => {
  if (!features || features.firmware_present === false) return [];
  const { capabilities, major_version } = features;
  // An empty list is treated like a missing one: the model's defaults apply.
  const numbers = capabilities?.length
    ? capabilities
    : major_version === 1
      ? MODEL_1_CAPABILITIES
      : LATER_CAPABILITIES;
  // A number without a name becomes an empty array, which `flatMap` drops.
  return numbers.flatMap((number) => CAPABILITY_NAMES.get(number) ?? []);
};

/**
 * These coins have names that don't match their capability, "Binance Chain" for instance. The keys
 * are case-sensitive, hence `tXRP`.
 */
const CAPABILITY_BY_SHORTCUT: Record<string, string> = {
  BNB: 'Capability_Binance',
  XRP: 'Capability_Ripple',
  tXRP: 'Capability_Ripple',
};

const neededCapability = ({ type, name, shortcut }: Coin) => {
  if (type === 'bitcoin') {
    return name === 'Bitcoin' || name === 'Testnet' ? 'Capability_Bitcoin' : 'Capability_Bitcoin_like';
  }
  if (type === 'ethereum') return 'Capability_Ethereum';
  if (type === 'nem') return 'Capability_NEM';
  // Other coins are matched by name: Cardano needs `Capability_Cardano`.
  return CAPABILITY_BY_SHORTCUT[shortcut] ?? `Capability_${name}`;
};

/** Why the connected device can't serve a coin or a capability; what is absent, it serves. */
export const getUnavailableCapabilities = (
  features: Features & { capabilities?: string[] | null },
  coins: Coin[],
  supportedFirmware: FirmwareRule[],
): UnavailableCapabilities => {
  const { capabilities, major_version, minor_version, patch_version } = features;
  // Without a capability list nothing is judged, neither coins nor rules.
  if (!capabilities) return {};
  const version = [major_version, minor_version, patch_version];

  // The order decides which reason is given: support on this model, then capability, then version.
  // A coin with no support is thus never reported as needing an update.
  const checkCoin = (coin: Coin): UnavailableReason | undefined => {
    const support = (coin.support as Record<string, unknown>)[`brenik${major_version}`];
    if (typeof support !== 'string') return 'no-support';
    if (!capabilities.includes(neededCapability(coin))) return 'no-capability';
    return versionCompare(support, version) > 0 ? 'update-required' : undefined;
  };

  const checkRule = (rule: FirmwareRule): UnavailableReason | undefined => {
    // Major version 1 reads the first element and 2 the second. A missing bound gives undefined
    // and sets no limit.
    const min = rule.min?.[major_version - 1];
    const max = rule.max?.[major_version - 1];
    // "0" is no version: as a maximum it sets no bound.
    if (max && max !== '0' && versionCompare(max, version) < 0) return 'brenik-connect-outdated';
    // As a minimum, "0" means that no firmware of this model will do. It must be tested before the
    // comparison, which would find any version new enough.
    if (min === '0') return 'no-support';
    return min && versionCompare(min, version) > 0 ? 'update-required' : undefined;
  };

  // Coins come first and rules after. If a key occurs twice with a reason, `fromEntries` keeps the
  // later one.
  const entries = [
    ...coins.map((coin) => [coin.shortcut.toLowerCase(), checkCoin(coin)] as const),
    ...supportedFirmware.flatMap((rule) =>
      (rule.capabilities ?? []).map((capability) => [capability, checkRule(rule)] as const),
    ),
  ];
  return Object.fromEntries(
    entries.filter((entry): entry is readonly [string, UnavailableReason] => entry[1] !== undefined),
  );
};

/** The commit of the firmware; some devices send it as bytes, some as text. */
export const parseRevision = ({ revision }: Pick<Features, 'revision'>): string | undefined => {
  if (!revision) return undefined;
  // Hex of a hash's lower-case characters has digits alone, as "0" to "9" give 30 to 39 and "a" to
  // "f" give 61 to 66. A letter therefore shows that the text is already the hash.
  if (/^[\da-f]*[a-f][\da-f]*$/i.test(revision)) return revision;
  try {
    const text = new TextDecoder().decode(hexToBytes(revision));
    // A hash that happens to consist of digits also gets here. If its decoded text isn't hex, it
    // is returned as it came.
    return /^[\da-f]*$/i.test(text) ? text : revision;
  } catch {
    // `hexToBytes` throws on an odd number of digits, so such a revision is kept as it is.
    return revision;
  }
};
