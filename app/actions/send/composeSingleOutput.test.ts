/*
 * Composes Ethereum payments against scripted gas estimates, and checks which gas limit or error
 * comes out. Each limit shows its source: 21000 is the fee level's, 51000 the server's estimate,
 * 60000 a typed one, and 200000 the one for tokens without an estimate. `start` builds a fresh
 * store around a server function, and its `pay` composes one payment there, so payments of the
 * same `start` share one record of calls.
 */
import type { Response } from '@orvel/connect';
import { expect, test } from 'vitest';
import type { ComposeState, SendFormValues } from '../../state/wallet/SendState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { getRbfForm } from '../../utils/send/getRbfForm.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from '../../utils/send/SEND_FORM_DEFAULTS.ts';
import { composeAction } from './composeAction.ts';

const ETHER = 10n ** 18n;
const TOKEN = '0x7c9e1d5a0b3f4826e8ad2c6b91f05e3d4a8b7c60';
const CONTRACT = '0x51f3A7c09D2E48B6A1C7E5F40b93d8262E6fa0C1';
const fail = (error: string, code: string) => ({ success: false as const, payload: { error, code } });
/**
 * A refusal and a busy server come with the same code, so only the message tells them apart.
 */
const refusal = fail('execution reverted', 'veskar/websocket_error_message');
const busy = fail('Too many requests', 'veskar/websocket_error_message');
const silence = fail('Websocket timeout', 'veskar/websocket_timeout');
const loss = fail('The connection was lost', 'veskar/websocket_runtime_error');
const unasked = fail('Backend disconnected', 'veskar/worker_runtime');
const outage = fail('All backends are down', 'veskar/connect');
const estimate = success({ levels: [{ feePerUnit: '1', feeLimit: '51000' }] });

type Server = (call: { to: string; value?: string }) => Response<unknown>;

/** A contract that takes no less than half an ether. */
const thresholdContract: Server = ({ to, value = '0x0' }) =>
  to !== CONTRACT || BigInt(value) >= ETHER / 2n ? estimate : refusal;
/** The last answer stays. */
const inTurn = (...answers: Response<unknown>[]): Server => {
  // Kept before the list runs dry: `inTurn(busy, busy, estimate)` gives busy twice, then the
  // estimate for good.
  const [last] = answers.slice(-1);
  return () => answers.shift() ?? last!;
};
const lacksLimit = { error: 'PAYMENT_LACKS_GAS_LIMIT' };
const custom = { selectedFee: 'custom', feePerUnit: '2', feeLimit: '60000' } as const;

const start = (answer: Server) => {
  const { dispatch, calls } = createTestStore({
    blockchainEstimateFee: ({ request }: { request: { specific: Parameters<Server>[0] } }) =>
      answer(request.specific),
  });
  const state: ComposeState = {
    account: createAccount({
      symbol: 'eth',
      networkType: 'ethereum',
      balance: String(ETHER),
      availableBalance: String(ETHER),
      tokens: [{ type: 'ERC20', symbol: 'c', name: 'Coin', address: TOKEN, decimals: 6, balance: '1' }],
    }),
    network: getNetwork('eth')!,
    feeInfo: {
      blockHeight: 1,
      blockTime: 1,
      minFee: 1,
      maxFee: 9,
      levels: [{ label: 'normal', feePerUnit: '1', blocks: 1, feeLimit: '21000' }],
    },
  };
  const pay = async (more: Partial<SendFormValues> = {}, token: string | null = null) => {
    const outputs = [{ ...EMPTY_PAYMENT_OUTPUT, address: CONTRACT, token }];
    // Asks for the maximum unless `more`, which is spread last, says otherwise.
    const values = { ...SEND_FORM_DEFAULTS, outputs, setMaxOutputId: 0, ...more };
    return (await dispatch(composeAction(values, state)))?.[values.selectedFee ?? 'normal'];
  };
  return { pay, calls, dispatch, state };
};

