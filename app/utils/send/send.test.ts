/*
 * Runs the helpers behind the send form through tables of cases: fee levels and bumps, the search
 * for the highest fee, the fallback level, nonces, field checks and imported rows. Small builders
 * make the fees and the composed results, which carry little more than a type and the field that a
 * case turns on. Further down, ACCOUNTS feeds stateOf, and that gives the amount checks and the
 * import the balances and limits they work with.
 */
import { expect, test } from 'vitest';
import type { NetworkFees } from '../../state/wallet/FeesState.ts';
import type { ComposedLevels, ComposeState, PrecomposedTx, TxToSign } from '../../state/wallet/SendState.ts';
import type { RbfParams } from '../../state/wallet/WalletTransaction.ts';
import { createAccount, createDevice, createFeatures, createTransaction } from '../../testing/records.ts';
import { getNetwork } from '../network/getNetwork.ts';
import { readOpReturnScript, writeOpReturnScript } from '../transaction/outputData.ts';
import { findFallbackLevel } from './composedLevels.ts';
import { getFormFeeInfo, rbfFeeInfo } from './feeLevels.ts';
import * as rules from './fieldRules.ts';
import { findHighestFee } from './findHighestFee.ts';
import { getImportedOutputs, toCurrencyOption } from './formValues.ts';
import { getNextNonce } from './getNextNonce.ts';
import { countConfirmations } from './getReviewOutputs.ts';
import { CSV_COLUMNS, parseCsv } from './parseCsv.ts';

const LABELS = ['low', 'economy', 'normal', 'high'] as const;
/**
 * Rates take their labels by position, so a fifth one would get a level without a label.
 */
const fees = (rates: string[], minFee = 1): NetworkFees => ({
  blockHeight: 1,
  blockTime: 10,
  minFee,
  maxFee: 2000,
  dustLimit: 546,
  levels: rates.map((feePerUnit, i) => ({ label: LABELS[i]!, feePerUnit, blocks: 1 })),
});
const rates = (levels: { feePerUnit: string }[]) => levels.map(({ feePerUnit }) => feePerUnit);

const works = (more?: object) => ({ type: 'nonfinal', ...more }) as PrecomposedTx;
const fails: PrecomposedTx = { type: 'error', error: 'NOT-ENOUGH-FUNDS' };
/**
 * It can be sent, but takes money from the receiver of output 0.
 */
const decreases = works({ decreasedOutputId: 0 });

// Wei turn into gwei, on eth with a quarter on top, rounded up to four digits: 12345678901 wei are
// 12.345678901 gwei, times 1.25 is 15.432…, offered as 15.44. 1900 gwei would become 2375 and stop
// at the maxFee of 2000. On etc the quarter is left out. The '0' at the end belongs to one more
// level that follows the estimates.
test.each([
  ['eth', ['3500000000', '7900000000'], 5, ['4.375', '9.875', '0'], 3.5],
  ['eth', ['12345678901', '50000001'], 1, ['15.44', '0.06251', '0'], 0.050000001],
  ['eth', ['20000000000'], 1, ['25', '0'], 1],
  ['eth', ['1900000000000'], 1, ['2000', '0'], 1],
  ['etc', ['50000001'], 1, ['0.05001', '0'], 0.050000001],
] as const)(
  'of %s, estimates of %j wei may be paid, and a rising base fee, too',
  (symbol, wei, least, ...offer) => {
    // The minimum is the server's or the lowest plain estimate, whichever is smaller: 3.5 rather
    // than 5, but 1 rather than 20.
    const info = getFormFeeInfo(getNetwork(symbol)!, fees([...wei], least));
    expect([rates(info.levels), info.minFee]).toEqual(offer);
  },
);

