/*
 * Runs the coin selection on small made-up coins and compares chosen inputs, change and fees with
 * amounts worked out beforehand. Sizes, number parsing and fees come first, since the later
 * amounts rest on them: at a rate of 1 the fee equals the size, 110 for one p2wpkh input and
 * output and 31 more with change. Selection, confirmations, required inputs and sending everything
 * follow, then broken rates and extreme amounts. The selection sorts the list it is given in
 * place, so results are told apart by value or i, not by position.
 */
import { describe, expect, test } from 'vitest';
import { type CoinSelectInput, type CoinSelectOutput, coinselect as selection } from '../index.ts';

const { coinselect, finalize, getFee, split, transactionBytes, transactionWeight } = selection;

/**
 * Amounts become strings because a number is not accepted as an amount. The script length follows
 * the type.
 */
const input = (value: number | string, i = 0, fields: Partial<CoinSelectInput> = {}): CoinSelectInput => {
  const type = fields.type ?? 'p2wpkh';
  const script = { length: selection.INPUT_SCRIPT_LENGTH[type]! };
  return { type, i, script, value: String(value), own: true, coinbase: false, confirmations: 6, ...fields };
};
const output = (value?: number | string, type = 'p2wpkh'): CoinSelectOutput => ({
  script: { length: selection.OUTPUT_SCRIPT_LENGTH[type]! },
  ...(value !== undefined && { value: String(value) }),
});
const options = { txType: 'p2wpkh', dustThreshold: 546 };
const values = (list: { value?: string }[] | undefined) => list?.map(({ value }) => Number(value));

describe('sizes', () => {
  // The whole is rounded once: 68 + 31 leaves 11 bytes for the rest of a p2wpkh transaction,
  // against 10 for p2pkh, because the segwit marker and flag add half a byte.
  test.each([
    ['p2pkh', 148, 34, 192],
    ['p2sh', 91, 32, 134],
    ['p2wpkh', 68, 31, 110],
    ['p2tr', 58, 43, 111],
  ])('%s', (type, inputSize, outputSize, whole) => {
    expect(selection.inputBytes(input(1, 0, { type }))).toBe(inputSize);
    expect(selection.outputBytes(output(1, type))).toBe(outputSize);
    expect(transactionBytes([input(1, 0, { type })], [output(1, type)])).toBe(whole);
  });

  test('a segwit input gives the others an empty witness', () => {
    const legacy = input(1, 0, { type: 'p2pkh' });
    const alone = transactionWeight([legacy, legacy, legacy], []);
    // 272 units are the new input, 4 − 1 the empty witnesses of the three legacy inputs at one
    // unit each, and 2 the segwit marker and flag.
    expect(transactionWeight([legacy, legacy, legacy, input(1)], [])).toBe(alone + 272 + 4 - 1 + 2);
  });

  test('counts grow with the lists', () => {
    expect([252, 253, 65535, 65536].map(selection.getVarIntSize)).toEqual([1, 3, 3, 5]);
  });
});

test('only digits are numbers', () => {
  for (const text of ['12.5', '-1', ' 7', '', '0x1', undefined, 7]) {
    expect(selection.bignumberOrNaN(text)).toBeUndefined();
    expect(selection.bignumberOrNaN(text, true)).toBe(0n);
  }
  expect(selection.bignumberOrNaN('007')).toBe(7n);
  const list = [{ value: '5' }, { value: 'x' }, { value: '7' }];
  expect(selection.sumOrNaN(list)).toBeUndefined();
  expect(selection.sumOrNaN(list, true)).toBe(12n);
  expect([3, -1, 1.5, Number.NaN, Number.POSITIVE_INFINITY, '3'].map(selection.uintOrNaN)).toEqual([
    3,
    ...new Array(5).fill(undefined),
  ]);
});

// The rate alone gives 10 × 250 = 2500. Where a base fee of 3000 already covers a rate of 8, the
// other 2 × 250 make 3500; with 1000 that sum is just 1500, so 2500 stands. Multiples give 1000 ×
// floor(3500 / 1000). Dust is below 50, so 49 and 0 pay the surcharge and 50 does not.
test.each([
  ['rate alone', 2500, {}, []],
  ['base fee', 3500, { baseFee: 1000 }, []],
  ['base fee and what its rate left open', 3500, { baseFee: 3000, baseRate: 8 }, []],
  ['the whole rate, where that is more', 2500, { baseFee: 1000, baseRate: 8 }, []],
  ['multiple of the base fee', 3000, { baseFee: 1000, floorBaseFee: true }, []],
  ['surcharge for dust', 2700, { dustOutputFee: 100, dustThreshold: 50 }, [49, 50, 0]],
  ['surcharge and base fee', 3600, { baseFee: 1000, dustOutputFee: 100, dustThreshold: 50 }, [49, undefined]],
])('fee: %s', (_name, fee, feeOptions, outputs) => {
  expect(
    getFee(
      10,
      250,
      feeOptions,
      outputs.map((value) => output(value)),
    ),
  ).toBe(fee);
});

