import { Decimal } from '../amount/Decimal.ts';

const TEXT_OR_NUMBER = /"(?:[^"\\]|\\.)*"|-?\d+(?:\.\d+)?(?:e[+-]?\d+)?/gi;

/** Begins a text that has come as a number. No text that can be read holds this character. */
const MARK = '\ue000';
const MARKED_NUMBER = /"\ue000(-?\d[\d.e+-]*)"/gi;

const keepDigits = (part: string) =>
  part.startsWith('"') || new Decimal(part).eq(Number(part)) ? part : `"${MARK}${part}"`;

/** A number that would lose digits becomes a marked text. It may be an id, a tag or an amount. */
export const parseAnswer = (json: string) => JSON.parse(json.replace(TEXT_OR_NUMBER, keepDigits));

/** What the partner has sent as a number goes back as one. */
export const writeRequest = (body: object): string => JSON.stringify(body).replace(MARKED_NUMBER, '$1');

export const readDigits = (text: string): string => text.replace(MARK, '');
