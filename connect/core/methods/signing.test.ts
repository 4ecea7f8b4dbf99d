/*
 * Signs regtest payments with a test wallet and compares what the caller is told with what the
 * chain holds as pending. One wallet serves all tests, so payments come from fresh accounts and a
 * block is mined after each test. preparePayment funds an account and composes the payment, and
 * gatherRefTxs collects the transactions that a host can hand over itself. Some tests hold up or
 * extend a backend call to place a cancel at an exact moment.
 */
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { findBackend } from '../../backend/index.ts';
import { DeviceCommands } from '../../device/index.ts';
import { startWallet, succeed, type Wallet } from '../../test/startWallet.ts';
import { deferred } from '../../utils/index.ts';
import type { AccountInfo } from './GetAccountInfo.ts';
import {
  type RefTransaction,
  type SignedTransaction,
  type TxInputType,
  transformOrigTransactions,
  transformReferencedTransactions,
} from './tx/index.ts';

const coin = 'regtest';
const somebody = 'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk';
/**
 * A sequence below 0xfffffffe marks a transaction as replaceable under BIP 125, which the
 * replacement tests depend on.
 */
const REPLACEABLE = 0xfffffffd;

let wallet: Wallet;
beforeAll(async () => {
  wallet = await startWallet();
});
// The tests compare the whole pending list, so what one of them sent has to be mined before the
// next begins.
afterEach(() => wallet.chain.control(coin, 'mine', 1));
afterAll(() => wallet.stop());

/**
 * Shared by all tests, so that no two payments draw on the same account index.
 */
let accounts = 0;
/** A payment of 60,000 satoshi from a new account, ready to be signed. */
const preparePayment = async (purpose = 84) => {
  // Neither coin of 50,000 covers 60,000, so both are spent, and a little under 40,000 is left as
  // change after the fee.
  const account = await wallet.fund(`m/${purpose}'/1'/${accounts++}'`, ['50000', '50000']);
  const outputs = [{ address: somebody, amount: '60000' }];
  const { transaction } = await wallet.compose(account, outputs, { sequence: REPLACEABLE });
  return { account, inputs: transaction.inputs, outputs: transaction.outputs };
};
const getPending = async () => (await wallet.chain.state(coin)).pending;

/** What the device has to know, gathered by the host: the spent transactions and the replaced one. */
const gatherRefTxs = async (
  inputs: TxInputType[],
  { addresses }: Partial<AccountInfo> = {},
  original?: SignedTransaction,
): Promise<RefTransaction[]> => {
  const { connect } = wallet;
  const coinInfo = await succeed(connect.getCoinInfo({ coin }));
  const txs = inputs.map(({ prev_hash }) => prev_hash);
  const spent = await succeed(connect.blockchainGetTransactions({ coin, txs }));
  const previous = transformReferencedTransactions(spent, coinInfo);
  if (!original) return previous;
  const [replaced] = await succeed(connect.blockchainGetTransactions({ coin, txs: [original.txid!] }));
  // The hex comes from the caller's own signing result and replaces whatever the backend's record
  // has there.
  const tx = { ...(replaced!.tx as object), hex: original.serializedTx };
  return [...previous, ...transformOrigTransactions([{ ...replaced!, tx }], coinInfo, addresses)];
};

