/*
 * Checks composing from request to sorted transaction, mostly through `composeTx`. The first tests
 * pin exact fees, orders and errors for small requests built by `utxo`, `request` and `final`,
 * which fill in whatever a test doesn't name. The later part composes seeded random requests for
 * four account types, gives the results placeholder signatures and compares their books and sizes
 * with what was promised.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { describe, expect, test } from 'vitest';
import {
  address,
  type ComposeOutput,
  type ComposeRequest,
  type ComposeResult,
  type ComposeUtxo,
  compose,
  composeTx,
  networks,
  Transaction,
} from '../index.ts';
import bip69 from '../vectors/bip69.json' with { type: 'json' };

const { bitcoin } = networks;
const ADDRESS_A = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const ADDRESS_B = 'bc1qnjg0jd8228aq7egyzacy8cys3knf9xvrerkf9g';
const CHANGE = 'bc1q8c6fshw2dlwun7ekn9qwf37cu2rn755upcp6el';

/**
 * Height 90 under the request's chain height of 100 makes 11 confirmations, above the 6 that
 * `getTiers` asks of foreign outputs by default. Fields are spread last, so even an explicit
 * `undefined` replaces a default.
 */
const utxo = (value: number | string, fields: Partial<ComposeUtxo> = {}): ComposeUtxo => ({
  index: 0,
  transactionHash: 'ab'.repeat(32),
  value: String(value),
  addressPath: [0, 3],
  height: 90,
  coinbase: false,
  own: true,
  ...fields,
});

const request = (fields: Partial<ComposeRequest>): ComposeRequest => ({
  txType: 'p2wpkh',
  utxos: [utxo(100_000)],
  outputs: [{ type: 'complete', address: ADDRESS_A, amount: '5000' }],
  height: 100,
  feeRate: '1',
  basePath: [84, 0, 0],
  network: bitcoin,
  changeId: 7,
  changeAddress: CHANGE,
  dustThreshold: 546,
  ...fields,
});

/**
 * Narrows the result to a final one, and throws with the whole answer so that a failing test shows
 * its error.
 */
function final(fields: Partial<ComposeRequest>) {
  const result = composeTx(request(fields));
  if (result.type !== 'final') throw new Error(`${result.type} ${JSON.stringify(result)}`);
  return result;
}

// Weight is 40 for the frame, 272 for the input, 124 for each of two outputs and 2 for marker and
// flag: 562, or 141 bytes rounded up. The change is 100000 - 5000 - 141 = 94859.
test('a payment with change', () => {
  const result = final({});
  expect(result).toMatchObject({
    fee: '141',
    feePerByte: '1',
    bytes: 141,
    totalSpent: '5141',
    max: undefined,
  });
  expect(result.transaction.inputs).toEqual([
    { hash: new Uint8Array(32).fill(0xab), index: 0, path: [84, 0, 0, 0, 3], amount: '100000' },
  ]);
  expect(result.transaction.outputs).toEqual({
    sorted: [
      { address: ADDRESS_A, value: '5000' },
      { path: [84, 0, 0, 1, 7], value: '94859' },
    ],
    permutation: [0, 1],
  });
});

test('an estimate while an address or amount is missing', () => {
  const estimate = composeTx(request({ outputs: [{ type: 'noaddress', amount: '5000' }] }));
  expect(estimate).toEqual({
    type: 'nonfinal',
    fee: '141',
    feePerByte: '1',
    bytes: 141,
    max: undefined,
    totalSpent: '5141',
  });
  // Without change one output goes: 438 weight units are 110 bytes, which leaves 99890.
  const max = composeTx(request({ outputs: [{ type: 'send-max-noaddress' }] }));
  expect(max).toMatchObject({ type: 'nonfinal', max: '99890', totalSpent: '100000' });
});

// Two inputs and one output weigh 710, so 178 bytes. The second utxo has no height and thus no
// confirmations, yet must be spent too.
test('sending everything leaves no change', () => {
  const utxos = [utxo(60_000), utxo(40_000, { index: 1, height: undefined })];
  const result = final({ utxos, outputs: [{ type: 'send-max', address: ADDRESS_A }] });
  expect(result).toMatchObject({ max: '99822', totalSpent: '100000', fee: '178' });
  expect(result.transaction.outputs.sorted).toEqual([{ address: ADDRESS_A, value: '99822' }]);
});

