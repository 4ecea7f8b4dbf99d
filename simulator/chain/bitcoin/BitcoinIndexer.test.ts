import { HDKey } from '@scure/bip32';
import * as btc from '@scure/btc-signer';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { connect } from '../client.ts';
import { type StartedChain, startChain } from '../startChain.ts';

const regtest = { bech32: 'bcrt', pubKeyHash: 0x6f, scriptHash: 0xc4, wif: 0xef };
/**
 * A fixed seed gives the same keys and addresses in each run.
 */
const seed = new Uint8Array(32).fill(7);
const publicVersions = { 44: 0x043587cf, 49: 0x044a5262, 84: 0x045f1cf6, 86: 0x043587cf };
type Purpose = keyof typeof publicVersions;

const account = (purpose: Purpose, number = 0) =>
  HDKey.fromMasterSeed(seed, { public: publicVersions[purpose], private: 0x04358394 }).derive(
    `m/${purpose}'/1'/${number}'`,
  );
const descriptorOf = (purpose: Purpose, number = 0) => {
  const key = account(purpose, number).publicExtendedKey;
  // Purposes 44 and 86 share their version bytes, so the bare key of one looks like that of the
  // other. The tr form makes purpose 86 explicit and names both chains, 0 and 1.
  return purpose === 86 ? `tr([5c9e228d/86'/1'/${number}']${key}/<0;1>/*)` : key;
};
const payments = {
  44: (key: Uint8Array) => btc.p2pkh(key, regtest),
  49: (key: Uint8Array) => btc.p2sh(btc.p2wpkh(key, regtest), regtest),
  84: (key: Uint8Array) => btc.p2wpkh(key, regtest),
  // Taproot takes the 32-byte x coordinate alone, so the leading parity byte of the compressed key
  // is cut off.
  86: (key: Uint8Array) => btc.p2tr(key.slice(1), undefined, regtest),
};

let chain: StartedChain;
let client: Awaited<ReturnType<typeof connect>>;
beforeAll(async () => {
  chain = await startChain();
  client = await connect(`${chain.url}/regtest/websocket`);
});
afterAll(async () => {
  client.close();
  await chain.stop();
});

/** Signs a payment of all that the first address of an account holds. */
const spend = async (purpose: Purpose, number: number, amount: bigint, sequence = 0xffffffff) => {
  // Child 0 of chain 0 is the account's first receiving address. Its key signs all inputs, so
  // outputs at other addresses of the account could not be spent here.
  const key = account(purpose, number).deriveChild(0).deriveChild(0);
  const payment = payments[purpose](key.publicKey!);
  const transaction = new btc.Transaction();
  for (const { txid, vout, value } of await client.ask('getAccountUtxo', {
    descriptor: descriptorOf(purpose, number),
  })) {
    // Purpose 44 needs the whole earlier transaction, because an old-style signature does not
    // cover the amount of its input. The other purposes get by with amount and script.
    const { hex } = await client.ask('getTransaction', { txid });
    transaction.addInput({
      txid,
      index: vout,
      sequence,
      ...(purpose === 44
        ? { nonWitnessUtxo: hex }
        : { witnessUtxo: { amount: BigInt(value), script: payment.script } }),
      redeemScript: 'redeemScript' in payment ? payment.redeemScript : undefined,
      tapInternalKey: purpose === 86 ? key.publicKey!.slice(1) : undefined,
    });
  }
  // There is no change output, so whatever the amount leaves over is the fee: 100,000 held and
  // 90,000 paid make a fee of 10,000.
  transaction.addOutputAddress('2MzQwSSnBHWHqSAqtTVQ6v47XtaisrJa1Vc', amount, regtest);
  transaction.sign(key.privateKey!);
  transaction.finalize();
  return transaction;
};

describe.each([44, 49, 84, 86] as Purpose[])('an account of purpose %i', (purpose) => {
  const descriptor = descriptorOf(purpose);

  test('receives, is mined and spends what it signed for', async () => {
    const { tokens } = await client.ask('getAccountInfo', { descriptor, details: 'tokens' });
    // An unused account shows 20 addresses on each of its two chains.
    expect(tokens).toHaveLength(40);
    const own = payments[purpose](account(purpose).deriveChild(0).deriveChild(0).publicKey!).address!;
    expect(tokens[0]).toMatchObject({ name: own, path: `m/${purpose}'/1'/0'/0/0`, transfers: 0 });

    await chain.control('regtest', 'pay', { address: own, amount: '100000' });
    // Before a block is mined, the payment counts only in the unconfirmed fields; balance and txs
    // stay at 0.
    expect(await client.ask('getAccountInfo', { descriptor, details: 'basic' })).toMatchObject({
      balance: '0',
      unconfirmedBalance: '100000',
      unconfirmedTxs: 1,
      txs: 0,
    });
    await chain.control('regtest', 'mine', 1);

    const transaction = await spend(purpose, 0, 90_000n);
    const broken = transaction.toBytes(true, true);
    // The flipped bit lies in the output's script for purpose 44, in the public key for 49 and 84,
    // and in the signature for 86. Each time the input can no longer be proven.
    broken[broken.length - 20]! ^= 1;
    const refusal = await client.ask('sendTransaction', { hex: Buffer.from(broken).toString('hex') });
    expect(refusal.error.message).toMatch(/^Input 0 must not spend its output/);

    expect(await client.ask('sendTransaction', { hex: transaction.hex })).toEqual({ result: transaction.id });
    expect((await chain.control('regtest', 'mine', 1)).pending).toEqual([]);
    // The newest transaction comes first, so the spend with its fee stands before the payment that
    // funded it.
    expect(await client.ask('getAccountInfo', { descriptor, details: 'txs' })).toMatchObject({
      balance: '0',
      txs: 2,
      transactions: [{ txid: transaction.id, fees: '10000' }, { vout: expect.anything() }],
    });
  });
});