test('the base fee stands alone without any bytes', () => {
  expect(getFee(10, 0, { baseFee: 1000, floorBaseFee: true })).toBe(1000);
});

test('an input that fits closely needs no change', () => {
  const result = coinselect([input(50_000), input(10_120, 1)], [output(10_000)], 1, options);
  expect(values(result.inputs)).toEqual([10_120]);
  expect(result).toMatchObject({ fee: 120, outputs: [{ value: '10000' }] });
});

// The window ends at 10,000 + 41 for the transaction without inputs + 49, half of the 99 bytes for
// change rounded down. 10,158 less its own 68 is exactly that 10,090; one more falls through to
// accumulation, which starts with the largest.
test('an input that gives away more than half the cost of change does not fit', () => {
  const spend = (value: number) =>
    values(coinselect([input(50_000), input(value, 1)], [output(10_000)], 1, options).inputs);
  expect(spend(10_158)).toEqual([10_158]);
  expect(spend(10_159)).toEqual([50_000]);
});

test('several inputs that fit closely are found among others', () => {
  // The window is 38,991 to 39,040. 70,000 exceeds it alone, and 31,000 joined by the others
  // either overshoots or, with 4,000, falls short, so the search backs out of it.
  const inputs = [70_000, 31_068, 22_068, 13_068, 9_000, 4_068].map((value, i) => input(value, i));
  // 22,000 + 13,000 + 4,000 after paying for themselves
  const result = coinselect(inputs, [output(38_950)], 1, options);
  expect(values(result.inputs)).toEqual([22_068, 13_068, 4_068]);
  expect(result.outputs).toHaveLength(1);
});

test('otherwise inputs add up and change comes back', () => {
  const result = coinselect([input(5000), input(6000, 1)], [output(10_000)], 1, options);
  expect(values(result.inputs)).toEqual([6000, 5000]);
  expect(result).toMatchObject({ fee: 209, outputs: [{ value: '10000' }, { value: '791' }] });
});

test('change at the dust bound goes to the fee', () => {
  const withChange = 141;
  const at = (excess: number) =>
    finalize([input(10_000 + withChange + excess)], [output(10_000)], 1, options);
  // The remainder has to be more than 546, not equal to it, so here the fee grows to 141 + 546 =
  // 687.
  expect(at(546)).toMatchObject({ fee: withChange + 546, outputs: [{}] });
  expect(at(546).outputs).toHaveLength(1);
  expect(at(547)).toMatchObject({ fee: withChange, outputs: [{}, { value: '547' }] });
});

test('without a dust limit the cost of spending still bounds the change', () => {
  const result = finalize([input(20_000)], [output(10_000)], 1, { txType: 'p2wpkh' });
  expect(values(result.outputs)).toEqual([10_000, 9859]);
});

describe('confirmations', () => {
  const chosen = (inputs: CoinSelectInput[], amount = 10_000) =>
    coinselect(inputs, [output(amount)], 1, options).inputs?.map(({ i }) => i);

  test('less confirmed outputs wait until the others do not suffice', () => {
    const inputs = [
      input(100_000, 0, { own: false, confirmations: 0 }),
      input(90_000, 1, { own: true, confirmations: 0 }),
      input(80_000, 2, { own: false, confirmations: 5 }),
      input(20_000, 3, { own: true, confirmations: 1 }),
    ];
    expect(chosen(inputs)).toEqual([3]);
    // 80,000 alone would pay for this, but the better confirmed coin stays in and the next one is
    // added to it.
    expect(chosen(inputs, 50_000)).toEqual([3, 2]);
    expect(chosen(inputs, 150_000)).toEqual([3, 2, 1]);
    expect(chosen(inputs, 250_000)).toEqual([3, 2, 1, 0]);
  });

  test('coinbase outputs mature first, unless they are required', () => {
    const coinbase = (confirmations: number, required?: boolean) =>
      chosen([input(50_000, 0, { coinbase: true, confirmations, required })]);
    expect(coinbase(99)).toBeUndefined();
    expect(coinbase(100)).toEqual([0]);
    expect(coinbase(99, true)).toEqual([0]);
  });

  test('inputs that do not say how confirmed they are end the selection', () => {
    const incomplete = { ...input(50_000), confirmations: undefined } as unknown as CoinSelectInput;
    expect(() => chosen([incomplete])).toThrow('Missing information.');
    expect(() => chosen([input(50_000, 0, { confirmations: -1 })])).toThrow('Unexpected unreturned result');
  });
});

