/*
 * Loads the date library's locale for the language of the surrounding provider, or en-US with a
 * warning where there is none. If loading fails, the previous value stays.
 */
import type { Locale as DateLocale } from 'date-fns';
import { useEffect, useState } from 'react';
import { useIntl } from 'react-intl';
import { dateLocales } from '../languages/dateLocales.ts';
import type { Locale } from '../languages/LANGUAGE_TABLE.ts';

const loadDateLocale = (language: Locale): Promise<DateLocale> => {
  const load = dateLocales[language];
  if (load) return load();
  console.warn(`No dates in the language "${language}": en-US is used instead.`);
  return dateLocales.en!();
};

/** The date library's locale of the user's language, once it has loaded. */
export const useDateLocale = (): DateLocale | undefined => {
  const language = useIntl().locale as Locale;
  const [dateLocale, setDateLocale] = useState<DateLocale>();

  useEffect(() => {
    // Cleared on a language change or unmount, so a slow load for the earlier language can't
    // overwrite the later one.
    let isCurrent = true;
    loadDateLocale(language).then(
      (loaded) => isCurrent && setDateLocale(loaded),
      () => undefined,
    );
    return () => {
      isCurrent = false;
    };
  }, [language]);

  return dateLocale;
};
