import { isKnownLocale } from './isKnownLocale.ts';
import { isTranslationMode } from './isTranslationMode.ts';
import { DEFAULT_LOCALE, type Locale, TRANSLATION_MODE_LOCALE } from './LANGUAGE_TABLE.ts';

/** The locale that is shown when the given one, stored or chosen, is asked for. */
export const getEffectiveLocale = (locale: string): Locale => {
  if (isTranslationMode()) return TRANSLATION_MODE_LOCALE;
  return isKnownLocale(locale) && locale !== TRANSLATION_MODE_LOCALE ? locale : DEFAULT_LOCALE;
};
