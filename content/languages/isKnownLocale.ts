/*
 * Accepts the table's own keys only, so inherited names such as "toString" are refused.
 */
import { LANGUAGE_TABLE, type Locale } from './LANGUAGE_TABLE.ts';

export const isKnownLocale = (locale: string): locale is Locale => Object.hasOwn(LANGUAGE_TABLE, locale);
