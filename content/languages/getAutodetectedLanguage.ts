import { isCompleteLocale } from './isCompleteLocale.ts';
import { DEFAULT_LOCALE, type Locale } from './LANGUAGE_TABLE.ts';

/** The first of the system's languages that the application offers. */
export const getAutodetectedLanguage = (fallback: Locale = DEFAULT_LOCALE): Locale =>
  navigator.languages.map((language) => language.split('-')[0]!).find(isCompleteLocale) ?? fallback;
