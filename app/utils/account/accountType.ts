import type { MessageId } from '@orvel/content';
import { NETWORKS, type NetworkEntry } from '../../tables/NETWORKS.ts';
import { URLS } from '../../tables/URLS.ts';

const PURPOSES: Record<string, 'bip86' | 'bip84' | 'bip49' | 'bip44'> = {
  "86'": 'bip86',
  "84'": 'bip84',
  "49'": 'bip49',
  "44'": 'bip44',
};

interface TypeTexts {
  name: MessageId;
  tech: MessageId;
  desc: MessageId;
  url: string;
}

const LEGACY: TypeTexts = {
  name: 'TR_ACCOUNT_TYPE_BIP44_NAME',
  tech: 'TR_ACCOUNT_TYPE_BIP44_TECH',
  desc: 'TR_ACCOUNT_TYPE_BIP44_DESC',
  url: URLS.WIKI_ACCOUNT_BIP44_URL,
};

const TEXTS: Record<ReturnType<typeof getBip43Type>, TypeTexts> = {
  bip86: {
    name: 'TR_ACCOUNT_TYPE_BIP86_NAME',
    tech: 'TR_ACCOUNT_TYPE_BIP86_TECH',
    desc: 'TR_ACCOUNT_TYPE_BIP86_DESC',
    url: URLS.WIKI_ACCOUNT_BIP86_URL,
  },
  bip84: {
    name: 'TR_ACCOUNT_TYPE_BIP84_NAME',
    tech: 'TR_ACCOUNT_TYPE_BIP84_TECH',
    desc: 'TR_ACCOUNT_TYPE_BIP84_DESC',
    url: URLS.WIKI_ACCOUNT_BIP84_URL,
  },
  bip49: {
    name: 'TR_ACCOUNT_TYPE_BIP49_NAME',
    tech: 'TR_ACCOUNT_TYPE_BIP49_TECH',
    desc: 'TR_ACCOUNT_TYPE_BIP49_DESC',
    url: URLS.WIKI_ACCOUNT_BIP49_URL,
  },
  bip44: LEGACY,
  unknown: LEGACY,
};

/** The kind of an account by the second level of its path. */
export const getBip43Type = (path?: string) => {
  const purpose = typeof path === 'string' ? path.split('/')[1] : undefined;
  return purpose && Object.hasOwn(PURPOSES, purpose) ? PURPOSES[purpose]! : 'unknown';
};

export const getAccountTypeName = (path?: string): MessageId => TEXTS[getBip43Type(path)].name;
export const getAccountTypeTech = (path?: string): MessageId => TEXTS[getBip43Type(path)].tech;
export const getAccountTypeDesc = (path?: string): MessageId => TEXTS[getBip43Type(path)].desc;
export const getAccountTypeUrl = (path?: string): string => TEXTS[getBip43Type(path)].url;

/** A coin's rows of the table of networks, one for each account type. */
export const getAccountTypes = (symbol: string): NetworkEntry[] =>
  NETWORKS.filter((network) => network.symbol === symbol);
