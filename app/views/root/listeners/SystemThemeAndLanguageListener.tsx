/*
 * Keeps the palette and the language in step with the system while the settings ask for it, and
 * writes the current language to the document. Each of the two has its own effect, which compares
 * the system's value with the stored one, corrects it and then listens for changes.
 */
import { getAutodetectedLanguage } from '@orvel/content';
import { useEffect } from 'react';
import { fetchLocale } from '../../../actions/orvel/fetchLocale.ts';
import { setTheme } from '../../../actions/orvel/orvelActions.ts';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { getDarkModeQuery, getSystemTheme } from '../../../utils/env/environment.ts';

/** Follows the system's palette and language, where the settings leave them to it. */
export const SystemThemeAndLanguageListener = () => {
  const actions = useActions({ setTheme, fetchLocale });
  const { followsTheme, followsLanguage, variant, language } = useSelector(
    ({ orvel: { storageLoaded, settings } }) => ({
      followsTheme: storageLoaded && settings.autodetect.theme,
      followsLanguage: storageLoaded && settings.autodetect.language,
      variant: settings.theme.variant,
      language: settings.language,
    }),
  );

  useEffect(() => {
    if (!followsTheme) return;
    const follow = () => {
      // The comparison avoids a needless action. A change of the variant runs the effect again,
      // and then both values agree.
      if (getSystemTheme() !== variant) actions.setTheme(getSystemTheme());
    };
    follow();
    const query = getDarkModeQuery();
    query?.addEventListener('change', follow);
    return () => query?.removeEventListener('change', follow);
  }, [followsTheme, variant, actions]);

  useEffect(() => {
    if (!followsLanguage) return;
    const detected = getAutodetectedLanguage(language);
    if (detected !== language) void actions.fetchLocale(detected);
    // Once the new locale changes the language in the store, this effect starts over with it.
    const follow = () => void actions.fetchLocale(getAutodetectedLanguage());
    window.addEventListener('languagechange', follow);
    return () => window.removeEventListener('languagechange', follow);
  }, [followsLanguage, language, actions]);

  useEffect(() => {
    document.documentElement.lang = language;
  }, [language]);

  return null;
};
