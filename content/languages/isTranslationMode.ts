export const TRANSLATION_MODE_KEY = 'translation_mode';

/** Translators switch it on by hand in the page's local storage; the application only reads it. */
export const isTranslationMode = (): boolean => localStorage.getItem(TRANSLATION_MODE_KEY) === 'true';
