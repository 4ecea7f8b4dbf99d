import { CustomError } from './CustomError.ts';

// Servers may be faulty or lie, and strangers name tokens. Each reader gives a field that is what it should be,
// else nothing.

export type Fields = Record<string, unknown>;

/** More digits than any chain's amounts have. */
const AMOUNT = /^\d{1,78}$/;
const SIGNED_AMOUNT = /^-?\d{1,78}$/;
const COUNT = /^\d{1,10}$/;
const HEX = /^(0x)?[\da-f]*$/i;
const ID = /^\w{1,128}$/;
/** Some coins write theirs behind a name and a colon. */
const ADDRESS = /^[\w:]{1,128}$/;

/** Control and direction marks, halves of letters and whatever else isn't seen. */
const UNSEEN = /[\p{C}\p{Zl}\p{Zp}\p{Default_Ignorable_Code_Point}]+/gu;
const PLAIN = /^[ -~]*$/;

/** Chains keep seconds, heights, places and sequences in four bytes. */
const MAX_COUNT = 0xffffffff;

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const readMatch =
  (pattern: RegExp) =>
  (value: unknown): string | undefined =>
    typeof value === 'string' && pattern.test(value) ? value : undefined;

/** Servers write a number as one or as a text. */
const readNumber = (pattern: RegExp) => {
  const read = readMatch(pattern);
  return (value: unknown) => read(Number.isSafeInteger(value) ? String(value) : value);
};

export const readRecord = (value: unknown): Fields | undefined => (isRecord(value) ? value : undefined);

/** The records of a list; what is none stays as an empty one, for its place counts. */
export const readRecords = (value: unknown): Fields[] =>
  Array.isArray(value) ? value.map((entry) => (isRecord(entry) ? entry : {})) : [];

/** Of a list that must not be taken for an empty one. Some servers write that as null. */
export const needRecords = (value: unknown): Fields[] =>
  readRecords(need(value === null || Array.isArray(value) ? value : undefined));

/** Whole numbers of the smallest unit. */
export const readAmount = readNumber(AMOUNT);
export const readSignedAmount = readNumber(SIGNED_AMOUNT);
export const readHex = readMatch(HEX);
/** A transaction's or a block's. */
export const readId = readMatch(ID);
export const readAddress = readMatch(ADDRESS);

export const readCount = (value: unknown, max = MAX_COUNT): number | undefined => {
  const count = typeof value === 'string' && COUNT.test(value) ? Number(value) : value;
  return Number.isInteger(count) && (count as number) >= 0 && (count as number) <= max
    ? (count as number)
    : undefined;
};

/** -1 for what is in no block yet. */
export const readHeight = (value: unknown): number | undefined => (value === -1 ? value : readCount(value));

/** A text to be shown, cut to a length that has room. */
export const readText = (value: unknown, maxLength = 200): string | undefined => {
  if (typeof value !== 'string') return undefined;
  const cut = value.length > maxLength ? value.slice(0, maxLength) : value;
  return (PLAIN.test(cut) ? cut : cut.replace(UNSEEN, '')) || undefined;
};

/** What an answer is worth nothing without. */
export const need = <Value>(value: Value | undefined): Value => {
  if (value !== undefined) return value;
  throw new CustomError('websocket_error_message', "The server sent an answer that can't be read");
};