test('a pending payment gives way only to one that pays more, when it allows that', async () => {
  const address = payments[84](account(84, 1).deriveChild(0).deriveChild(0).publicKey!).address!;
  await chain.control('regtest', 'pay', { address, amount: '100000' });
  await chain.control('regtest', 'mine', 1);
  // All four spend the same output and are signed before the first is sent, while that output is
  // still listed as unspent. Their fees are 10,000, 5,000, 20,000 and 30,000. Only the first two
  // have a sequence that allows replacement.
  const [first, cheaper, dearer, last] = [
    await spend(84, 1, 90_000n, 0xfffffffd),
    await spend(84, 1, 95_000n, 0xfffffffd),
    await spend(84, 1, 80_000n),
    await spend(84, 1, 70_000n),
  ];
  await client.ask('sendTransaction', { hex: first.hex });
  expect((await client.ask('sendTransaction', { hex: cheaper.hex })).error.message).toMatch(/must pay more/);
  expect(await client.ask('sendTransaction', { hex: dearer.hex })).toEqual({ result: dearer.id });
  // The last one pays more than the dearer one, but the dearer one was signed with the final
  // sequence and so cannot be replaced.
  expect((await client.ask('sendTransaction', { hex: last.hex })).error.message).toMatch(/no replacement/);
  expect((await chain.state('regtest')).pending).toEqual([dearer.id]);
  // Leaves nothing pending, which the test of replaced blocks needs: it takes the first pending
  // transaction for its own.
  await chain.control('regtest', 'mine', 1);
});

test('a transaction of more than 100,000 virtual bytes is not passed on', async () => {
  const send = async (outputs: number) => {
    const transaction = new btc.Transaction();
    // This input does not exist, so an answer about a missing input shows that the size was
    // accepted.
    transaction.addInput({ txid: '07'.repeat(32), index: 0 });
    for (let i = 0; i < outputs; i++)
      transaction.addOutputAddress('2MzQwSSnBHWHqSAqtTVQ6v47XtaisrJa1Vc', 1000n, regtest);
    const hex = Buffer.from(transaction.unsignedTx).toString('hex');
    return (await client.ask('sendTransaction', { hex })).error.message;
  };
  // One output has 32 bytes.
  expect(await send(3123)).toMatch(/^Missing input/);
  // Everything but the outputs takes 53 bytes: 3123 outputs make 99,989 bytes in all, 3124 make
  // 100,021.
  expect(await send(3124)).toMatch(/too many to be passed on/);
});

test('replaced blocks give back what they held', async () => {
  const [{ name: address }] = (
    await client.ask('getAccountInfo', { descriptor: descriptorOf(84, 2), details: 'tokens' })
  ).tokens;
  await client.ask('subscribeAddresses', { addresses: [address] });
  await client.ask('subscribeNewBlock');
  const [txid] = (await chain.control('regtest', 'pay', { address, amount: '1' })).pending;
  const mined = await chain.control('regtest', 'mine', 1);
  const replaced = await chain.control('regtest', 'replace', 1);
  // The height is the same, the hash is another, and the payment waits again.
  expect(replaced).toEqual({
    height: mined.height,
    hash: expect.not.stringMatching(mined.hash),
    pending: [txid],
  });
  // The payment is announced once, when it is made; neither its block nor its return to the
  // pending ones brings a second notice. The list can be compared whole because no earlier test
  // subscribes.
  expect(client.notices.map(({ data }) => data)).toEqual([
    { address, tx: expect.objectContaining({ txid, blockHeight: -1 }) },
    { height: mined.height, hash: mined.hash },
    { height: mined.height, hash: replaced.hash },
  ]);
});

