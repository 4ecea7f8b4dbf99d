/*
 * Checks how previous and replaced transactions are put into the device's form, and which ones
 * supplied by a host are refused. Transactions are built in memory and serialized to hex, so the
 * conversions go through the real parser as they would with backend data. The replaced transaction
 * pairs that hex with the address entries a backend adds, because ownership is found from those
 * entries. The last group works on plain objects and involves no parsing.
 */
import type { AccountAddresses } from '@orvel/backends';
import { address, networks, payments, Transaction } from '@orvel/utxo';
import { describe, expect, test } from 'vitest';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import {
  transformOrigTransactions,
  transformReferencedTransactions,
  validateReferencedTransactions,
} from './refTx.ts';
import type { PreviousTransaction, RefTransaction, TxInputType } from './types.ts';

/**
 * The conversions read only the type and the network of a coin, so the cast leaves the rest out.
 */
const coin = (name: 'bitcoin' | 'dash') => ({ type: 'bitcoin', network: networks[name] }) as BitcoinCoinInfo;
const spent = {
  hash: new Uint8Array(32).fill(7),
  index: 1,
  script: new Uint8Array(),
  sequence: 5,
  witness: [],
};

test('a special transaction of Dash carries its type in the version, and its payload', () => {
  const tx = new Transaction({
    network: networks.dash,
    txSpecific: { type: 'dash', extraPayload: Uint8Array.of(0xaa) },
  });
  // The type 5 goes into the upper 16 bits: 3 + 5 * 65536 is 327683. The payload 'aa' comes out as
  // '01aa', with its length in front. The second fetched entry has another backend type and must
  // be passed over.
  Object.assign(tx, { version: 3, type: 5, ins: [spent], outs: [{ value: '1', script: new Uint8Array() }] });
  const fetched = [
    { type: 'tallymoor', tx: { hex: tx.toHex() } },
    { type: 'other', tx: {} },
  ];
  expect(transformReferencedTransactions(fetched, coin('dash'))).toEqual([
    {
      hash: tx.getId(),
      version: 3 + 5 * 65536,
      lock_time: 0,
      extra_data: '01aa',
      inputs: [{ prev_hash: '07'.repeat(32), prev_index: 1, script_sig: '', sequence: 5 }],
      bin_outputs: [{ amount: '1', script_pubkey: '' }],
    },
  ]);
});

test('a version that miners made up is sent without its sign', () => {
  // Read as an unsigned 32-bit number, -1 becomes 4294967295.
  const tx = Object.assign(new Transaction(), { version: -1, ins: [spent] });
  tx.outs = [{ value: '1', script: new Uint8Array() }];
  const fetched = [{ type: 'tallymoor', tx: { hex: tx.toHex() } }];
  expect(transformReferencedTransactions(fetched, coin('bitcoin'))).toMatchObject([{ version: 0xffffffff }]);
});

