/*
 * Composes payments on regtest in both ways: with a user who picks account and fee through events,
 * and with an account and fee levels that the caller supplies. Some of the results are then signed
 * by the device and sent to the server. The tests share one wallet but fund different accounts, so
 * one test doesn't spend the coins of another.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Payload } from '../../message/index.ts';
import { startWallet, succeed, type Wallet } from '../../test/startWallet.ts';

const coin = 'regtest';
const somebody = 'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk';

let wallet: Wallet;
beforeAll(async () => {
  wallet = await startWallet();
});
afterAll(() => wallet.stop());

test('the user chooses account and fee, and the device signs what came out', async () => {
  const { connect, chain } = wallet;
  // 2000 can't pay the 100000 asked for below, whereas the nested account holds 170000.
  await wallet.fund("m/84'/1'/0'", ['2000']);
  await wallet.fund("m/49'/1'/0'", ['90000', '80000']);

  const asked: string[] = [];
  const respond = (type: string, payload: Payload) => connect.uiResponse({ type, payload });
  // The answers to the fee questions, taken from the front one at a time. A custom fee of 7 is
  // set, the user goes back to the accounts, sets it again and sends. `asked` shows that the
  // return drops the custom level: the second round begins with `normal` alone.
  const fees = [
    { type: 'compose-custom', value: '7' },
    { type: 'change-account' },
    { type: 'compose-custom', value: '7' },
    { type: 'send', value: 'custom' },
  ];
  // The first account can't pay: its user sees that, and takes the next one from the list.
  let position = 0;
  connect.on('ui-select_account', ({ type, accounts }) => {
    // Nobody has to wait until the list knows what the account holds.
    if (type !== 'start' && accounts?.[position]) respond('ui-receive_account', position);
  });
  connect.on('ui-insufficient_funds', () => {
    asked.push('insufficient');
    // The next time the accounts are listed, the third one is chosen.
    position = 2;
  });
  const chooseFee = ({ feeLevels }: Payload) => {
    asked.push(feeLevels.map(({ name }: { name: string }) => name).join());
    respond('ui-receive_fee', fees.shift());
  };
  connect.on('ui-select_fee', chooseFee);
  connect.on('ui-update_custom_fee', chooseFee);

  const outputs = [{ address: somebody, amount: '100000' }];
  // Without an account the call has to ask the user for one, and `push` sends the signed payment
  // as well.
  const params = { coin, outputs, account: undefined, push: true };
  const { txid } = await succeed(connect.composeTransaction(params));
  expect(asked).toEqual(['insufficient', 'normal', 'normal,custom', 'normal', 'normal,custom']);
  const [{ tx }] = (await succeed(connect.blockchainGetTransactions({ coin, txs: [txid!] }))) as Payload;
  // Neither 90000 nor 80000 covers 100000, so both coins are spent. The fee is 7 × 256 = 1792,
  // which leaves 68208 as change.
  expect(tx.vin).toHaveLength(2);
  // Two nested inputs, a native output and the change are 256 virtual bytes.
  expect(tx.fees).toBe(String(7 * 256));
  await chain.control(coin, 'mine', 1);
});

test('each fee level is composed for itself, without a device', async () => {
  const account = await wallet.fund("m/84'/1'/5'", ['30000', '30000']);
  const { path, addresses, utxo } = account;
  const from = wallet.events.length;
  const compose = (outputs: Payload[], more = {}) =>
    succeed(
      wallet.connect.composeTransaction({
        coin,
        outputs,
        account: { path: path!, addresses: addresses!, utxo: utxo! },
        feeLevels: [{ feePerUnit: '2' }, { feePerUnit: '20' }, { feePerUnit: '9999' }],
        ...more,
      }),
    );
  const payment = { address: somebody, amount: '40000' };
  // The coins hold 60000 and the payment takes 40000, so 20000 are left for the fee. That is
  // enough at 2 and at 20 per byte, but at 9999 three bytes would already cost 29997. A level that
  // fails yields an error in its place and doesn't spoil the others.
  const [cheap, dear, tooDear] = await compose([payment], { sequence: 0xfffffffd });
  expect(cheap).toMatchObject({ type: 'final', feePerByte: '2' });
  expect(dear).toMatchObject({ type: 'final', feePerByte: '20' });
  expect(tooDear).toEqual({ type: 'error', error: 'NOT-ENOUGH-FUNDS' });
  // Narrows the type, so that `transaction` can be read below.
  if (cheap?.type !== 'final') throw new Error('not composed');
  const { inputs, outputs, outputsPermutation } = cheap.transaction;
  expect(inputs.map(({ sequence }) => sequence)).toEqual([0xfffffffd, 0xfffffffd]);
  // The change is smaller and goes first.
  expect(outputsPermutation).toEqual([1, 0]);
  // The change carries the path of its key in `address_n`, by which the device can tell that it is
  // its own.
  expect(outputs[0]).toMatchObject({ address_n: expect.any(Array), script_type: 'PAYTOWITNESS' });

  // The same coins listed twice look like 120000. 70000 still can't be paid, because a repeated
  // coin counts once.
  const twice = { account: { path, addresses, utxo: [...utxo!, ...utxo!] } };
  const [overdrawn] = await compose([{ address: somebody, amount: '70000' }], twice);
  expect(overdrawn).toEqual({ type: 'error', error: 'NOT-ENOUGH-FUNDS' });

  const [open] = await compose([{ type: 'noaddress', amount: '1000' }]);
  // Without an address the result can't be signed, but its fee is known: 282 at 2 per byte is 141
  // bytes, the size with one input, the payment and the change.
  expect(open).toMatchObject({ type: 'nonfinal', fee: '282' });
  // No event at all since the start of the test: neither the user nor a device was asked.
  expect(wallet.events.slice(from)).toEqual([]);
});

test('a payment that the server refuses comes back signed, and can be sent later', async () => {
  const { connect, chain } = wallet;
  const account = await wallet.fund("m/84'/1'/6'", ['30000']);
  // Data of no bytes is an output too.
  const outputs = [{ address: somebody, amount: '10000' }, { type: 'opreturn' as const }];
  const { transaction } = await wallet.compose(account, outputs);
  // Makes the server fail when the payment is sent; the push at the end of the test goes through
  // again.
  await chain.control(coin, 'fault', { fault: 'error', method: 'sendTransaction' });
  const response = await connect.signTransaction({ coin, ...transaction, push: true });
  // The call has to fail here; the check also narrows the type for the lines below.
  if (response.success) throw new Error('sent');
  expect(response.payload.error).toBe('The server has a fault.');
  // The failure brings the signed transaction along, so the user needn't sign a second time.
  await succeed(connect.pushTransaction({ coin, tx: response.payload.signed!.serializedTx }));
});

// Refusals that come from the parameters. In the last row the fee levels are given without an
// account: whoever brings the levels has to bring the account too, as the user isn't asked for it.
test.each([
  [{ coin, outputs: [] }, 'Parameter "outputs" is empty.'],
  [{ coin, outputs: [{ address: 'x', amount: '1' }] }, 'Invalid Regtest output address format'],
  [
    {
      coin,
      outputs: [
        { address: somebody, amount: '-1' },
        { type: 'send-max', address: somebody },
      ],
    },
    'Parameter "amount" is negative: -1.',
  ],
  [{ coin: 'none', outputs: [{ type: 'opreturn' }] }, 'Coin not found'],
  [{ coin, outputs: [{ type: 'opreturn' }], feeLevels: [{}] }, 'Parameter "account" is missing.'],
])('%j can not be composed', async (params, error) => {
  // The cast lets through parameters that the types would reject.
  const response = await wallet.connect.composeTransaction(params as never);
  expect(response).toMatchObject({ success: false, payload: { error } });
});
