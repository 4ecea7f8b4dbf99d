/*
 * Maps a locale of the application to a function that resolves to the matching date-fns locale.
 * Nothing but English is loaded until its function is called, and calling it again reuses the
 * module that was already imported. The map is partial, so a caller has to handle a locale that
 * has no entry.
 */
import type { Locale as DateLocale } from 'date-fns';
import { enUS } from 'date-fns/locale/en-US';
import type { Locale } from './LANGUAGE_TABLE.ts';

/** The date library's words and forms of each language, in files of their own. English is part of the library. */
export const dateLocales: Partial<Record<Locale, () => Promise<DateLocale>>> = {
  // Already imported statically; the async wrapper only gives it the same signature as the others.
  en: async () => enUS,
  // Each path is written out in full because a bundler needs a literal to find the module and
  // split it off. The property after the await picks the module's named export.
  es: async () => (await import('date-fns/locale/es')).es,
  af: async () => (await import('date-fns/locale/af')).af,
  ar: async () => (await import('date-fns/locale/ar')).ar,
  ca: async () => (await import('date-fns/locale/ca')).ca,
  cs: async () => (await import('date-fns/locale/cs')).cs,
  da: async () => (await import('date-fns/locale/da')).da,
  de: async () => (await import('date-fns/locale/de')).de,
  el: async () => (await import('date-fns/locale/el')).el,
  fi: async () => (await import('date-fns/locale/fi')).fi,
  fr: async () => (await import('date-fns/locale/fr')).fr,
  he: async () => (await import('date-fns/locale/he')).he,
  hi: async () => (await import('date-fns/locale/hi')).hi,
  hu: async () => (await import('date-fns/locale/hu')).hu,
  id: async () => (await import('date-fns/locale/id')).id,
  it: async () => (await import('date-fns/locale/it')).it,
  ja: async () => (await import('date-fns/locale/ja')).ja,
  ko: async () => (await import('date-fns/locale/ko')).ko,
  nl: async () => (await import('date-fns/locale/nl')).nl,
  // The codes differ here: date-fns has its Norwegian under "nb", for Bokmål, and has no "no".
  no: async () => (await import('date-fns/locale/nb')).nb,
  pl: async () => (await import('date-fns/locale/pl')).pl,
  // In date-fns plain "pt" is the Portuguese of Portugal; the Brazilian one is a locale of its
  // own.
  pt: async () => (await import('date-fns/locale/pt')).pt,
  ro: async () => (await import('date-fns/locale/ro')).ro,
  ru: async () => (await import('date-fns/locale/ru')).ru,
  sk: async () => (await import('date-fns/locale/sk')).sk,
  sr: async () => (await import('date-fns/locale/sr')).sr,
  sv: async () => (await import('date-fns/locale/sv')).sv,
  tr: async () => (await import('date-fns/locale/tr')).tr,
  uk: async () => (await import('date-fns/locale/uk')).uk,
  vi: async () => (await import('date-fns/locale/vi')).vi,
  // Chinese exists in date-fns only by region. The path has a hyphen, while the export is written
  // `zhCN`.
  zh: async () => (await import('date-fns/locale/zh-CN')).zhCN,
};
