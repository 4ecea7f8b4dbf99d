/*
 * Lays a change over an agreed offer and checks whether the result still counts as the same trade.
 * The first table holds what a partner may do, such as write an account in another way or let the
 * rate fall a little; the second holds what it may not. Both go through isAgreed, which picks the
 * offer by its kind and derives the flow from it.
 */
import { expect, test } from 'vitest';
import type { FlowType } from '../../state/wallet/CoinmarketState.ts';
import type { TradeData } from '../../state/wallet/partnerRecords.ts';
import { isAgreedTrade } from './isAgreedTrade.ts';

const [home, other] = ['CZ65 0800 0000 1920 0014 5399', 'DE89370400440532013000'].map((bankAccount) => ({
  bankAccount,
}));
const exchange = {
  send: 'BTC',
  sendStringAmount: '0.005',
  receive: 'ETH',
  receiveStringAmount: '0.0745',
  receiveAddress: '0xAb',
};
/**
 * The slippage of 0.1 is below the 5 percent that a rate may fall in any case, so the larger
 * counts: at least 0.0745 × 0.95 = 0.070775 must be received, and 0.05 is refused.
 */
const swap = { ...exchange, send: 'USDT20', sendStringAmount: '50', isDex: true, swapSlippage: '0.1' };
const ASKED = {
  sell: {
    cryptoCurrency: 'BTC',
    cryptoStringAmount: '0.01',
    fiatCurrency: 'EUR',
    fiatStringAmount: '200',
    bankAccount: home,
  },
  buy: {
    fiatCurrency: 'EUR',
    fiatStringAmount: '200',
    receiveCurrency: 'BTC',
    receiveStringAmount: '0.01',
    receiveAddress: 'bc1',
  },
  fixed: exchange,
  float: exchange,
  swap,
  small: { ...swap, sendStringAmount: '0.00213457' },
  /** Its approval is mined. */
  opened: { ...swap, status: 'CONFIRM' },
};

const isAgreed = (kind: keyof typeof ASKED, change: TradeData) => {
  const type: FlowType = kind === 'sell' || kind === 'buy' ? kind : 'exchange';
  // These two tell which side the user typed. They are read from the offer, not from the trade, so
  // a row that sets them must change the offer as well.
  const { wantCrypto, amountInCrypto } = change;
  const asked = { ...ASKED[kind], wantCrypto, amountInCrypto };
  // The fixed and the float kind share one offer, so only this flag makes 0.0731 pass for one and
  // 0.0744 fail for the other.
  return isAgreedTrade(type, asked, { ...asked, ...change }, kind === 'fixed');
};

// Where the user typed what they get, the tolerance moves to what they give: 0.01 may rise to
// 0.0105, so 0.0101 passes here while 0.1 is refused below.
test.each<[keyof typeof ASKED, TradeData]>([
  ['sell', { status: 'PENDING', destinationAddress: 'bc1', bankAccount: undefined }],
  ['sell', { fiatStringAmount: '200.50', bankAccount: { bankAccount: 'CZ6508000000192000145399' } }],
  ['sell', { bankAccount: { bankAccount: 'cz65-0800\u00a00000-1920 0014 5399' } }],
  ['sell', { bankAccount: { bankAccount: 'CZ65 **** **** **** **** 5399' } }],
  ['sell', { bankAccount: { bankAccount: '...5399' } }],
  ['sell', { fiatStringAmount: '198.8' }],
  ['sell', { amountInCrypto: false, cryptoStringAmount: '0.0101' }],
  ['buy', { receiveAddress: 'BC1' }],
  ['buy', { receiveStringAmount: '0.0099' }],
  ['buy', { wantCrypto: true, fiatStringAmount: '203' }],
  ['fixed', { sendStringAmount: '0.0050' }],
  ['fixed', { receiveStringAmount: '0.074499' }],
  ['fixed', { receiveStringAmount: '0.074' }],
  ['float', { receiveAddress: 'bitcoincash:0xab' }],
  ['float', { receiveStringAmount: '0.0731' }],
  ['swap', { approvalStringAmount: '50.0', approvalType: 'MINIMAL', swapSlippage: undefined }],
  ['swap', { approvalStringAmount: '0' }],
  ['small', { approvalStringAmount: '0.00213' }],
  ['swap', { status: 'CONFIRM', approvalType: 'INFINITE', approvalStringAmount: '5000000' }],
  ['opened', { status: 'CONFIRM', receiveStringAmount: '0.05' }],
])('%s: %o is what was agreed', (kind, change) => expect(isAgreed(kind, change)).toBe(true));

// An absent bank account passes above, but an empty record or a bare mask is refused, as it leaves
// no digit to compare.
test.each<[keyof typeof ASKED, TradeData]>([
  ['sell', { fiatCurrency: 'CZK' }],
  ['sell', { fiatStringAmount: '20' }],
  ['sell', { cryptoStringAmount: '0.0101' }],
  ['sell', { amountInCrypto: false, cryptoStringAmount: '0.1' }],
  ['sell', { bankAccount: other }],
  ['sell', { bankAccount: {} }],
  ['sell', { bankAccount: { bankAccount: 'CZ65 **** 5398' } }],
  ['sell', { bankAccount: { bankAccount: '****' } }],
  ['buy', { receiveStringAmount: '0.001' }],
  ['buy', { fiatStringAmount: '203' }],
  ['buy', { receiveAddress: 'bc2' }],
  ['fixed', { receiveStringAmount: '0.0744' }],
  ['fixed', { receiveStringAmount: undefined }],
  ['float', { receiveStringAmount: '0.0001' }],
  ['float', { receive: 'ETC' }],
  ['float', { isDex: true }],
  ['swap', { swapSlippage: '50' }],
  ['swap', { approvalStringAmount: '5000000' }],
  ['swap', { approvalType: 'INFINITE' }],
  ['swap', { receiveStringAmount: '0.05' }],
  ['opened', { receiveStringAmount: undefined }],
])('%s: %o is refused', (kind, change) => expect(isAgreed(kind, change)).toBe(false));
