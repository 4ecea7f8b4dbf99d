/*
 * Runs whole signing sessions against the simulated device and has bitcore's script interpreter
 * judge the results, so a signature counts only if independent code accepts it. Helpers invent
 * funding transactions for given script types, and the test host plays them back to the device on
 * request. The cases cover each input kind, shared keys, the screens shown, requests that must be
 * refused, deliberate cheating and the replacement of an earlier transaction.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import bitcore from 'bitcore-lib';
import { describe, expect, it } from 'vitest';
import type { DeviceMessage } from '../../conversation.ts';
import { path, testDevice } from '../testDevice.ts';
import { type Described, fund, sign } from './testHost.ts';

type Fields = DeviceMessage['message'];

const { Interpreter } = bitcore.Script;
/**
 * Without the witness and taproot rules, the interpreter would treat segwit outputs as spendable
 * by anyone and accept them with no valid signature.
 */
const rules =
  Interpreter.SCRIPT_VERIFY_P2SH |
  Interpreter.SCRIPT_VERIFY_WITNESS |
  Interpreter.SCRIPT_VERIFY_TAPROOT |
  Interpreter.SCRIPT_VERIFY_DERSIG |
  Interpreter.SCRIPT_VERIFY_LOW_S;

/** What a node says of one input, given the outputs that the transaction spends. */
const accepts = (tx: Fields, i: number, spent: Fields[]): boolean => {
  // Every input gets its spent output, not only input i, because a taproot signature commits to
  // the amounts and scripts of all of them.
  tx.inputs.forEach((input: Fields, n: number) => {
    input.output = spent[n];
  });
  const input = tx.inputs[i];
  const { script, satoshis } = spent[i]!;
  return new Interpreter().verify(input.script, script, tx, i, rules, input.getWitnesses() ?? [], satoshis);
};

/**
 * A record uses the same fields for GetAddress as for a signing request, so one description can
 * fund an output and later spend it.
 */
const scriptOf = async (request: Fields): Promise<string> => {
  const { address } = await testDevice().call('GetAddress', request);
  return new bitcore.Script(new bitcore.Address(address)).toHex();
};

/**
 * Two hex digits repeated 32 times give a 32-byte seed. Only the public half of the resulting root
 * node is returned, in the field names that the device messages use.
 */
const cosigner = (seed: string) => {
  const node = bitcore.HDPrivateKey.fromSeed(seed.repeat(32)).hdPublicKey.toObject();
  return {
    node: {
      depth: node.depth,
      fingerprint: node.parentFingerPrint,
      child_num: node.childIndex,
      chain_code: hexToBytes(node.chainCode),
      public_key: hexToBytes(node.publicKey),
    },
    address_n: [0, 0],
  };
};

/**
 * With m set to 1, the device's own signature is enough, although its key is listed second. The
 * account m/48'/0'/0' followed by 0/0 is the path that the shared records sign with, so the device
 * finds its key among the pubkeys.
 */
const multisig = async (m: number) => {
  const { node } = await testDevice().call('GetPublicKey', { address_n: path("m/48'/0'/0'") });
  return { m, pubkeys: [cosigner('01'), { node, address_n: [0, 0] }], signatures: [] };
};

const payee = '1BoatSLRHtKNngkdXEeobR76b53LETtpyT';
const payment = { address: payee, amount: 60_000, script_type: 'PAYTOADDRESS' };
const native = { address_n: path("m/84'/0'/0'/0/1"), script_type: 'SPENDWITNESS' };

/** Spends an output of some 100,000 satoshi to each record's script. */
const fundInputs = async (records: Fields[]) => {
  const transactions = new Map<string, Described>();
  const spent: Fields[] = [];
  const inputs: Fields[] = [];
  for (const [i, record] of records.entries()) {
    // A different amount for each input makes a mix-up visible: a segwit signature made over
    // another input's amount fails.
    const amount = 100_000 + i;
    const script = await scriptOf(record);
    // The output to spend stands at index 1 behind a decoy of 5000, so code that ignored
    // prev_index would pick the wrong amount and script.
    const { id, described } = fund(
      [
        [5000, '6a'],
        [amount, script],
      ],
      i,
    );
    transactions.set(bytesToHex(id), described);
    spent.push(new bitcore.Transaction.Output({ satoshis: amount, script }));
    // A sequence below 0xfffffffe marks the transaction as replaceable and also lets a lock time
    // take effect, which a final sequence on all inputs would switch off.
    inputs.push({ ...record, prev_hash: id, prev_index: 1, amount, sequence: 0xfffffffd });
  }
  return { inputs, transactions, spent };
};

