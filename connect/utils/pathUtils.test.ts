/*
 * Checks reading, validating and writing derivation paths, and the script types chosen from their
 * first element. Expected values are built with `toHardened`, so most cases rest on that function
 * setting bit 31 correctly.
 */
import { expect, it } from 'vitest';
import * as pathUtils from './pathUtils.ts';

const { fixPath, getHDPath, getIndexFromPath, getLabel, getSerializedPath, toHardened, validatePath } =
  pathUtils;
const h = toHardened;

// Only an apostrophe hardens: "44h" gives a plain 44, because parsing stops at the letter. Empty
// pieces and further "m" pieces are skipped.
it.each([
  ["m/84'/0'/0'/1/5", [h(84), h(0), h(0), 1, 5]],
  ["M/44'/0'/0'", [h(44), h(0), h(0)]],
  ['m/44h', [44]],
  ['m//1/m/2', [1, 2]],
  ['m', []],
])('reads %s', (text, path) => {
  expect(getHDPath(text)).toEqual(path);
  expect(validatePath(text)).toEqual(path);
});

// 4294967296 is 2^32, one more than an element can hold. The first text fails for want of its "m"
// root, and `[44, 0]` for having two elements where three are asked.
it.each<[unknown, number, string]>([
  ["44'/0'/0'", 0, 'Not a valid path'],
  ['m/x', 0, 'Not a valid path'],
  ["m/44'/0'/4294967296'", 0, 'Not a valid path'],
  ['m/-1', 0, 'Path cannot contain negative values'],
  [[44, -1], 0, 'Path cannot contain negative values'],
  [[44, 0], 3, 'Not a valid path'],
  [[44, 'x'], 0, 'Not a valid path'],
  [undefined, 0, 'Not a valid path'],
  [{}, 0, 'Not a valid path'],
])('refuses %o', (path, length, message) => {
  expect(() => validatePath(path, length)).toThrow(
    expect.objectContaining({ code: 'Method_InvalidParameter', message }),
  );
});

// The length is a minimum, so four elements satisfy 3.
it('takes a list as it is, or only its base', () => {
  const path = [h(44), h(0), h(0), 1];
  expect(validatePath(path, 3)).toEqual(path);
  expect(validatePath(path, 3, true)).toEqual(path.slice(0, 3));
});

it('writes paths', () => {
  expect(getSerializedPath([h(84), h(0), h(0), 1, 5])).toBe("m/84'/0'/0'/1/5");
  expect(getSerializedPath([])).toBe('m/');
});

// The unhardened `[49, 0]` shows a difference: the account type demands a hardened 49 and falls
// back to "p2pkh", while the script lookup drops bit 31 first and still finds the row for 49.
it.each<[number[] | undefined, string, string, string]>([
  [[h(48)], 'p2pkh', 'SPENDMULTISIG', 'PAYTOMULTISIG'],
  [[h(49), h(0)], 'p2sh', 'SPENDP2SHWITNESS', 'PAYTOP2SHWITNESS'],
  [[49, 0], 'p2pkh', 'SPENDP2SHWITNESS', 'PAYTOP2SHWITNESS'],
  [[h(84)], 'p2wpkh', 'SPENDWITNESS', 'PAYTOWITNESS'],
  [[h(86)], 'p2tr', 'SPENDTAPROOT', 'PAYTOTAPROOT'],
  [[h(44)], 'p2pkh', 'SPENDADDRESS', 'PAYTOADDRESS'],
  [[], 'p2pkh', 'SPENDADDRESS', 'PAYTOADDRESS'],
  [undefined, 'p2pkh', 'SPENDADDRESS', 'PAYTOADDRESS'],
])('knows the scripts of accounts at %o', (path, account, input, output) => {
  expect(pathUtils.getAccountType(path)).toBe(account);
  expect(pathUtils.getScriptType(path)).toBe(input);
  expect(pathUtils.getOutputScriptType(path)).toBe(output);
});

// 2147483732 is 2^31 + 84; the message lists the raw elements, not the apostrophe form.
it('finds the account in a path', () => {
  expect(getIndexFromPath(pathUtils.getPathFromIndex(84, 0, 7))).toBe(7);
  expect(() => getIndexFromPath([h(84), 1])).toThrow('getIndexFromPath: invalid path length 2147483732,1');
});

// The `|` operator yields a signed result, here -2147483604, which must become 2147483692.
it('mends elements that arrive as signed numbers', () => {
  expect(fixPath({ address_n: [44 | 0x80000000, 1] })).toEqual({ address_n: [h(44), 1] });
});

it('names the network in a text', () => {
  expect(getLabel('Export #NETWORK address', { label: 'Bitcoin' })).toBe('Export Bitcoin address');
  expect(getLabel('Export #NETWORK address')).toBe('Export  address');
});