// On btc the old rate is added to each estimate, 12 + 5 = 17, and the minimum is one above the old
// rate. On eth the floor is a tenth above it: 20 gwei with their quarter are 25 and get lifted to
// 110.55, while 150 become 187.5 and stand.
test.each([
  ['btc', '12', ['1', '5', '10', '20'], ['13', '17', '22', '32'], 13],
  ['eth', '100.5', ['20000000000', '150000000000'], ['110.55', '187.5'], 110.55],
  ['eth', '0.05', ['40000000'], ['0.055'], 0.055],
] as const)('a bump of %s from %s offers raised levels', (symbol, feeRate, levels, raised, minFee) => {
  const info = rbfFeeInfo(getNetwork(symbol)!, fees([...levels]), { feeRate } as RbfParams);
  // The last level is no estimate and is left out of the comparison.
  expect([rates(info.levels).slice(0, -1), info.minFee]).toEqual([raised, minFee]);
});

// The rate has to stay below the top, so 40 allows 39 at most, and a top equal to the minimum
// allows nothing. Steps may miss the exact limit: with steps of 1000, 2999 affordable gives 2000.
// The minimum is tried even where no full step fits, hence 1 for 999.
test.each([
  [40, 1, 17, '17'],
  [40, 1, 39, '39'],
  [40, 1, 1, '1'],
  [40, 1, 0, undefined],
  [1, 1, 5, undefined],
  [3000, 1000, 2999, '2000'],
  [3000, 1000, 999, '1'],
  [1.6, 1, 1.5, '1'],
])('below %i in steps of %i, with %i affordable, the search finds %s', async (top, step, most, found) => {
  // Every rate up to the affordable one works and every higher one fails. The result carries its
  // rate, which shows where the search ended.
  const result = await findHighestFee({ top: String(top), minFee: 1, step }, (rate) =>
    Number(rate) <= most ? works({ feePerByte: rate }) : fails,
  );
  expect(result).toEqual(found && works({ feePerByte: found }));
});

const half: ComposedLevels = { low: works(), economy: works(), normal: fails, high: fails };

// Undefined means that the form stays on its level, and a form without a choice counts as
// "normal". Where several levels would do, the two last columns tell which one is found from
// either end: low or economy.
test.each([
  ['stays on a working "normal"', { ...half, normal: works() }, {}, undefined, undefined],
  ['leaves a failing "normal"', half, {}, 'low', 'economy'],
  ['stays on a failing choice', half, { selectedFee: 'high' }, undefined, undefined],
  ['leaves it for send-max', half, { selectedFee: 'high', setMaxOutputId: 0 }, 'low', 'economy'],
  [
    'keeps a custom fee',
    { ...half, custom: fails },
    { selectedFee: 'custom', setMaxOutputId: 0 },
    undefined,
    undefined,
  ],
  ['leaves a level that is gone', { normal: works() }, { selectedFee: 'economy' }, 'normal', 'normal'],
  [
    "prefers a lower fee to the receiver's money",
    { ...half, normal: decreases, high: decreases },
    {},
    'low',
    'economy',
  ],
  ['decreases when nothing else works', { low: decreases, normal: decreases }, {}, undefined, undefined],
] as const)('a form %s', (_, levels, values, first, last) => {
  expect([findFallbackLevel(levels, values, 'first'), findFallbackLevel(levels, values, 'last')]).toEqual([
    first,
    last,
  ]);
});

test("the next nonce counts only the account's own pending payments", () => {
  // A height of -1 stands for pending, which is the default here. The sender is the address in
  // vin, and the account's own is 0xAb.
  const tx = (from: string, nonce: number, blockHeight = -1) =>
    createTransaction({
      descriptor: '0xAb',
      type: 'sent',
      blockHeight,
      ethereumSpecific: { nonce },
      details: { ...createTransaction().details, vin: [{ addresses: [from] }] },
    });
  // The own pending 7 leads to 8, in whatever case its address is written. The 900 has another
  // sender, and the 20 is in a block already.
  expect(getNextNonce('7', [tx('0xab', 7), tx('0xOther', 900), tx('0xAb', 20, 5)])).toBe(8);
  // A count from the account that is ahead of the pending payments wins.
  expect(getNextNonce('9', [tx('0xAb', 7)])).toBe(9);
  const recent = [tx('0xAb', 7, 5), tx('0xAb', 8)].map((sent) => ({
    tx: { ...sent, type: 'sent' as const },
    hex: '',
    sentAt: Date.now(),
  }));
  // Remembered payments count without any history, and even when mined: with the account still at
  // 7, the mined 7 alone leads to 8, and the pending 8 after it to 9.
  expect(getNextNonce('7', [], recent)).toBe(9);
  expect(getNextNonce('7', [], recent.slice(0, 1))).toBe(8);
});

