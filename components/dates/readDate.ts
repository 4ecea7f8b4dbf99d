import { isValid, type Locale, parse } from 'date-fns';

/** Ways to type a day: as it is shown, short in the manner of the language, and the one that is never mistaken. */
const FORMATS = ['PP', 'P', 'yyyy-MM-dd'];

/** The typed day, or undefined where there is no such day or it lies after the last one allowed. */
export const readDate = (text: string, last: Date, locale?: Locale): Date | undefined =>
  FORMATS.map((format) => parse(text.trim(), format, new Date(0, 0), { locale })).find(
    // A year typed with two digits is no year of this era.
    (date) => isValid(date) && date <= last && date.getFullYear() > 1900,
  );
