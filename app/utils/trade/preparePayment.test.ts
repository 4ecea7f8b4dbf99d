/*
 * Hands trades to preparePayment and checks either the values of the send form or the name of the
 * refusal. The trades grow out of one another: a plain exchange, a swap that adds a contract call,
 * and the approval that precedes it. Around them, prepare sets up the amount that the user typed
 * and the fee that was kept, so a test names only what differs.
 */
import type { TokenInfo } from '@orvel/connect';
import { expect, test } from 'vitest';
import type { ComposedTransactionInfo } from '../../state/wallet/CoinmarketState.ts';
import type { TradeData } from '../../state/wallet/partnerRecords.ts';
import { createState } from '../../testing/createState.ts';
import { createAccount } from '../../testing/records.ts';
import { getNetwork } from '../network/getNetwork.ts';
import { getAccountMark } from './getAccountMark.ts';
import { type PayingType, preparePayment } from './preparePayment.ts';

const [PROVIDER, FAKE, USDT] = ['1', '2', '3'].map((digit) => `0x${digit.repeat(40)}`) as [
  string,
  string,
  string,
];
/**
 * Symbol and decimals are the same, so only the address can tell the two tokens apart. With six
 * decimals, 2 tokens are 2e6 units.
 */
const tokens = [FAKE, USDT].map((address) => ({ address, symbol: 'USDT', decimals: 6 }) as TokenInfo);
const account = createAccount({ networkType: 'ethereum', symbol: 'eth', tokens });

/**
 * What a test passes as fee overrides the kept one, so an explicit token of undefined chooses the
 * coin instead of USDT. The last parameter is what the user typed, apart from the amount that the
 * trade names.
 */
const prepare = (
  type: PayingType,
  trade: TradeData,
  fee: ComposedTransactionInfo = {},
  sendStringAmount = '2',
) => {
  const composed = { fee: '', feePerByte: '15', feeLimit: '60000' };
  const { coinmarket } = createState({
    wallet: {
      coinmarket: {
        exchange: { quotesRequest: { sendStringAmount } },
        composedTransactionInfo: {
          owner: getAccountMark(account),
          selectedFee: 'custom',
          composed,
          token: USDT,
          ...fee,
        },
      },
    },
  }).wallet;
  // A kept rate is checked against the maximum of 100 here, but for Ethereum not against the
  // minimum of 1.
  const feeInfo = { blockHeight: 0, blockTime: 1, minFee: 1, maxFee: 100, levels: [] };
  return preparePayment(type, trade, coinmarket, { account, network: getNetwork('eth')!, feeInfo });
};

/**
 * Contract calls carry a selector of four bytes and then arguments of 32 bytes, hence the padding
 * to 64 hexadecimal digits. For 2e6 units the last argument ends in 1e8480.
 */
const call = (selector: string, units: number) =>
  `0x${selector}${PROVIDER.slice(2).padStart(64, '0')}${units.toString(16).padStart(64, '0')}`;
/**
 * The amount is written otherwise than the typed '2' on purpose: amounts are compared as numbers,
 * and the payment drops the zeros.
 */
const exchange = {
  orderId: 'o',
  status: 'CONFIRM',
  send: 'USDT20',
  sendStringAmount: '2.00',
  sendAddress: PROVIDER,
};
const swap = { ...exchange, isDex: true, dexTx: { to: PROVIDER, value: '0', data: '0x47e7ef24' } };
/**
 * An approval calls the token's own contract, not the provider's, and sends no coins along.
 * PROVIDER appears in the data as the one who may take the 2 tokens.
 */
const approval = {
  ...swap,
  status: 'APPROVAL_REQ',
  dexTx: { to: USDT, value: '0', data: call('095ea7b3', 2e6) },
};

test('the chosen token is paid, not another with its symbol, at the chosen fee', () =>
  expect(prepare('exchange', exchange)).toMatchObject({
    outputs: [{ address: PROVIDER, amount: '2', token: USDT }],
    feePerUnit: '15',
    feeLimit: '60000',
  }));

test('a rate stays when the least has risen above it', () => {
  // It lies below the minimum of 1, but a custom Ethereum rate only has to reach a billionth.
  const composed = { fee: '', feePerByte: '0.5' };
  expect(prepare('exchange', exchange, { composed })).toMatchObject({ feePerUnit: '0.5' });
});

test("a usual level does without a rate that a provider's link has spoiled", () => {
  // The same rate with a custom level gives 'missingFee'. Here it is emptied, as the level brings
  // its own.
  const composed = { fee: '', feePerByte: '99999' };
  const fee = { selectedFee: 'high', composed } as const;
  expect(prepare('exchange', exchange, fee)).toMatchObject({ selectedFee: 'high', feePerUnit: '' });
});

test('a sale pays the coin, whatever token was kept', () => {
  // The kept fee still names USDT, but only an exchange reads that token. A sale is held against
  // the account's own coin, so USDT20 is refused.
  const sale = { orderId: 'o', cryptoCurrency: 'ETH', cryptoStringAmount: '1', destinationAddress: PROVIDER };
  expect(prepare('sell', sale)).toMatchObject({ outputs: [{ token: null }] });
  expect(prepare('sell', { ...sale, cryptoCurrency: 'USDT20' })).toBe('coin');
});