// In a script, up to 75 bytes are announced by their length alone, and from 76 on the opcode 4c
// comes before the length. Data made of 4c bytes would expose a reader that takes content for that
// opcode.
test.each([1, 75, 76, 80])('%i bytes of data are read back from their script', (length) => {
  const data = '4c'.repeat(length);
  expect(readOpReturnScript(writeOpReturnScript(data))).toBe(data);
});

test.each([
  [1, 2],
  [2, 3],
])("a decreased output counts once on model %i's screens", (major_version, count) => {
  // Both models get the same four requests, so the difference between 2 and 3 comes from the model
  // alone.
  const buttonRequests = ['PinEntry', 'SignTx', 'ConfirmOutput', 'ConfirmOutput'].map((code) => ({
    code: `ButtonRequest_${code}`,
  }));
  const device = createDevice({ buttonRequests, features: createFeatures({ major_version }) });
  expect(countConfirmations({ useNativeRbf: true, useDecreaseOutput: true } as TxToSign, device)).toBe(count);
});

const XRP = 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3';
/**
 * Balances are in the smallest unit: 2 BTC, and 30 XRP of which 10 are the reserve. The token has
 * no decimals, so only whole amounts of it exist.
 */
const ACCOUNTS = {
  btc: createAccount({ availableBalance: '200000000' }),
  ltc: createAccount({ symbol: 'ltc' }),
  bch: createAccount({ symbol: 'bch' }),
  eth: createAccount({
    symbol: 'eth',
    networkType: 'ethereum',
    tokens: [{ type: 'ERC20', address: '0xWhole', symbol: 'w', decimals: 0, balance: '5' }],
  }),
  xrp: createAccount({
    symbol: 'xrp',
    networkType: 'ripple',
    descriptor: XRP,
    balance: '30000000',
    availableBalance: '20000000',
    misc: { sequence: 1, reserve: '10000000' },
  }),
};
/**
 * The fee limits are those of btc for any symbol, but the dust limit is kept for btc alone.
 */
const stateOf = (symbol: keyof typeof ACCOUNTS): ComposeState => ({
  account: ACCOUNTS[symbol],
  network: getNetwork(symbol)!,
  feeInfo: getFormFeeInfo(getNetwork('btc')!, {
    ...fees(['1']),
    dustLimit: symbol === 'btc' ? 546 : undefined,
  }),
});

