import { Decimal } from '../amount/Decimal.ts';

const TEXT_OR_NUMBER = /"(?:[^"\\]|\\.)*"|-?\d+(?:\.\d+)?(?:e[+-]?\d+)?/gi;

/** Begins a text that has come as a number. No text that can be read holds this character. */
const MARK = '\ue000';
const MARKED_NUMBER = /"\ue000(-?\d[\d.e+-]*)"/gi;

const keepNumber = (part: string) =>
  part.startsWith('"') || JSON.stringify(Number(part)) === part ? part : `"${MARK}${part}"`;

/** A number that would be written otherwise than it came, mostly with fewer digits, becomes a marked text. */
export const parseAnswer = (json: string) => JSON.parse(json.replace(TEXT_OR_NUMBER, keepNumber));

/** What the partner has sent as a number goes back as one. */
export const writeRequest = (body: object): string => JSON.stringify(body).replace(MARKED_NUMBER, '$1');

const LONG_EXPONENT = /e[+-]?\d{3}/i;

/** A text as it is, or all the digits of a number that has become one. */
export const readDigits = (text: string): string => {
  if (!text.startsWith(MARK)) return text;
  const digits = text.slice(MARK.length);
  return LONG_EXPONENT.test(digits) ? digits : new Decimal(digits).toFixed();
};