test('a price with more decimals than the coin is paid in full', () => {
  // The nineteenth decimal is one too many for ETH. It is rounded up, so the provider never gets
  // less than the price.
  const cryptoStringAmount = '0.1234567890123456789';
  const sale = { orderId: 'o', cryptoCurrency: 'ETH', cryptoStringAmount, destinationAddress: PROVIDER };
  expect(prepare('sell', sale)).toMatchObject({ outputs: [{ amount: '0.123456789012345679' }] });
});

test('the coin is wrapped by a token that the account holds', () => {
  // A call of a held token is refused unless its data is exactly the deposit call. The transfer
  // below goes to the same contract and fails for that reason.
  const wrap = { ...swap, send: 'ETH', dexTx: { to: USDT, value: '2', data: '0xd0e30db0' } };
  expect(prepare('exchange', wrap, { token: undefined })).toMatchObject({ outputs: [{ amount: '2' }] });
  const data = call('a9059cbb', 2e6);
  expect(prepare('exchange', { ...wrap, dexTx: { ...wrap.dexTx, data } }, { token: undefined })).toBe('call');
});

test('a wrapped coin is unwrapped by its own token, and no more of it than was typed', () => {
  // The units travel in the data, so the payment itself is of '0'. They must match the typed 2
  // tokens, and the call must go to the contract of the chosen token.
  const unwrap = (units: number, to = USDT) => {
    const data = `0x2e1a7d4d${units.toString(16).padStart(64, '0')}`;
    return prepare('exchange', { ...swap, dexTx: { to, value: '0', data } });
  };
  expect(unwrap(2e6)).toMatchObject({ outputs: [{ address: USDT, amount: '0' }] });
  expect([unwrap(3e6), unwrap(2e6, FAKE)]).toEqual(['call', 'call']);
});

test.each([
  ['0.00213457', '0.00213', true],
  ['0.00213457', '0.00214', false],
  ['0.6', '1', false],
])('of %s, a provider that rounds may take %s: %s', (sendStringAmount, taken, isPaid) => {
  // The rule is tried twice: first with the coin, where the call's value is what is taken, then
  // with a token, where the approved units are.
  const coin = { ...swap, send: 'ETH', sendStringAmount, dexTx: { ...swap.dexTx, value: taken } };
  expect(typeof prepare('exchange', coin, { token: undefined }, sendStringAmount)).toBe(
    isPaid ? 'object' : 'string',
  );
  // A product such as 0.00213 × 1e6 may miss the whole number 2130 by a fraction, and units must
  // be whole to be written into the call.
  const data = call('095ea7b3', Math.round(Number(taken) * 1e6));
  const token = { ...approval, sendStringAmount, dexTx: { ...approval.dexTx, data } };
  expect(typeof prepare('exchange', token, {}, sendStringAmount)).toBe(isPaid ? 'object' : 'string');
});

test('calls take the estimated gas, a swap with a margin', () => {
  // The kept limit of 60000 was for another transaction, so it isn't carried over to a call.
  const values = { outputs: [{ amount: '0', token: null }], feeLimit: '' };
  expect(prepare('exchange', swap)).toMatchObject({ ...values, ethereumAdjustGasLimit: '1.25' });
  // A missing value counts as zero. The margin depends on the status CONFIRM, which an approval
  // doesn't have.
  const plain = { ...approval, dexTx: { ...approval.dexTx, value: undefined } };
  expect(prepare('exchange', plain)).toMatchObject({ ...values, ethereumAdjustGasLimit: undefined });
});

// The checks run in a fixed order: data, fee, coin, amount, address, tag, call. A row must pass
// the earlier ones to reach the refusal it names. In the approval for 9000 tokens the partner's
// own figure agrees with its data, yet what counts is the 2 that are swapped.
test.each<[string, string, TradeData, ComposedTransactionInfo?]>([
  ['no id to remember it by', 'missingData', { ...exchange, orderId: undefined }],
  ["another account's fee", 'missingFee', exchange, { owner: getAccountMark({ descriptor: FAKE }) }],
  ['a fee beyond the limit', 'missingFee', exchange, { composed: { fee: '', feePerByte: '99999' } }],
  ['a fee of nothing', 'missingFee', exchange, { composed: { fee: '', feePerByte: '0' } }],
  ['the coin for the token', 'coin', { ...exchange, send: 'ETH' }],
  ['a token that is not held', 'coin', exchange, { token: PROVIDER }],
  ['a higher amount', 'amount', { ...exchange, sendStringAmount: '20' }],
  ['an amount in hexadecimal', 'amount', { ...exchange, sendStringAmount: '0x2' }],
  ['a short address', 'address', { ...exchange, sendAddress: PROVIDER.slice(0, -2) }],
  ['coins along with a token swap', 'call', { ...swap, dexTx: { ...swap.dexTx, value: '1' } }],
  [
    'a swap that calls a token',
    'call',
    { ...swap, dexTx: { ...approval.dexTx, data: call('a9059cbb', 2e6) } },
  ],
  [
    'a transfer as the approval',
    'call',
    { ...approval, dexTx: { ...approval.dexTx, data: call('a9059cbb', 2e6) } },
  ],
  [
    'an approval for more than is swapped',
    'call',
    { ...approval, approvalStringAmount: '9000', dexTx: { ...approval.dexTx, data: call('095ea7b3', 9e9) } },
  ],
  ['an approval of another token', 'call', { ...approval, dexTx: { ...approval.dexTx, to: FAKE } }],
  ['a revocation that approves', 'call', { ...approval, approvalType: 'ZERO' }],
])('%s is refused', (_, refusal, trade, fee) => expect(prepare('exchange', trade, fee)).toBe(refusal));