test('required inputs are spent first, and others only when those do not suffice', () => {
  const inputs = [input(90_000), input(10_120, 1), input(12_000, 2, { required: true, confirmations: 0 })];
  // 10,120 would fit 10,000 without change, yet the required coin goes first, even unconfirmed.
  // The list is copied because selection sorts it.
  const spend = (amount: number) =>
    coinselect([...inputs], [output(amount)], 1, options).inputs?.map(({ i }) => i);
  expect(spend(10_000)).toEqual([2]);
  expect(spend(50_000)).toEqual([2, 0]);
});

test('an input that costs more than it is worth is left alone', () => {
  // At a rate of 10 an input costs 680, so adding 600 would lower what is available.
  const result = coinselect([input(60_000), input(600, 1)], [output(50_000)], 10, options);
  expect(values(result.inputs)).toEqual([60_000]);
  expect(coinselect([input(600), input(600, 1)], [output(100)], 10, options).inputs).toBeUndefined();
});

test('when the chosen inputs miss the fee by a rounding, further ones make up for it', () => {
  // 6,000 and 4,177 reach the sum of the rounded parts, one below the whole transaction's fee.
  const inputs = [input(6000), input(4177, 1), input(50_000, 2, { own: false, confirmations: 0 })];
  // The first two leave 177 over the amount, just what 41 + 68 + 68 asks, while the whole takes
  // 178. Both stay in when the third joins them.
  const result = coinselect(inputs, [output(10_000)], 1, options);
  expect(result.inputs).toHaveLength(3);
});

test('what the roundings ask too much does not refuse a payment that is covered', () => {
  const inputs = Array.from({ length: 10 }, (_, i) => input(10_000, i, { type: 'p2tr' }));
  // Ten p2tr inputs rounded up one at a time ask for more than this fee, so the accumulating loop
  // never sees it covered and the attempt after the loop has to succeed.
  const fee = 20 * transactionBytes(inputs, [output(0, 'p2tr')]);
  const spend = (amount: number) =>
    coinselect(inputs, [output(amount, 'p2tr')], 20, { ...options, txType: 'p2tr' });
  expect(spend(100_000 - fee)).toMatchObject({ fee, outputs: [{}] });
  expect(spend(100_000 - fee + 1).inputs).toBeUndefined();
});

describe('sending everything', () => {
  const spend = (outputs: CoinSelectOutput[], total = 100_000) => split([input(total)], outputs, 1, options);

  test('what remains goes to the outputs without an amount', () => {
    expect(values(spend([output(20_000), output(), output(30_000)]).outputs)).toEqual([
      20_000, 49_828, 30_000,
    ]);
    // 100,002 − 141 is odd; the unit that cannot be shared goes to the fee, which makes 142.
    const shared = spend([output(), output()], 100_002);
    expect(values(shared.outputs)).toEqual([49_930, 49_930]);
    expect(shared.fee).toBe(142);
  });

  test('a replacement adds nothing that costs more than it holds', () => {
    const inputs = [input(60_000, 0, { required: true }), input(600, 1), input(20_000, 2)];
    expect(split(inputs, [output()], 10, options).inputs?.map(({ i }) => i)).toEqual([0, 2]);
    // A required input stays even though it holds 100 and costs 680.
    const dust = [input(100, 0, { required: true }), input(20_000, 1)];
    expect(split(dust, [output()], 10, options).inputs).toHaveLength(2);
  });

  test('nothing, or dust, is not sent', () => {
    const one = transactionBytes([input(1)], [output()]);
    expect(spend([output()], one).inputs).toBeUndefined();
    expect(spend([output()], one + 546).inputs).toBeUndefined();
    expect(values(spend([output()], one + 547).outputs)).toEqual([547]);
    expect(spend([]).inputs).toBeUndefined();
  });
});

test.each([Number.NaN, -3, 1.5, Number.POSITIVE_INFINITY])('a fee rate of %d selects nothing', (feeRate) => {
  for (const algorithm of [coinselect, finalize, split, selection.accumulative, selection.bnb(0.5)]) {
    expect(algorithm([input(50_000)], [output(10_000)], feeRate, options)).toEqual({ fee: 0 });
  }
});

test('a transaction always spends something', () => {
  // With nothing to pay, the close-fit search succeeds with no inputs at all; finalize turns that
  // down, and accumulation then adds one.
  const result = coinselect([input(5000)], [output(0)], 0, options);
  expect(result.inputs).toHaveLength(1);
});

test('amounts beyond plain numbers stay exact', () => {
  // Plain numbers are no longer exact at this size, so the close-fit search declines and
  // accumulation works in big integers: 9,929 over the amount less 141 is 9,788.
  const result = coinselect([input('90071992547409930')], [output('90071992547400001')], 1, options);
  expect(result).toMatchObject({ fee: 141, outputs: [{}, { value: '9788' }] });
});
