import type { MessageCatalogue } from '../messages/english.ts';
import { getEffectiveLocale } from './getEffectiveLocale.ts';
import type { Locale } from './LANGUAGE_TABLE.ts';
import { translationChunkMap } from './translationChunkMap.ts';

export interface LoadedLocale {
  locale: Locale;
  messages: MessageCatalogue;
}

/**
 * The locale to show and its catalogue. A catalogue that is missing or can't be loaded is empty: every text
 * then shows in English. English texts are never mixed in, as they would take the plurals of the locale.
 */
export const loadLocale = async (requested: string): Promise<LoadedLocale> => {
  const locale = getEffectiveLocale(requested);
  const load = translationChunkMap[`./${locale}.json`];
  return { locale, messages: load ? await load().catch(() => ({})) : {} };
};