test('data outputs come first and carry no money', () => {
  const { transaction, bytes } = final({
    utxos: [utxo(5960)],
    outputs: [
      { type: 'complete', address: ADDRESS_A, amount: '5000' },
      { type: 'opreturn', dataHex: 'deadbeef' },
    ],
  });
  expect(transaction.outputs.sorted).toEqual([
    { opReturnData: Uint8Array.of(0xde, 0xad, 0xbe, 0xef) },
    { path: [84, 0, 0, 1, 7], value: '804' },
    { address: ADDRESS_A, value: '5000' },
  ]);
  // Each entry is a position in the request: the data was second, the change stands behind both as
  // 2, and the payment was first.
  expect(transaction.outputs.permutation).toEqual([1, 2, 0]);
  expect(bytes).toBe(156);
  // 110 bytes cover one input and the change. The data output adds 8 for its value, 1 for the
  // script length, 3 for the opcode and a two-byte push prefix, and 80 of data.
  const long = final({ outputs: [{ type: 'opreturn', dataHex: 'ab'.repeat(80) }] });
  expect(long.bytes).toBe(110 + 8 + 1 + 3 + 80);
});

describe('order', () => {
  test.each(bip69.inputs)('$description', ({ inputs, expected }) => {
    const utxos = inputs.map(({ txId, vout }) => utxo(10_000, { transactionHash: txId, index: vout }));
    // Sending the maximum spends every utxo, so the order of the whole vector is seen.
    const { transaction } = final({ utxos, outputs: [{ type: 'send-max', address: ADDRESS_A }] });
    // The transaction holds hashes in reverse byte order, so they are turned back before
    // comparing. `reverse` works in place, hence the copy.
    const order = transaction.inputs.map(({ hash, index }) => [bytesToHex(hash.slice().reverse()), index]);
    expect(order).toEqual(expected.map((i) => [inputs[i]!.txId, inputs[i]!.vout]));
  });

  test.each(bip69.outputs)('$description', ({ outputs, expected }) => {
    // The published scripts have no addresses; hashes that begin like them sort the same.
    const requested = outputs.map(({ script, value }) => {
      // An address hash has 20 bytes, so the script is cut or padded to 40 hexadecimal digits.
      const hash = hexToBytes(script.slice(0, 40).padEnd(40, '0'));
      return { type: 'complete' as const, address: address.toBase58Check(hash, 0), amount: String(value) };
    });
    const selected = requested.map(({ amount }) => ({ value: amount, script: { length: 25 } }));
    // Called directly, because the vectors need no funds or fees. Every selected output has a
    // request at its position, so the change address is never read.
    const sorted = compose.createTransaction([], [], requested, selected, [], 0, '', bitcoin);
    expect(sorted.outputs.permutation).toEqual(expected);
  });

  // Sorting would give the inputs as 0, 1 and the outputs as 2, 1, 0, since the change of 9760 is
  // the smallest amount. The payments take 90000 before the fee, so both utxos are needed.
  test('the order of the request can be kept', () => {
    const utxos = [utxo(10_000, { index: 1 }), utxo(90_000, { index: 0 })];
    const outputs: ComposeOutput[] = [
      { type: 'complete', address: ADDRESS_A, amount: '50000' },
      { type: 'complete', address: ADDRESS_B, amount: '40000' },
    ];
    const { transaction } = final({ utxos, outputs, skipPermutation: true });
    expect(transaction.inputs.map(({ index }) => index)).toEqual([1, 0]);
    expect(transaction.outputs.permutation).toEqual([0, 1, 2]);
  });
});

const tooMany: ComposeOutput[] = [{ type: 'send-max', address: ADDRESS_A }, { type: 'send-max-noaddress' }];
// Failures arrive by two routes. Funds that fall short, or a rate that parses to NaN or below
// zero, leave the selection without inputs; a wrong output, address or record throws, and
// `composeTx` hands on the message.
test.each<[string, Partial<ComposeRequest>]>([
  ['EMPTY', { outputs: [] }],
  ['NOT-ENOUGH-FUNDS', { utxos: [] }],
  ['NOT-ENOUGH-FUNDS', { utxos: [utxo(5000)] }],
  ['NOT-ENOUGH-FUNDS', { feeRate: 'abc' }],
  ['NOT-ENOUGH-FUNDS', { feeRate: '-3' }],
  ['NOT-ENOUGH-FUNDS', { feeRate: 'abc', skipUtxoSelection: true }],
  ['NOT-ENOUGH-FUNDS', { feeRate: '-3', skipUtxoSelection: true }],
  ['NOT-ENOUGH-FUNDS', { outputs: [{ type: 'complete', address: ADDRESS_A, amount: '1.5' }] }],
  ['TWO-SEND-MAX', { outputs: tooMany }],
  ['WRONG-OUTPUT-TYPE', { outputs: [{ type: 'other' } as unknown as ComposeOutput] }],
  ['nonsense has no matching Script', { outputs: [{ type: 'send-max', address: 'nonsense' }] }],
  ['Missing information.', { utxos: [utxo(9000, { own: undefined })] }],
])('%s', (error, fields) => {
  expect(composeTx(request(fields))).toEqual({ type: 'error', error });
});

