/*
 * Reads, checks and writes derivation paths, and picks account and script types from their first
 * element. Text and lists both pass through one number reader, so the same limits hold for either.
 * Elements are kept as unsigned 32-bit numbers, which the comparisons with hardened values rely
 * on. Bad input ends in an invalid-parameter error.
 */
import { ERRORS } from '../constants/index.ts';

/** Elements of a derivation path; hardened ones carry bit 31. */
export type Path = number[];

/**
 * Also the smallest hardened element, so `n >= HD_HARDENED` tells the two kinds apart.
 */
export const HD_HARDENED = 0x80000000;

/**
 * `|` gives a signed number, and `>>> 0` makes it unsigned again: 44 becomes -2147483604, then
 * 2147483692. A hardened element stays the same.
 */
export const toHardened = (n: number): number => (n | HD_HARDENED) >>> 0;

export const fromHardened = (n: number): number => (n & ~HD_HARDENED) >>> 0;

const invalid = (message = 'Not a valid path') => ERRORS.invalidParameter(message);

/**
 * Parsing takes the leading digits and ignores what follows them, so "44h" reads as 44 and "x" as
 * NaN.
 */
const readNumber = (element: string | number): number => {
  const value = Number.parseInt(String(element), 10);
  // A larger number would lose its upper bits on the way, and name another key.
  if (Number.isNaN(value) || value > 0xffffffff) throw invalid();
  if (value < 0) throw invalid('Path cannot contain negative values');
  return value;
};

/**
 * The text is lowercased first, so "M" works as root too. "m" alone gives an empty path.
 */
export const getHDPath = (text: string): Path => {
  const [root, ...pieces] = text.toLowerCase().split('/');
  if (root !== 'm') throw invalid();
  return pieces
    .filter((piece) => piece !== '' && piece !== 'm')
    .map((piece) => (piece.endsWith("'") ? toHardened(readNumber(piece.slice(0, -1))) : readNumber(piece)));
};

/** Reads a path given as text or list; `length` is the least that it must have, `base` keeps its first three. */
export const validatePath = (path: unknown, length = 0, base = false): Path => {
  let valid: Path;
  if (typeof path === 'string') valid = getHDPath(path);
  else if (Array.isArray(path)) valid = path.map(readNumber);
  else throw invalid();
  // Measured before the cut below, so the minimum applies to the whole path.
  if (valid.length < length) throw invalid();
  return base ? valid.slice(0, 3) : valid;
};

/**
 * Matches the hardened purpose only; a plain 49, or a value that is no list, gives false.
 */
const startsWith = (purpose: number) => (path: unknown) =>
  Array.isArray(path) && path[0] === toHardened(purpose);

export const isMultisigPath = startsWith(48);
export const isSegwitPath = startsWith(49);
export const isBech32Path = startsWith(84);
export const isTaprootPath = startsWith(86);

export const getAccountType = (path: unknown) => {
  if (isTaprootPath(path)) return 'p2tr';
  if (isBech32Path(path)) return 'p2wpkh';
  return isSegwitPath(path) ? 'p2sh' : 'p2pkh';
};

const SCRIPT_TYPES = {
  48: ['SPENDMULTISIG', 'PAYTOMULTISIG'],
  49: ['SPENDP2SHWITNESS', 'PAYTOP2SHWITNESS'],
  84: ['SPENDWITNESS', 'PAYTOWITNESS'],
  86: ['SPENDTAPROOT', 'PAYTOTAPROOT'],
} as const;

/**
 * Bit 31 is dropped first, so 49 and 49' find the same row. A missing or empty path looks up 0,
 * which has no row, and gets the plain address scripts.
 */
const getScripts = (path: Path | undefined) =>
  SCRIPT_TYPES[fromHardened(path?.[0] ?? 0) as keyof typeof SCRIPT_TYPES] ?? ['SPENDADDRESS', 'PAYTOADDRESS'];

/**
 * Taken from the table's literal types, so a new row extends both unions by itself.
 */
export type InputScriptType = (typeof SCRIPT_TYPES)[keyof typeof SCRIPT_TYPES][0] | 'SPENDADDRESS';
export type OutputScriptType = (typeof SCRIPT_TYPES)[keyof typeof SCRIPT_TYPES][1] | 'PAYTOADDRESS';

export const getScriptType = (path?: Path): InputScriptType => getScripts(path)[0];

/** For change outputs, which the device finds by their path. */
export const getOutputScriptType = (path?: Path): OutputScriptType => getScripts(path)[1];

/**
 * An empty path gives "m/", which `getHDPath` reads back as empty.
 */
export const getSerializedPath = (path: Path): string =>
  `m/${path.map((n) => `${fromHardened(n)}${n >= HD_HARDENED ? "'" : ''}`).join('/')}`;

export const getPathFromIndex = (purpose: number, coinType: number, account: number): Path =>
  [purpose, coinType, account].map(toHardened);

/**
 * The inverse of `getPathFromIndex` for the account: from 84'/0'/7' it takes the third element and
 * gives 7.
 */
export const getIndexFromPath = (path: Path): number => {
  if (path.length < 3) throw invalid(`getIndexFromPath: invalid path length ${path}`);
  return fromHardened(path[2]!);
};

/** Elements may arrive as signed numbers. */
export const fixPath = <T extends { address_n?: Path }>(record: T): T => {
  // Replaces the list in the caller's own record. -2147483604 becomes 2147483692, and elements
  // below 2^31 keep their value.
  if (Array.isArray(record.address_n)) record.address_n = record.address_n.map((n) => n >>> 0);
  return record;
};

/**
 * The replacement is a function so that a `$` in a label is not read as a pattern. Only the first
 * marker is replaced.
 */
export const getLabel = (text: string, coin?: { label: string }): string =>
  text.replace('#NETWORK', () => coin?.label ?? '');