test.each([
  ['mine', 0],
  ['mine', undefined],
  ['replace', 1e6],
  ['pay', { address: 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq', amount: '1' }],
  ['pay', { address: 'mzc4nFyjBcPLPnfCtUJzqKWrKnXo5vr1BE', amount: '1.5' }],
  ['fault', { fault: 'flood' }],
  ['nonsense', 1],
])('%s with %j is refused', async (name, body) => {
  // Comparing the state before and after shows that a refused call leaves no half-done change,
  // such as a block already mined.
  const before = await chain.state('regtest');
  await expect(chain.control('regtest', name, body)).rejects.toThrow();
  expect(await chain.state('regtest')).toEqual(before);
});

describe('what nodes refuse', () => {
  const key = account(84, 3).deriveChild(0).deriveChild(0);
  const own = payments[84](key.publicKey!);
  const note = (bytes: number) => btc.Script.encode(['RETURN', new Uint8Array(bytes)]);
  type Spendable = { txid: string; vout: number; value: string };

  const receive = async (): Promise<Spendable> => {
    const { pending } = await chain.control('regtest', 'pay', { address: own.address, amount: '100000' });
    await chain.control('regtest', 'mine', 1);
    const unspent: Spendable[] = await client.ask('getAccountUtxo', { descriptor: own.address });
    // The newest pending transaction is the payment just made. Others may stand before it, left by
    // earlier tests, and the block mined above clears them too.
    return unspent.find(({ txid }) => txid === pending.at(-1))!;
  };

  /** Pays back to the same address, less the fee and a second output. With one input and output it has 110 bytes. */
  const send = async (inputs: Spendable[], fee: number, second?: { script: Uint8Array; amount: bigint }) => {
    const transaction = new btc.Transaction({ allowUnknownOutputs: true });
    // Starts below zero by the fee and the second output, then grows by each input. One input of
    // 100,000 with a fee of 1000 and a second output of 294 leaves 98,706 to pay back.
    let amount = -BigInt(fee) - (second?.amount ?? 0n);
    for (const { txid, vout, value } of inputs) {
      const witnessUtxo = { amount: BigInt(value), script: own.script };
      transaction.addInput({ txid, index: vout, sequence: 0xfffffffd, witnessUtxo });
      amount += witnessUtxo.amount;
    }
    transaction.addOutput({ script: own.script, amount });
    if (second) transaction.addOutput(second);
    transaction.sign(key.privateKey!);
    transaction.finalize();
    const { error } = await client.ask('sendTransaction', { hex: transaction.hex });
    // The result can itself be an input of the next call, which is how chains of pending
    // transactions are made. Its vout is 0 because the output to the own address is added first.
    return { txid: transaction.id, vout: 0, value: String(amount), error: error?.message };
  };

  test.each([
    [own.script, 293n, 294n],
    [payments[44](key.publicKey!).script, 545n, 546n],
  ])('dust depends on the kind of output (%#)', async (script, tooSmall, least) => {
    // One input serves both attempts, since the refused one does not use it up.
    const input = await receive();
    expect((await send([input], 1000, { script, amount: tooSmall })).error).toMatch(/dust/);
    expect((await send([input], 1000, { script, amount: least })).error).toBeUndefined();
  });

  test('a long note and a low rate', async () => {
    const input = await receive();
    // A fee of 109 for 110 bytes is just under 1 per byte.
    expect((await send([input], 109)).error).toMatch(/too low/);
    expect((await send([input], 1000, { script: note(81), amount: 0n })).error).toMatch(/80 bytes/);
    expect((await send([input], 1000, { script: note(80), amount: 0n })).error).toBeUndefined();
  });

  test('a replacement pays for all that it removes and for itself, and spends none of it', async () => {
    const input = await receive();
    const parent = await send([input], 1000);
    const child = await send([parent], 2000);
    // The child goes when its parent is replaced, so a replacement cannot spend it, whatever it
    // pays.
    expect((await send([input, child], 9000)).error).toMatch(/which it replaces/);
    // Parent and child paid 1000 and 2000, and the replacement adds 1 for each of its own 110
    // bytes: 3110 is the least, 3109 is one short.
    expect((await send([input], 3109)).error).toMatch(/must pay more: 3110/);
    const { txid } = await send([input], 3110);
    expect((await chain.state('regtest')).pending).toEqual([txid]);
  });

  test('a payment whose answer is lost is made, and one that is dropped frees its input', async () => {
    const input = await receive();
    const parent = await send([input], 1000);
    await send([parent], 1000);
    // The hex has to be read before the drop, after which the transaction can no longer be asked
    // for.
    const { hex } = await client.ask('getTransaction', parent);
    // The child goes with its parent, so nothing is left pending.
    expect((await chain.control('regtest', 'drop', parent.txid)).pending).toEqual([]);

    await chain.control('regtest', 'fault', { fault: 'lost', method: 'sendTransaction' });
    // The lost answer closes its connection, so a second client takes the fault and the shared one
    // stays open for the tests that follow.
    const other = await connect(`${chain.url}/regtest/websocket`);
    expect(
      await Promise.race([other.ask('sendTransaction', { hex }), other.closed.then(() => 'closed')]),
    ).toBe('closed');
    expect((await chain.state('regtest')).pending).toEqual([parent.txid]);
  });

  test('a delayed answer is overtaken', async () => {
    await chain.control('regtest', 'fault', { fault: 'delay', method: 'getInfo', ms: 300 });
    const order: string[] = [];
    await Promise.all(
      ['getInfo', 'estimateFee'].map((method) => client.ask(method).then(() => order.push(method))),
    );
    // Both are asked at once, and only getInfo waits its 300 ms, so answers need not come in the
    // order of the requests.
    expect(order).toEqual(['estimateFee', 'getInfo']);
  });
});
