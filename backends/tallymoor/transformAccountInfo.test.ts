/*
 * Checks how an indexer's account becomes the common record: the spendable balance, emptiness,
 * pages, extras and the list that mixes addresses with tokens. Each test lays a few fields over
 * one bare account and looks at the result once its absent fields are removed.
 */
import { describe, expect, test } from 'vitest';
import type { TallymoorAccount } from '../records.ts';
import { removeEmpty } from '../workers/removeEmpty.ts';
import { transformAccountInfo } from './transformAccountInfo.ts';

const account: TallymoorAccount = { address: 'xpub', balance: '0', txs: 0, unconfirmedTxs: 0 };
/**
 * The transformation sets missing fields to undefined. They are removed here, so that a test can
 * also ask whether a key exists at all.
 */
const transform = (fields: Partial<TallymoorAccount>) =>
  removeEmpty(transformAccountInfo({ ...account, ...fields }));

// An unreadable change such as 'soon' counts as none. The last balance is far beyond 2 ** 53,
// where plain numbers would lose the final digits.
test.each([
  ['2000', '-500', '1500'],
  ['2000', '0', '2000'],
  ['2000', undefined, '2000'],
  ['2000', 'soon', '2000'],
  ['9007199254740993000000000001', '2', '9007199254740993000000000003'],
])('a balance of %s with %s on its way leaves %s to spend', (balance, unconfirmedBalance, expected) => {
  // The balance itself stays as it was sent; only the available one takes in the change.
  expect(transform({ balance, unconfirmedBalance })).toMatchObject({ balance, availableBalance: expected });
});

// The last case has no transaction count. Unknown isn't zero, so the account mustn't pass for
// empty.
test.each([
  [{}, true],
  [{ unconfirmedBalance: '100' }, false],
  [{ unconfirmedTxs: 1 }, false],
  [{ txs: 2 }, false],
  [{ txs: undefined as unknown as number }, false],
])('an account with %j is empty: %s', (fields, empty) => {
  expect(transform(fields).empty).toBe(empty);
});

test('what the indexer leaves out is absent', () => {
  expect(transform({})).toEqual({
    descriptor: 'xpub',
    balance: '0',
    availableBalance: '0',
    empty: true,
    history: { total: 0, unconfirmed: 0 },
  });
});

test('pages, nonce and the token that the address is are passed on', () => {
  const erc20Contract = { contract: '0xc', name: 'Coin', symbol: 'C' };
  // The nonce '0' is text and so truthy, which keeps it from being dropped as missing.
  const { page, misc, history } = transform({
    page: 2,
    itemsOnPage: 25,
    totalPages: 3,
    nonce: '0',
    txs: 60,
    nonTokenTxs: 50,
    erc20Contract,
  });
  // The contract came without type and decimals, and gets 'ERC20' and 0.
  expect(page).toEqual({ index: 2, size: 25, total: 3 });
  expect(misc).toEqual({
    nonce: '0',
    erc20Contract: { type: 'ERC20', address: '0xc', name: 'Coin', symbol: 'C', decimals: 0 },
  });
  // 60 transactions less the 50 without tokens leave 10.
  expect(history).toMatchObject({ total: 60, tokens: 10 });
});

describe('the list of tokens', () => {
  const address = (path: string, transfers?: number) => ({
    type: 'XPUBAddress',
    name: path,
    path,
    transfers,
  });

  test('sorts addresses by chain and use', () => {
    const { addresses, tokens } = transform({
      tokens: [
        address("m/44'/0'/0'/0/0", 2),
        address("m/44'/0'/0'/0/3", 0),
        address("m/44'/0'/0'/1/0", 0),
        address("m/44'/0'/0'/0/9"),
        { type: 'ERC721', name: 'Cat' },
      ],
    });
    const paths = (list?: { path: string }[]) => list?.map(({ path }) => path);
    expect(paths(addresses?.used)).toEqual(["m/44'/0'/0'/0/0"]);
    expect(paths(addresses?.unused)).toEqual(["m/44'/0'/0'/0/3"]);
    // The 1 before the last number of the path makes it a change address, and it is listed
    // although it has no transfers.
    expect(paths(addresses?.change)).toEqual(["m/44'/0'/0'/1/0"]);
    expect(tokens).toBeUndefined();
  });

  test('gives tokens without addresses', () => {
    const coin = { type: 'ERC20', name: 'Coin', symbol: 'C', contract: '0xc', balance: '5', decimals: 6 };
    const result = transform({ tokens: [coin] });
    expect(result.tokens).toEqual([
      { type: 'ERC20', name: 'Coin', symbol: 'C', address: '0xc', balance: '5', decimals: 6 },
    ]);
    // The key must be gone, not just undefined, when the list holds no derived address.
    expect(result).not.toHaveProperty('addresses');
  });
});