// In the first row the whole ether passes the contract's threshold of a half, which a trifle would
// not. Two busy answers are enough for an error although an estimate stands third, whereas after a
// lost line the third answer is still used.
test.each<[string, Server, Partial<SendFormValues>, object]>([
  ['all of it for a contract that turns down a trifle', thresholdContract, {}, { feeLimit: '51000' }],
  ['nothing where no payment is estimated', inTurn(refusal), {}, lacksLimit],
  ['nothing while the server is busy', inTurn(busy, busy, estimate), {}, lacksLimit],
  ['but with a typed gas limit', inTurn(refusal), custom, { feeLimit: '60000' }],
  ['nothing where estimates have no gas limit', inTurn(success({ levels: [{}] })), {}, lacksLimit],
  ['nothing where each question ends the line', inTurn(loss), {}, lacksLimit],
  ['what is told after a lost line', inTurn(loss, unasked, estimate), {}, { feeLimit: '51000' }],
  ['what can be signed without a server', inTurn(outage), {}, { feeLimit: '21000' }],
])('offers %s', async (_, answer, more, expected) => {
  expect(await start(answer).pay(more)).toMatchObject(expected);
});

// Without a refusal a token payment gets the fallback limit, one refusal among busy answers leaves
// it without a limit, and a second refusal counts as a payment that fails on chain.
test.each([
  ['has yet to judge it', inTurn(busy, busy, estimate), { feeLimit: '200000' }],
  ['has refused it once', inTurn(refusal, busy, estimate), lacksLimit],
  ['has refused it twice', inTurn(refusal, refusal, estimate), { error: 'PAYMENT_FAILS_ON_CHAIN' }],
])('a token payment on a busy server that %s', async (_, answer, expected) => {
  expect(await start(answer).pay({}, TOKEN)).toMatchObject(expected);
});

test('a silent server is waited for once, and only tokens are paid without its estimate', async () => {
  const { pay, calls } = start(inTurn(silence));
  expect(await pay()).toMatchObject(lacksLimit);
  // Counted after the first payment: the two that follow must add no call, though one has a typed
  // limit and the other a token's fallback.
  const asked = calls.length;
  expect(await pay(custom)).toMatchObject({ feeLimit: '60000' });
  expect(await pay({}, TOKEN)).toMatchObject({ feeLimit: '200000' });
  expect(calls).toHaveLength(asked);
});

// The payment takes 51000 gas. With 0.99979 of one ether sent, the remaining 0.00021 pays 4.1 gwei
// per gas, which is offered as 4. With 0.99985 the rest pays only 2.9, and an error is expected
// although `minFee` is 1.
test.each([
  ['0.99979', { type: 'final', feePerByte: '4' }],
  ['0.99985', { error: 'AMOUNT_IS_NOT_ENOUGH' }],
])('with funds for %s and little more, no price is offered that no block takes', async (amount, expected) => {
  const { dispatch, state } = start(inTurn(estimate));
  const levels = [{ label: 'normal' as const, feePerUnit: '5', blocks: 1 }];
  const values = { ...SEND_FORM_DEFAULTS, outputs: [{ ...EMPTY_PAYMENT_OUTPUT, address: CONTRACT, amount }] };
  const composed = await dispatch(composeAction(values, { ...state, feeInfo: { ...state.feeInfo, levels } }));
  // A lower price comes under `custom`; without one, the failed level itself is looked at.
  expect(composed?.custom ?? composed?.normal).toMatchObject(expected);
});

test("ether that shows up while a bump's form is open doesn't stand in its way", async () => {
  const { dispatch, state } = start(inTurn(estimate));
  // The 0.9 sent, the fee of 0.01 and the 0.09 still available add up to the account's one ether.
  const amounts = { amount: String((ETHER / 10n) * 9n), formattedAmount: '0.9' };
  const outputs = [{ type: 'payment' as const, address: CONTRACT, ...amounts }];
  const rbfParams = { txid: 'old', utxo: [], outputs, feeRate: '1', baseFee: 0 };
  const old = { ...createTransaction({ symbol: 'eth', fee: '0.01' }), rbfParams };
  const { account, formValues } = getRbfForm(
    old,
    { ...state.account, availableBalance: String((ETHER / 100n) * 9n) },
    {},
    false,
  );
  const income = createTransaction({ symbol: 'eth', txid: 'new', blockHeight: -1, amount: '5' });
  // Has to follow `getRbfForm`: the form and its account are made before the income, which then is
  // in the store when the payment is composed.
  dispatch({ type: '@transaction/add', account, transactions: [income] });
  const composed = await dispatch(composeAction(formValues, { ...state, account }));
  expect(composed?.normal).toMatchObject({ type: 'final' });
});
