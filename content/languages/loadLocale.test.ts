/*
 * Checks which locale and messages come back for a requested language, with the translators' mode
 * on or off. The cases share the real chunk map and the `mode` variable, so both are set up before
 * each test and cleared after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loadLocale } from './loadLocale.ts';
import { pseudoLanguage } from './pseudoLanguage.ts';
import { translationChunkMap } from './translationChunkMap.ts';

const french = { TR_CANCEL: 'Annuler' };
let mode: string | null;

// Resets the mode, which the stubbed storage reads at the time of each call; a test can therefore
// still change it after this hook has run.
beforeEach(() => {
  mode = null;
  vi.stubGlobal('localStorage', { getItem: (key: string) => (key === 'translation_mode' ? mode : null) });
  translationChunkMap['./fr.json'] = async () => french;
  // The rejection is created only when the loader is called, so cases that never ask for German
  // leave no unhandled rejection behind.
  translationChunkMap['./de.json'] = () => Promise.reject(new Error('Failed to fetch'));
});

afterEach(() => {
  // The map is a module-level object, so entries put into it would otherwise outlast the test.
  vi.unstubAllGlobals();
  delete translationChunkMap['./fr.json'];
  delete translationChunkMap['./de.json'];
});

// The field `why` is for the reader alone; the test doesn't use it. The last two cases show that
// only the exact string "true" turns the mode on, and that it then overrides the requested
// language.
test.each([
  { asked: 'en', locale: 'en', messages: {} },
  { asked: 'fr', locale: 'fr', messages: french },
  { asked: 'de', locale: 'de', messages: {}, why: 'its catalogue fails to load' },
  { asked: 'ja', locale: 'ja', messages: {}, why: 'it has no catalogue' },
  { asked: 'xx', locale: 'en', messages: {}, why: 'no such language' },
  { asked: 'toString', locale: 'en', messages: {}, why: 'no such language' },
  { asked: 'lol', locale: 'en', messages: {}, why: 'the mode is off' },
  { asked: 'fr', translationMode: 'true', locale: 'lol', messages: pseudoLanguage },
  { asked: 'fr', translationMode: 'yes', locale: 'fr', messages: french },
])(
  'asked for $asked, mode $translationMode: $locale',
  async ({ asked, translationMode, locale, messages }) => {
    // Has to be set before the call below, which reads the storage at once.
    mode = translationMode ?? null;
    expect(await loadLocale(asked)).toEqual({ locale, messages });
  },
);