describe('a replaced transaction', () => {
  const [own, change] = ['1BoatSLRHtKNngkdXEeobR76b53LETtpyT', '1dice8EMZmqKvrGE4Qc9bUFf9PX3xaYDp'];
  const list = (text: string, path: string) => [{ address: text, path }];
  const addresses = {
    used: list(own, "m/84'/0'/0'/0/4"),
    unused: [],
    change: list(change, "m/84'/0'/0'/1/2"),
  } as unknown as AccountAddresses;

  // Makes a transaction with one input of the account and three outputs: one to a used address,
  // one to a change address and one with data. The output amounts are their positions, 0 and 1,
  // which makes a mix-up visible.
  const describeTx = (
    witness: Uint8Array[],
    data = payments.embed({ data: [Uint8Array.of(0xab)] }).output!,
  ) => {
    const tx = new Transaction();
    tx.ins = [{ ...spent, witness }];
    tx.outs = [own, change].map((text, i) => ({ value: String(i), script: address.toOutputScript(text) }));
    tx.outs.push({ value: '0', script: data });
    const entries = [own, change].map((text) => ({ isAddress: true, addresses: [text] }));
    const source = {
      hex: tx.toHex(),
      vin: [{ addresses: [own], value: '50' }],
      vout: [...entries, { isAddress: false }],
    };
    return transformOrigTransactions([{ type: 'tallymoor', tx: source }], coin('bitcoin'), addresses);
  };

  test('is told with the paths of what is ours', () => {
    const [original] = describeTx([Uint8Array.of(1, 2), Uint8Array.of(3)]);
    // Adding 2 ** 31 marks a hardened step. A bitwise OR would give a negative number in
    // JavaScript.
    const address_n = [84, 0, 0].map((n) => n + 2 ** 31);
    expect(original).toMatchObject({
      inputs: [
        {
          address_n: [...address_n, 0, 4],
          script_type: 'SPENDWITNESS',
          amount: '50',
          witness: '020201020103',
        },
      ],
      outputs: [
        { address: own, amount: '0', script_type: 'PAYTOADDRESS' },
        { address_n: [...address_n, 1, 2], amount: '1', script_type: 'PAYTOWITNESS' },
        { amount: '0', op_return_data: 'ab', script_type: 'PAYTOOPRETURN' },
      ],
    });
  });

  test.each([
    ['6a0105', '05'],
    ['6a00', ''],
    ['6a', ''],
  ])('has in its output %s the data "%s"', (script, op_return_data) => {
    // After the opcode 6a comes the length of the data: 01 with the byte 05, 00 with nothing, or
    // no push at all. The last two both give empty data.
    const [original] = describeTx([], Uint8Array.from(Buffer.from(script, 'hex')));
    expect(original).toMatchObject({ outputs: [{}, {}, { op_return_data }] });
  });

  test('fails when the device could not read it', () => {
    // A length of 256 does not fit in one byte; 255 is the most.
    expect(() => describeTx([new Uint8Array(256)])).toThrow('has a witness that the device cannot read');
    // The third output is marked as no address, so it must start with OP_RETURN, and 51 is another
    // opcode.
    expect(() => describeTx([], Uint8Array.of(0x51))).toThrow('Output is invalid');
  });
});

describe("the host's own transactions", () => {
  const previous: PreviousTransaction = {
    hash: 'aa',
    version: 4,
    lock_time: 0,
    branch_id: 7,
    inputs: [{ prev_hash: '01', prev_index: 0, script_sig: '', sequence: 0 }],
    bin_outputs: [{ amount: '1', script_pubkey: '51' }],
  };
  const validate = (refTxs: unknown[], inputs: Partial<TxInputType>[] = [{ prev_hash: 'aa' }]) =>
    validateReferencedTransactions(refTxs as RefTransaction[], inputs as TxInputType[], []);

  test('keep the branch of Zcash, and lose what the device has no use for', () => {
    expect(validate([{ ...previous, confirmations: 3 }])).toEqual([previous]);
    expect(validate([])).toBeUndefined();
  });

  // The first case shows that ids are compared exactly, capitals included. In the third, the same
  // id is both spent and replaced, and the rules for a replaced transaction win. In the last, the
  // input has no `prev_hash`, so nothing is looked up and the error comes from checking the
  // transaction itself.
  test.each([
    [[previous], [{ prev_hash: 'AA' }], 'refTx: AA not provided'],
    [[previous], [{ prev_hash: 'aa', orig_hash: 'bb' }], 'refTx: bb not provided'],
    [[previous], [{ prev_hash: 'aa', orig_hash: 'aa' }], 'Parameter "outputs" is missing.'],
    [[{ ...previous, inputs: [{ prev_hash: '01' }] }], [{}], 'Parameter "prev_index" is missing.'],
  ])('%j for %j are refused', (refTxs, inputs, error) => {
    expect(() => validate(refTxs, inputs)).toThrow(error);
  });
});
