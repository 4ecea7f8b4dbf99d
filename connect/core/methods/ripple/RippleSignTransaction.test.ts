/*
 * Signs a Ripple payment on the device and has a ledger judge it, then checks which errors bad
 * input gives. The wallet is started once, and its `xrp` backend is pointed at the test chain
 * before any test runs. The payment test goes from funding through signing and pushing to reading
 * the account back.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startWallet, succeed, type Wallet } from '../../../test/startWallet.ts';

const coin = 'xrp';
const path = "m/44'/144'/0'/0/0";
const somebody = 'r9cZA1mLK5R5Am25ArfXFmqgNwjZgnfk59';
const CANONICAL_SIGNATURE = 0x80000000;

let wallet: Wallet;
beforeAll(async () => {
  wallet = await startWallet({ coins: [] });
  const { connect, chain } = wallet;
  const veskar = { type: 'ripple', url: [`${chain.url}/${coin}`] };
  await succeed(connect.blockchainSetCustomBackend({ coin, veskar }));
});
afterAll(() => wallet.stop());

test('the ledger accepts a payment with a tag and a last ledger', async () => {
  const { connect, chain } = wallet;
  const { address } = await succeed(connect.rippleGetAddress({ path }));
  await chain.control(coin, 'pay', { address, amount: '100000000' });
  await chain.control(coin, 'mine', 1);
  // The payment must carry the account's current sequence number, which exists only once the
  // funding has been mined.
  const { misc } = await succeed(connect.getAccountInfo({ coin, descriptor: address }));

  // Tag 0 is a real tag and mustn't be taken for a missing one.
  const payment = { destination: somebody, amount: '25000000', destinationTag: 0 };
  const transaction = {
    fee: '12',
    flags: CANONICAL_SIGNATURE,
    sequence: misc!.sequence!,
    maxLedgerVersion: 4_000_000_000,
    payment,
  };
  const { serializedTx: tx } = await succeed(connect.rippleSignTransaction({ path, transaction }));
  const { txid } = await succeed(connect.pushTransaction({ coin, tx }));
  await chain.control(coin, 'mine', 1);

  const account = await succeed(connect.getAccountInfo({ coin, descriptor: address, details: 'txs' }));
  // 100000000 - 25000000 - 12 for the fee = 74999988.
  expect(account.balance).toBe('74999988');
  expect(account.history.transactions![0]).toMatchObject({ txid, amount: '25000000', type: 'sent' });
});

const transaction = { fee: '12', payment: { destination: somebody, amount: '5' } };
// The first path has three components instead of five. In the last row the destination is missing
// too, but the amount is checked first.
test.each([
  ['Not a valid path', { path: "m/44'/144'/0'" }],
  ['Parameter "payment" is missing.', { transaction: {} }],
  [
    'Parameter "sequence" has invalid type. "number" expected.',
    { transaction: { ...transaction, sequence: '1' } },
  ],
  ['Parameter "amount" has invalid type. "string" expected.', { transaction: { payment: { amount: 5 } } }],
])('refuses with "%s"', async (error, changes) => {
  const params = { path, transaction, ...changes } as Parameters<
    typeof wallet.connect.rippleSignTransaction
  >[0];
  const response = await wallet.connect.rippleSignTransaction(params);
  expect(response).toMatchObject({ success: false, payload: { error, code: 'Method_InvalidParameter' } });
});