// An address can be well-formed and still get a problem of its own: in capitals, in an old form
// that looks like a bitcoin address, or, on eth, in small letters only, which carry no checksum.
// The XRP row is the account's own descriptor.
test.each([
  ['btc', 'tb1qw508d6qejxtdg4y5r3zarvary0c5xw7kxpjzsx', 'RECIPIENT_IS_NOT_VALID'],
  ['btc', 'BC1QW508D6QEJXTDG4Y5R3ZARVARY0C5XW7KV8F3T4', 'RECIPIENT_FORMAT_UPPERCASE'],
  ['btc', 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4', undefined],
  ['btc', 'bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr', 'RECIPIENT_REQUIRES_UPDATE'],
  ['ltc', '3J98t1WpEZ73CNmQviecrnyiWrnqRhWNLy', 'RECIPIENT_FORMAT_DEPRECATED'],
  ['ltc', 'LTC1abcdefghijkmnopqrstuvwxywUr8JB', undefined],
  ['bch', '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2', 'RECIPIENT_FORMAT_DEPRECATED'],
  // As a scanned code leaves it.
  ['bch', 'qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a', undefined],
  ['eth', '0x9858effd232b4033e47d90003d41ec34ecaeda94', 'RECIPIENT_FORMAT_CHECKSUM'],
  ['xrp', XRP, 'RECIPIENT_CANNOT_SEND_TO_MYSELF'],
] as const)('%s address %s: %s', (symbol, address, problem) => {
  expect(rules.checkAddress(address, ACCOUNTS[symbol], true)).toBe(problem);
});

test("a token can't be sent to its own contract, which would keep it", () => {
  const contract = '0x6B175474E89094C44Da98b954EedeAC495271d0F';
  // The two differ in case, so the comparison has to ignore it.
  expect(rules.checkAddress(contract, ACCOUNTS.eth, false, contract.toLowerCase())).toBe(
    'RECIPIENT_IS_NOT_VALID',
  );
  expect(rules.checkAddress(contract, ACCOUNTS.eth, false, '0xWhole')).toBeUndefined();
});

// The dust limit itself is refused: 546 satoshis fail and 547 pass. 2.00000001 is one satoshi more
// than the account has. Of the 30 XRP, 25 would cut into the reserve, and 31 are more than there
// is, which makes two different problems.
test.each([
  ['btc', null, '1,5', 'AMOUNT_IS_NOT_NUMBER'],
  ['btc', null, '0', 'AMOUNT_IS_TOO_LOW'],
  ['btc', null, '0.00000546', 'AMOUNT_IS_BELOW_DUST'],
  ['btc', null, '0.00000547', undefined],
  ['btc', null, '2.00000001', 'AMOUNT_IS_NOT_ENOUGH'],
  ['btc', null, '1.000000001', 'AMOUNT_IS_NOT_IN_RANGE_DECIMALS'],
  ['btc', null, '0x1', 'AMOUNT_IS_NOT_IN_RANGE_DECIMALS'],
  ['btc', null, '1.', undefined],
  ['btc', null, '.001', undefined],
  ['btc', null, ' 0.001 ', undefined],
  ['btc', null, '.', 'AMOUNT_IS_NOT_NUMBER'],
  ['xrp', null, '25', 'AMOUNT_IS_MORE_THAN_RESERVE'],
  ['xrp', null, '31', 'AMOUNT_IS_NOT_ENOUGH'],
  ['eth', '0xWhole', '1.5', 'AMOUNT_IS_NOT_INTEGER'],
  ['eth', '0xGone', '1', 'AMOUNT_IS_NOT_ENOUGH'],
] as const)('%s %s amount %s: %s', (symbol, token, amount, problem) => {
  expect(rules.checkAmount(amount, rules.getAmountLimits(stateOf(symbol), token))).toBe(problem);
});

// Either a comma or a point may divide the value, once, with at most two digits after it.
test.each([
  ['1,5', undefined],
  ['1.5', undefined],
  [' .5', undefined],
  ['1,555', 'AMOUNT_IS_NOT_IN_RANGE_DECIMALS'],
  ['1,5,5', 'AMOUNT_IS_NOT_NUMBER'],
  ['-1', 'AMOUNT_IS_TOO_LOW'],
])('the value %s: %s', (text, problem) => {
  expect(rules.checkFiat(text)).toBe(problem);
});

const { feeInfo } = stateOf('btc');

// The checks run while the table is built, so one that throws fails the whole file and not a
// single case. A locktime stops one short of 4294967295, the largest number of 32 bits, which a
// destination tag may still have. 1.0000000001 has ten decimals, and a gwei has nine.
test.each([
  [rules.checkLocktime('4294967294'), undefined],
  [rules.checkLocktime('4294967295'), 'LOCKTIME_IS_TOO_BIG'],
  [rules.checkLocktime('010'), 'LOCKTIME_IS_NOT_INTEGER'],
  [rules.checkDestinationTag('4294967295'), undefined],
  [rules.checkDestinationTag('4294967296'), 'DESTINATION_TAG_IS_NOT_VALID'],
  [rules.checkDestinationTag('12345678901'), 'DESTINATION_TAG_IS_NOT_VALID'],
  [rules.checkOpReturnHex('00'.repeat(81)), 'DATA_HEX_TOO_BIG'],
  [rules.checkEthereumHex(`0x${'00'.repeat(8191)}`), undefined],
  [rules.checkEthereumHex(`0x${'00'.repeat(8192)}`), 'DATA_HEX_TOO_BIG'],
  // Nobody can tell which digit is missing.
  [rules.checkEthereumHex('0x7ff'), 'DATA_NOT_VALID_HEX'],
  [rules.checkDataText('a\0\n~'), undefined],
  [rules.checkDataText('č'), 'TR_ASCII_ONLY'],
  [rules.checkRawTx('0xabc', 'ethereum'), undefined],
  [rules.checkRawTx('0xabcd', 'bitcoin'), 'DATA_NOT_VALID_HEX'],
  [rules.checkFeeRate('1.5', 'bitcoin', feeInfo), 'CUSTOM_FEE_IS_NOT_INTEGER'],
  [rules.checkFeeRate('1.5', 'ethereum', feeInfo), undefined],
  [rules.checkFeeRate('1.0000000001', 'ethereum', feeInfo), 'AMOUNT_IS_NOT_IN_RANGE_DECIMALS'],
  [rules.checkFeeRate('2001', 'bitcoin', feeInfo), 'CUSTOM_FEE_NOT_IN_RANGE'],
])('the limits of the other fields, case %#', (found, problem) => {
  expect(found).toBe(problem);
});

// The second row has four semicolons and one comma, so the semicolon divides it and the amount
// keeps its comma. Its fifth cell has no column and goes under its index, 4. A delimiter such as
// .* is taken literally, not as a pattern.
test.each([
  [
    'address,amount,currency\r\n\r\n"a", 1 ,BTC\r\n',
    undefined,
    [{ address: 'a', amount: '1', currency: 'BTC' }],
  ],
  ['a;0,5;EUR;x;y', undefined, [{ address: 'a', amount: '0,5', currency: 'EUR', label: 'x', 4: 'y' }]],
  ['a.*1', '.*', [{ address: 'a', amount: '1' }]],
  ['a\nb', undefined, [{ address: 'a' }, { address: 'b' }]],
])('the file %j', (text, delimiter, rows) => {
  expect(parseCsv(text, CSV_COLUMNS, delimiter)).toEqual(rows);
});

test('an imported amount counts only in a currency that is known', () => {
  const rows = ['BTC', 'eur', 'gbp', 'ltc', ''].map((currency) => ({ address: 'a', amount: '10', currency }));
  // At 4 usd a coin, 10 BTC are worth 40.00. 10 eur at 3 a coin are 3.33333333 BTC, cut to eight
  // decimals. There is no rate for gbp, and ltc isn't this account's coin, so both fields stay
  // empty.
  const outputs = getImportedOutputs(rows, stateOf('btc'), toCurrencyOption('usd'), { usd: 4, eur: 3 });
  expect(outputs.map(({ amount, fiat }) => `${amount}|${fiat}`)).toEqual([
    '10|40.00',
    '3.33333333|10',
    '|',
    '|',
    '|',
  ]);
});

test('an imported amount in a token counts only while no other has its symbol', () => {
  const { network, ...state } = stateOf('eth');
  const tokens = ['usdt', 'dai', 'dai'].map((symbol, i) => ({
    type: 'ERC20',
    symbol,
    address: `0x${i}`,
    decimals: 6,
  }));
  const context = { ...state, network, account: { ...state.account, tokens } };
  const read = (currency: string) =>
    getImportedOutputs([{ address: 'a', amount: '10', currency }], context, toCurrencyOption('usd'))[0];
  expect(read('USDT')).toMatchObject({ token: '0x0', amount: '10' });
  // Two tokens are called dai, so neither is chosen, and the amount is dropped along with the
  // token.
  expect(read('DAI')).toMatchObject({ token: null, amount: '' });
});