describe('in place of an earlier transaction', () => {
  test.each([
    // [purpose, who pays the higher fee, who tells of the earlier transactions, what the device asks]
    [86, 'change', 'backend', ['SignTx', 'SignTx']],
    [44, 'change', 'backend and account', ['SignTx', 'SignTx']],
    [44, 'change', 'host', ['SignTx', 'SignTx']],
    [49, 'change', 'backend', ['SignTx', 'SignTx']],
    [84, 'change', 'backend', ['SignTx', 'SignTx']],
    [84, 'receiver', 'host', ['SignTx', 'ConfirmOutput', 'SignTx']],
  ] as const)(
    'an account of purpose %i pays more from its %s, the %s telling what was',
    async (purpose, payer, source, questions) => {
      const { connect, events } = wallet;
      const { account, inputs, outputs } = await preparePayment(purpose);
      const original = await succeed(connect.signTransaction({ coin, inputs, outputs, push: true }));
      // Passed straight to map, which supplies the position as orig_index. This holds only while
      // inputs and outputs keep the order of the original.
      const mark = <Fields>(fields: Fields, orig_index: number) => ({
        ...fields,
        orig_hash: original.txid!,
        orig_index,
      });
      // Only the receiver's output has an address. For 'receiver' the output with one is picked,
      // for 'change' the one without.
      const lowered = outputs.find(({ address }) => Boolean(address) === (payer === 'receiver'))!;
      // The inputs stay the same, so taking 3000 from an output raises the fee by 3000: a
      // receiver's 60000 becomes 57000. The object is changed in place, which is why the original
      // has to be signed before this.
      lowered.amount = String(Number(lowered.amount) - 3000);

      // All three entries are evaluated whichever is picked, hence the check of source before
      // anything is gathered.
      const knowledge = {
        host: { refTxs: source === 'host' ? await gatherRefTxs(inputs, account, original) : [] },
        backend: {},
        'backend and account': { account },
      }[source];
      // The wallet's events pile up over all tests, so only those of the replacement are looked
      // at.
      const from = events.length;
      const { txid } = await succeed(
        connect.signTransaction({
          coin,
          inputs: inputs.map(mark),
          outputs: outputs.map(mark),
          ...knowledge,
          push: true,
        }),
      );
      // The original is gone from the list, and only its replacement is pending.
      expect(await getPending()).toEqual([txid]);
      const codes = events
        .slice(from)
        .flatMap(({ type, payload }) => (type === 'ui-button' ? payload.code : []));
      expect(codes).toEqual(questions.map((code) => `ButtonRequest_${code}`));
    },
  );
});

test.each([
  ['output', 'Runtime', 'verifyTx: Output 0 scripts differ'],
  ['input', 'Runtime', 'verifyTx: Signed transaction inputs invalid length'],
  ['key', 'veskar/websocket_error_message', expect.stringContaining('must not spend its output')],
])('a device that cheats with the %s gets nothing into the chain', async (cheat, code, error) => {
  // The first two cheats are noticed by verifyTx on the host. The third comes back as an error of
  // the backend, so there the chain's own rules refuse the transaction.
  const { inputs, outputs } = await preparePayment();
  await wallet.device.control('cheat', cheat);
  const response = await wallet.connect.signTransaction({ coin, inputs, outputs, push: true });
  expect(response).toMatchObject({ success: false, payload: { code, error } });
  expect(await getPending()).toEqual([]);
});

test('a cancelled payment never comes back on the device, however late the server answers', async () => {
  const { connect } = wallet;
  const { inputs, outputs } = await preparePayment();
  const backend = findBackend('Regtest')!;
  // Bound before the spy takes its place, so that the delayed version can still do the real fetch.
  const fetch = backend.getTransactions.bind(backend);
  const late = deferred.create<void>();
  const fetching = vi.spyOn(backend, 'getTransactions').mockImplementationOnce(async (txids) => {
    await late.promise;
    return fetch(txids);
  });
  const signing = connect.signTransaction({ coin, inputs, outputs, push: true });
  // The cancel has to arrive while the signing waits for the server, not before.
  await expect.poll(() => fetching).toHaveBeenCalled();
  connect.cancel();
  // The call ends although its fetch is still held back, since late is resolved only further down.
  expect(await signing).toMatchObject({ success: false });

  // The device is in the hands of another call.
  await succeed(connect.getFeatures({ keepSession: true }));
  // Spying on the prototype covers every instance, including the one that the cancelled call still
  // holds. It starts after getFeatures, so the calls of that are not recorded.
  const { calls, results } = vi.spyOn(DeviceCommands.prototype, 'typedCall').mock;
  late.resolve();
  // calls and results share their indexes, so the position of SignTx also finds the promise it
  // returned. That promise must reject, because the resumed signing still uses its old, disposed
  // commands.
  const findSigning = () => calls.findIndex(([type]) => type === 'SignTx');
  await expect.poll(findSigning).not.toBe(-1);
  await expect(results[findSigning()]!.value).rejects.toThrow('already disposed');
  vi.restoreAllMocks();
  await succeed(connect.getFeatures({ keepSession: false }));
});

