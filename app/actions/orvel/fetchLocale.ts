import { loadLocale } from '@orvel/content';
import type { Thunk } from '../Thunk.ts';

let latest = 0;

/** Switches the language once its texts are there. Of two requests the later one holds. */
export const fetchLocale =
  (locale: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    const request = ++latest;
    const loaded = await loadLocale(locale);
    if (request === latest) dispatch({ type: '@orvel/set-language', ...loaded });
  };
