/*
 * Tells whether a locale is marked complete in the language table, narrowing the string's type.
 */
import { isKnownLocale } from './isKnownLocale.ts';
import { LANGUAGE_TABLE, type Locale } from './LANGUAGE_TABLE.ts';

/**
 * The check for a known locale must come first, as `in` throws on the undefined entry of an
 * unknown one. The presence of the key `complete` decides, not its value.
 */
export const isCompleteLocale = (locale: string): locale is Locale =>
  isKnownLocale(locale) && 'complete' in LANGUAGE_TABLE[locale];