test('a payment that is on its way is reported as sent, whatever happens to the device', async () => {
  const { connect } = wallet;
  const { inputs, outputs } = await preparePayment();
  const backend = findBackend('Regtest')!;
  const push = backend.pushTransaction.bind(backend);
  // The cancel falls between the successful push and the return of its txid. Awaiting another call
  // gives the cancel time to take effect first.
  const pushing = vi.spyOn(backend, 'pushTransaction').mockImplementationOnce(async (tx) => {
    const txid = await push(tx);
    connect.cancel();
    await connect.getCoinInfo({ coin });
    return txid;
  });
  const { txid } = await succeed(connect.signTransaction({ coin, inputs, outputs, push: true }));
  expect(await getPending()).toEqual([txid]);
  // The backend object outlives this test, so the real method has to be put back.
  pushing.mockRestore();
});

test("amounts that the host leaves out are taken from the host's own previous transactions", async () => {
  const { connect } = wallet;
  const { inputs, outputs } = await preparePayment();
  const refTxs = await gatherRefTxs(inputs);
  // With the amounts gone, refTxs is the only place in the request that still tells them.
  for (const input of inputs) delete input.amount;
  const signed = await succeed(connect.signTransaction({ coin, inputs, outputs, refTxs }));
  // Without push there is no txid and nothing is pending. The push below then shows that the
  // serialized transaction is valid.
  expect(signed).not.toHaveProperty('txid');
  expect(await getPending()).toEqual([]);
  await succeed(connect.pushTransaction({ coin, tx: signed.serializedTx }));
});

test('250 outputs are spent at once, with a note to the chain', async () => {
  const amounts = Array.from({ length: 250 }, () => '1000');
  const account = await wallet.fund(`m/84'/1'/${accounts++}'`, amounts);
  // The hex 6869 spells "hi", which the chain's record shows again as OP_RETURN (hi).
  const outputs = [
    { type: 'opreturn', dataHex: '6869' },
    { type: 'send-max', address: somebody },
  ] as const;
  const { transaction, max } = await wallet.compose(account, [...outputs], { fee: '1' });
  // The note carries no money, so send-max gets all that the fee leaves of the 250,000 satoshi.
  expect(transaction.outputs.map(({ amount }) => amount)).toEqual(['0', max]);
  const { signatures, txid } = await succeed(
    wallet.connect.signTransaction({ coin, ...transaction, push: true }),
  );
  expect(signatures).toHaveLength(250);
  expect(await getPending()).toEqual([txid]);
  const [sent] = await succeed(wallet.connect.blockchainGetTransactions({ coin, txs: [txid!] }));
  expect(sent).toMatchObject({ tx: { vout: [{ addresses: ['OP_RETURN (hi)'], isAddress: false }, {}] } });
});

test.each([
  ['nothing but dust', [{ address: somebody, amount: '546' }], 'Total amount is below dust limit.'],
  ['a foreign address', [{ address: 'bc1q', amount: '1000' }], 'Invalid Regtest output address bc1q'],
  [
    'change of another kind',
    [{ address_n: [2 ** 31 + 84, 0, 0], amount: '1000', script_type: 'PAYTOADDRESS' }],
    'Output change script_type should be set to PAYTOWITNESS',
  ],
  [
    'two receivers in one output',
    [{ address: undefined, address_n: [0], amount: '1000' }],
    'Cannot use address and address_n in one output',
  ],
  ['a negative amount', [{ address: somebody, amount: '-1000' }], /is negative: -1000/],
  ['a fraction', [{ address: somebody, amount: '1000.5' }], /has invalid value "1000.5"/],
] as const)('%s is refused before the device is asked', async (_, outputs, error) => {
  // The input is a dummy that no chain knows, so the expected messages can only come from checks
  // made before any lookup. 2 ** 31 + 84 is the hardened 84', the purpose whose change has to be
  // PAYTOWITNESS.
  const inputs = [{ address_n: [2 ** 31 + 84], prev_hash: '00', prev_index: 0 }];
  const from = wallet.events.length;
  const response = await wallet.connect.signTransaction({ coin, inputs, outputs: [...outputs] as never });
  expect(response).toMatchObject({ success: false, payload: { code: 'Method_InvalidParameter' } });
  expect(!response.success && response.payload.error).toMatch(error);
  // Not a single event since the call began, so no button request or other question was raised.
  expect(wallet.events.slice(from)).toEqual([]);
});