describe('SignTx', () => {
  const single: [string, Fields][] = [
    ['legacy', { address_n: path("m/44'/0'/0'/0/1"), script_type: 'SPENDADDRESS' }],
    ['segwit in P2SH', { address_n: path("m/49'/0'/0'/0/1"), script_type: 'SPENDP2SHWITNESS' }],
    ['native segwit', { address_n: path("m/84'/0'/0'/1/1"), script_type: 'SPENDWITNESS' }],
    ['taproot', { address_n: path("m/86'/0'/0'/0/1"), script_type: 'SPENDTAPROOT' }],
  ];
  // The empty multisig object only marks these records. The first test swaps in the real one,
  // because building it has to wait for a device call.
  const shared = ['SPENDMULTISIG', 'SPENDP2SHWITNESS', 'SPENDWITNESS'].map(
    (script_type): [string, Fields] => [
      `multisig ${script_type}`,
      { address_n: path("m/48'/0'/0'/0/0"), script_type, multisig: {} },
    ],
  );

  it('signs every kind of input so that a script interpreter accepts it', async () => {
    const records = [...single, ...shared].map(([, record]) => record);
    for (const record of records) if (record.multisig) record.multisig = await multisig(1);
    const { spent, ...funded } = await fundInputs(records);
    const { serializedTx, signatures } = await sign({ ...funded, outputs: [payment], head: { version: 2 } });
    const tx = new bitcore.Transaction(serializedTx);
    const everyone = records.map(() => true);
    expect(signatures).toHaveLength(records.length);
    expect(records.map((_, i) => accepts(tx, i, spent))).toEqual(everyone);

    // Each signature covers the outputs, so raising one by a single satoshi has to invalidate all
    // seven inputs. The change is undone before the next check.
    tx.outputs[0].satoshis += 1;
    expect(records.map((_, i) => accepts(tx, i, spent))).toEqual(everyone.map(() => false));
    tx.outputs[0].satoshis -= 1;
    // Now the spent amounts differ instead. Segwit and taproot signatures commit to them, legacy
    // ones do not, so only the first and the fifth record are still accepted.
    for (const output of spent) output.satoshis += 1;
    const signsNoAmount = ['SPENDADDRESS', 'SPENDMULTISIG'];
    expect(records.map((_, i) => accepts(tx, i, spent))).toEqual(
      records.map(({ script_type }) => signsNoAmount.includes(script_type)),
    );
  });

  it('adds its signature to those of the other keys', async () => {
    const accounts = [path("m/48'/0'/0'"), path("m/48'/0'/1'")];
    const keys = accounts.map((address_n) => testDevice().call('GetPublicKey', { address_n }));
    const pubkeys = (await Promise.all(keys)).map(({ node }) => ({ node, address_n: [0, 0] }));
    const multisig = { m: 2, pubkeys, signatures: [new Uint8Array(), new Uint8Array()] };
    // The two pubkeys are the accounts at 0/0, so this is the full path of key i, and i is also
    // its slot in the signatures list.
    const ownedBy = (i: number) => [...accounts[i]!, 0, 0];
    const shared = { address_n: ownedBy(1), script_type: 'SPENDWITNESS', multisig };
    const { inputs, spent, transactions } = await fundInputs([shared]);
    const second = await sign({ inputs, transactions, outputs: [payment] });
    // One signature of the two required is not enough yet.
    expect(accepts(new bitcore.Transaction(second.serializedTx), 0, spent)).toBe(false);

    // The inputs hold a reference to this same multisig object, so the signature reaches the next
    // request without funding again. It goes into slot 1 because it belongs to the second key, and
    // it stays valid because the second run signs the same transaction.
    multisig.signatures[1] = hexToBytes(second.signatures[0]!);
    const both = await sign({
      inputs: [{ ...inputs[0], address_n: ownedBy(0) }],
      transactions,
      outputs: [payment],
    });
    expect(accepts(new bitcore.Transaction(both.serializedTx), 0, spent)).toBe(true);
  });

  it('asks for each payment, the lock time and the fee, but not for change', async () => {
    const { inputs, transactions } = await fundInputs([native]);
    const change = { address_n: path("m/84'/0'/0'/1/4"), script_type: 'PAYTOWITNESS', amount: 20_000 };
    // The same branch and index as the change, but in account 1' while the input belongs to
    // account 0', so it has to be shown like a payment to anyone else.
    const elsewhere = { ...change, address_n: path("m/84'/0'/1'/1/4"), amount: 10_000 };
    const data = { script_type: 'PAYTOOPRETURN', amount: 0, op_return_data: Uint8Array.of(0xab) };
    const outputs = [payment, change, elsewhere, data];
    const { shown } = await sign({ inputs, transactions, outputs, head: { lock_time: 700_000 } });
    // The input of 100,000 less outputs of 60,000, 20,000 and 10,000 leaves a fee of 10,000. The
    // total of 80,000 is what leaves the account: both payments and the fee, without the change.
    expect(shown).toEqual([
      ['ButtonRequest_ConfirmOutput', 'Send 0.0006 BTC', `to ${payee}`],
      ['ButtonRequest_ConfirmOutput', 'Send 0.0001 BTC', expect.stringMatching('^to bc1q')],
      ['ButtonRequest_ConfirmOutput', 'OP_RETURN', 'ab'],
      ['ButtonRequest_SignTx', 'Locktime 700000'],
      ['ButtonRequest_SignTx', 'Total amount 0.0008 BTC', 'Fee 0.0001 BTC'],
    ]);
  });

  it.each([
    ['another amount', 'Invalid amount specified', (inputs: Fields[]) => (inputs[0]!.amount += 1)],
    ['no amount', 'Input without an amount', (inputs: Fields[]) => delete inputs[0]!.amount],
    [
      'another key',
      'Input does not match scriptPubKey',
      (inputs: Fields[]) => (inputs[0]!.address_n[4] += 1),
    ],
    [
      'an invented previous transaction',
      'Encountered invalid prevhash',
      (inputs: Fields[], described: Described) => {
        // The input and the previous transaction tell the same lie, so comparing the amounts would
        // find nothing. Only the transaction id, which no longer matches, gives it away.
        inputs[0]!.amount = 900_000;
        described.bin_outputs![1]!.amount = 900_000;
      },
    ],
  ])('refuses an input with %s', async (_, text, spoil) => {
    // The path is copied because one case changes it in place, and native is shared with other
    // tests.
    const { inputs, transactions } = await fundInputs([{ ...native, address_n: [...native.address_n] }]);
    spoil(inputs, [...transactions.values()][0]!);
    await expect(sign({ inputs, transactions, outputs: [payment] })).rejects.toThrow(text);
  });

  it('refuses a transaction that differs in the second pass', async () => {
    const { inputs, transactions } = await fundInputs([native]);
    const output = { ...payment };
    const outputs = [output];
    // Each read of the first output raises its amount by one: 60,001, then 60,002. Returning a
    // copy keeps what was read earlier from changing along with it.
    const raised = new Proxy(outputs, {
      get: (list, key) => {
        if (key === '0') output.amount += 1;
        return key === '0' ? { ...output } : Reflect.get(list, key);
      },
    });
    await expect(sign({ inputs, transactions, outputs: raised })).rejects.toThrow(
      'has changed during signing',
    );
  });

  it('takes the amounts from the previous transactions on firmware that replaces none', async () => {
    // The inputs lose their amounts and name an original transaction. Firmware 1.9.3 lies just
    // below the 1.9.4 from which signTx demands amounts and looks up originals, so neither may
    // matter here. The segwit signature is accepted only if the right amount was taken from the
    // previous transaction.
    const { inputs, transactions, spent } = await fundInputs([native]);
    const replacing = inputs.map(({ amount, ...input }) => ({
      ...input,
      orig_hash: input.prev_hash,
      orig_index: 0,
    }));
    const old = { model: 'ilvar', firmware: [1, 9, 3] } as const;
    const { serializedTx } = await sign({ inputs: replacing, transactions, outputs: [payment] }, old);
    expect(accepts(new bitcore.Transaction(serializedTx), 0, spent)).toBe(true);
  });

  it('cheats on demand', async () => {
    const { spent, ...funded } = await fundInputs([native, native]);
    const cheated = async (cheat: 'output' | 'input' | 'key') => {
      const { serializedTx } = await sign({ ...funded, outputs: [payment] }, { cheat });
      const tx = new bitcore.Transaction(serializedTx);
      // Tells whether the payment still goes to the payee, how many inputs are left, and whether
      // the first input is accepted.
      return [tx.outputs[0].script.toAddress().toString() === payee, tx.inputs.length, accepts(tx, 0, spent)];
    };
    // A diverted output or a dropped input still leaves a valid signature, so these two show only
    // when the transaction is compared with the request. Signing with another key is the one that
    // the interpreter catches.
    expect(await cheated('output')).toEqual([false, 2, true]);
    expect(await cheated('input')).toEqual([true, 1, true]);
    expect(await cheated('key')).toEqual([true, 2, false]);
  });

  describe('in place of an earlier transaction', () => {
    /** A signed payment with change, described once more as the original of the next one. */
    const signOriginal = async (record: Fields) => {
      const { inputs, transactions } = await fundInputs([record]);
      // Change stays in the input's account, on branch 1 at index 4, so m/84'/0'/0'/0/1 leads to
      // m/84'/0'/0'/1/4.
      const address_n = [...record.address_n.slice(0, 3), 1, 4];
      const script_type = record.script_type.replace('SPEND', 'PAYTO');
      // With 100,000 coming in, 60,000 paid and 39,000 returned, the original pays a fee of 1,000.
      const outputs: Fields[] = [payment, { address_n, script_type, amount: 39_000 }];
      const { serializedTx } = await sign({ inputs, transactions, outputs, head: { version: 2 } });
      const tx = new bitcore.Transaction(serializedTx);
      // Below, the stack is flattened into the witness format: the number of items, then each item
      // behind its length. One byte per length is enough for the short signatures and keys used
      // here.
      const stack: Uint8Array[] = tx.inputs[0].getWitnesses() ?? [];
      const orig_hash = hexToBytes(tx.id);
      const original: Described = {
        head: { version: 2, lock_time: 0 },
        inputs: inputs.map((input) => ({
          ...input,
          script_sig: new Uint8Array(tx.inputs[0].script.toBuffer()),
          witness: Uint8Array.from([stack.length, ...stack.flatMap((item) => [item.length, ...item])]),
        })),
        outputs,
      };
      // The original joins the funding transaction in the same map, so the host can answer
      // requests for either.
      transactions.set(tx.id, original);
      // Used as a callback of map, so orig_index is the place that the input or output had in the
      // original.
      const replace = (fields: Fields, orig_index: number): Fields => ({ ...fields, orig_hash, orig_index });
      return {
        id: tx.id,
        inputs: inputs.map(replace),
        outputs: outputs.map(replace),
        transactions,
        original,
      };
    };

    it.each(["m/44'/0'/0'/0/1", "m/49'/0'/0'/0/1", "m/84'/0'/0'/0/1", "m/86'/0'/0'/0/1"])(
      'asks only for the new fee, paid from the change of %s',
      async (text) => {
        const types: Record<string, string> = {
          44: 'ADDRESS',
          49: 'P2SHWITNESS',
          84: 'WITNESS',
          86: 'TAPROOT',
        };
        const script_type = `SPEND${types[text.slice(2, 4)]}`;
        const { id, outputs, ...request } = await signOriginal({ address_n: path(text), script_type });
        // The change drops from 39,000 to 38,500, which raises the fee from 1,000 to 1,500. The
        // payment is untouched and was agreed to before, so no output is shown again.
        outputs[1]!.amount -= 500;
        const { shown } = await sign({ ...request, outputs, head: { version: 2 } });
        expect(shown).toEqual([
          ['ButtonRequest_SignTx', 'Replace transaction', id],
          ['ButtonRequest_SignTx', 'Increase your fee by 0.000005 BTC', 'New fee 0.000015 BTC'],
        ]);
      },
    );

    it('asks for a lowered output, on the small screen in two pages', async () => {
      const { outputs, ...request } = await signOriginal(native);
      // This time the payment pays for the higher fee, falling from 60,000 to 59,500, so the user
      // has to see that output again.
      outputs[0]!.amount -= 500;
      const codes = async (options: Parameters<typeof sign>[1]) =>
        (await sign({ ...request, outputs }, options)).shown.map(([code]) =>
          code!.slice('ButtonRequest_'.length),
        );
      expect(await codes({})).toEqual(['SignTx', 'ConfirmOutput', 'SignTx']);
      const small = { model: 'ilvar', firmware: [1, 10, 5] } as const;
      expect(await codes(small)).toEqual(['SignTx', 'ConfirmOutput', 'ConfirmOutput', 'SignTx']);
      // Firmware 2.3.6 can already replace transactions, which signTx allows from 2.3.5, but it
      // does not accept a lowered original output.
      await expect(codes({ firmware: [2, 3, 6] })).rejects.toThrow('Amount of an original output changed');
    });

    // In the last case, byte 9 of the witness lies inside the signature: the item count, the item
    // length and the first four DER bytes come before the number that the changed bit falls in.
    // The encoding stays readable and only the signature check can fail.
    it.each([
      [
        'pays somebody else',
        'does not match the original',
        (outputs: Fields[]) => (outputs[0]!.address = '1dice8EMZmqKvrGE4Qc9bUFf9PX3xaYDp'),
      ],
      ['leaves out a payment', 'is missing', (outputs: Fields[]) => outputs.shift()],
      [
        'shows an original with a foreign signature',
        'Invalid signature',
        (_: Fields[], original: Described) => (original.inputs[0]!.witness[9] ^= 1),
      ],
    ])('refuses one that %s', async (_, text, spoil) => {
      const { outputs, original, ...request } = await signOriginal(native);
      spoil(outputs, original);
      await expect(sign({ ...request, outputs })).rejects.toThrow(text);
    });
  });
});