// The message comes from the hexadecimal library, so only the type of the answer is checked.
test('data that is not hexadecimal is an error, not a crash', () => {
  const result = composeTx(request({ outputs: [{ type: 'opreturn', dataHex: 'xyz' }] }));
  expect(result.type).toBe('error');
});

// The rate becomes 12, and 12 * 141 = 1692.
test('only the whole part of a fee rate counts', () => {
  expect(final({ feeRate: '12.7' })).toMatchObject({ feePerByte: '12', fee: '1692' });
});

// Height 102 above a chain of 100 would count as -1 confirmations, which even the last tier of
// `tryConfirmed`, asking for 0, would refuse. The count is held at zero instead.
test('an output of a block that is not announced yet can be spent', () => {
  expect(final({ utxos: [utxo(100_000, { height: 102 })] }).fee).toBe('141');
  expect(final({ utxos: [utxo(100_000, { height: -1 })], height: undefined }).fee).toBe('141');
});

// The coinbase utxo has 11 confirmations of the 100 that `filterCoinbase` wants by default, so its
// presence shows that no filter ran. `false` counts as skipping too.
test('without selection everything is spent', () => {
  const utxos = [utxo(50_000), utxo(50_000, { index: 1 }), utxo(50_000, { index: 2, coinbase: true })];
  for (const skipUtxoSelection of [true, false]) {
    expect(final({ utxos, skipUtxoSelection }).transaction.inputs).toHaveLength(3);
  }
});

// The change script is made after the `try` block of `composeTx`, so this error reaches the
// caller.
test('an unknown change address is never paid', () => {
  expect(() => composeTx(request({ changeAddress: 'nonsense' }))).toThrow('has no matching Script');
});

/** A small generator with a seed, so that a failure can be repeated. */
function createRandom(seed: number) {
  let state = seed;
  return (below: number): number => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // The unsigned shift keeps the remainder from being negative, so results run from 0 to `below`
    // - 1.
    return ((mixed ^ (mixed >>> 14)) >>> 0) % below;
  };
}

/** What a signature takes in each account type: the input script and the witness. */
const SPENDING: Record<string, [script: number, witness: number[]]> = {
  p2pkh: [107, []],
  p2sh: [23, [72, 33]],
  p2wpkh: [0, [72, 33]],
  p2tr: [0, [64]],
};

/**
 * Fills scripts and witnesses with zeros of the right length: nothing is signed, only the size is
 * measured.
 */
function toSigned({ transaction }: Extract<ComposeResult, { type: 'final' }>, txType: string): Transaction {
  const [script, witness] = SPENDING[txType]!;
  const tx = new Transaction();
  tx.ins = transaction.inputs.map(({ hash, index }) => ({
    hash,
    index,
    script: new Uint8Array(script),
    sequence: 0,
    witness: witness.map((length) => new Uint8Array(length)),
  }));
  tx.outs = transaction.outputs.sorted.map((output) => ({
    value: output.value ?? 0,
    script: address.toOutputScript('address' in output ? output.address : CHANGES[txType]!),
  }));
  return tx;
}

/**
 * Serves both as the change address of each account type and as the pool of recipients, which
 * mixes output script lengths.
 */
const CHANGES: Record<string, string> = {
  p2pkh: '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu',
  p2sh: '3CWFddi6m4ndiGyKqzYvsFYagqDLPVMTzC',
  p2wpkh: CHANGE,
  p2tr: 'bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr',
};

