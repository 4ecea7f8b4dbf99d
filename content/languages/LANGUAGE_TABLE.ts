export interface Language {
  /** The language's name in itself. */
  name: string;
  en: string;
  /** Offered to the user, and chosen when the system speaks it. */
  complete?: true;
}

/** The locale of the translators' mode, which shows markers in place of words. */
export const TRANSLATION_MODE_LOCALE = 'lol';

/** In the order of the language selector. U+202C ends the right-to-left names, so that a list keeps its order. */
export const LANGUAGE_TABLE = {
  en: { name: 'English', en: 'English', complete: true },
  es: { name: 'Español (BETA)', en: 'Spanish (BETA)', complete: true },
  af: { name: 'Afrikaans', en: 'Afrikaans' },
  ar: { name: 'العربية\u202C', en: 'Arabic' },
  ca: { name: 'Català', en: 'Catalan' },
  cs: { name: 'Česky (BETA)', en: 'Czech (BETA)', complete: true },
  da: { name: 'Dansk', en: 'Danish' },
  de: { name: 'Deutsch', en: 'German' },
  el: { name: 'Ελληνικά', en: 'Greek' },
  fi: { name: 'Suomi', en: 'Finnish' },
  fr: { name: 'Français', en: 'French' },
  he: { name: 'עברית\u202C', en: 'Hebrew' },
  hi: { name: 'हिन्दी', en: 'Hindi' },
  hu: { name: 'Magyar', en: 'Hungarian' },
  id: { name: 'Bahasa Indonesia', en: 'Indonesian' },
  it: { name: 'Italiano', en: 'Italian' },
  ja: { name: '日本語', en: 'Japanese' },
  jv: { name: 'Basa Jawa', en: 'Javanese' },
  ko: { name: '한국어', en: 'Korean' },
  nl: { name: 'Nederlands', en: 'Dutch' },
  no: { name: 'Norsk', en: 'Norwegian' },
  pl: { name: 'Polski', en: 'Polish' },
  pt: { name: 'Português', en: 'Portuguese' },
  ro: { name: 'Română', en: 'Romanian' },
  ru: { name: 'Русский', en: 'Russian' },
  sk: { name: 'Slovenčina', en: 'Slovak' },
  sr: { name: 'Српски', en: 'Serbian' },
  sv: { name: 'Svenska', en: 'Swedish' },
  tr: { name: 'Türkçe', en: 'Turkish' },
  uk: { name: 'Українська', en: 'Ukrainian' },
  vi: { name: 'Tiếng Việt', en: 'Vietnamese' },
  zh: { name: '中文(简体)', en: 'Chinese Simplified', complete: true },
  [TRANSLATION_MODE_LOCALE]: { name: 'TRANSLATION', en: 'TRANSLATION' },
} satisfies Record<string, Language>;

export type Locale = keyof typeof LANGUAGE_TABLE;

export const DEFAULT_LOCALE: Locale = 'en';