test.each(Object.keys(SPENDING))('random accounts of type %s keep their books', (txType) => {
  const inputSize = { p2pkh: 148, p2sh: 91, p2wpkh: 68, p2tr: 57.5 }[txType]!;
  let composed = 0;
  for (let seed = 1; seed <= 600; seed++) {
    const random = createRandom(seed);
    const scale = 10 ** (2 + random(6));
    // One request in ten draws up to 400 utxos, so that the input count can pass 252 and take
    // three bytes instead of one.
    const utxos = Array.from({ length: 1 + random(random(10) === 0 ? 400 : 20) }, (_, index) =>
      utxo(random(scale), {
        index,
        transactionHash: random(256).toString(16).padStart(2, '0').repeat(32),
        height: random(3) === 0 ? undefined : 80 + random(25),
        own: random(2) === 0,
        required: random(20) === 0 ? true : undefined,
      }),
    );
    const total = utxos.reduce((sum, { value }) => sum + Number(value), 0);
    const feeRate = random(4) === 0 ? 1 + random(100) : 1 + random(5);
    const recipients = Object.values(CHANGES).slice(0, 1 + random(4));
    // Amounts reach about 1.2 times the funds in total, so some requests must fail. The inner
    // maximum of 1 keeps the generator from dividing by zero.
    const outputs = recipients.map(
      (recipient): ComposeOutput => ({
        type: 'complete',
        address: recipient,
        amount: String(546 + random(Math.max(Math.floor((1.2 * total) / recipients.length) - 546, 1))),
      }),
    );
    if (random(8) === 0) outputs[0] = { type: 'send-max', address: recipients[0]! };
    const result = composeTx(request({ txType, utxos, outputs, feeRate, changeAddress: CHANGES[txType] }));
    const label = `seed ${seed}`;

    if (result.type !== 'final') {
      expect(result, label).toEqual({ type: 'error', error: 'NOT-ENOUGH-FUNDS' });
      // The bound below doesn't hold here: required inputs may cost more than they bring, and a
      // maximum has no amount to compare.
      if (outputs[0]!.type === 'send-max' || utxos.some(({ required }) => required)) continue;
      // All inputs that pay for themselves must indeed fall short.
      const useful = utxos.filter(({ value }) => Number(value) >= feeRate * Math.ceil(inputSize));
      const available = useful.reduce((sum, { value }) => sum + Number(value) - feeRate * inputSize, 0);
      const requested = outputs.reduce((sum, output) => sum + Number('amount' in output && output.amount), 0);
      // 43 bytes is the largest output in use: 8 for the value, 1 for the length and 34 of script.
      // The 20 leave room for the transaction's fixed fields.
      expect(available, label).toBeLessThan(requested + feeRate * (20 + 43 * outputs.length));
      continue;
    }
    composed += 1;
    const { inputs, outputs: paid } = result.transaction;
    const spent = inputs.reduce((sum, { amount }) => sum + Number(amount), 0);
    const received = paid.sorted.reduce((sum, { value }) => sum + Number(value), 0);
    const tx = toSigned(result, txType);
    expect(spent, label).toBe(received + Number(result.fee));
    expect(tx.virtualSize(), label).toBe(result.bytes);
    // More than the rate is allowed, as a remainder too small for change has to go somewhere.
    expect(Number(result.fee), label).toBeGreaterThanOrEqual(feeRate * tx.virtualSize());
    // Each utxo has an index of its own, so a repeated index would mean an input spent twice.
    expect(new Set(inputs.map(({ index }) => index)).size, label).toBe(inputs.length);
    for (const output of paid.sorted) expect(Number(output.value), label).toBeGreaterThanOrEqual(546);
    for (const { required, index } of utxos) {
      if (required)
        expect(
          inputs.some((input) => input.index === index),
          label,
        ).toBe(true);
    }
  }
  // Keeps the test from passing on failures alone: over a third of the 600 seeds must reach the
  // checks above.
  expect(composed).toBeGreaterThan(200);
});

test('a base fee never makes a payment cheaper', () => {
  expect(composeTx(request({ baseFee: -1000 }))).toEqual({ type: 'error', error: 'INCORRECT-BASE-FEE' });
});

test.each([
  [{ type: 'noaddress', amount: '5000' }, 226 + 19],
  [{ type: 'send-max-noaddress' }, 192 + 19],
] as const)('Zcash pays for the fields of its own format: %j', (output, bytes) => {
  // These outputs have no address, so `composeTx` stops at an estimate and never resolves the
  // default Bitcoin change address. The plain sizes are 226 and 192 bytes; the other 19 are
  // Zcash's.
  const fields = { txType: 'p2pkh', network: networks.zcash, outputs: [output], feeRate: '10' };
  expect(composeTx(request(fields))).toMatchObject({ bytes, fee: String(bytes * 10) });
});
