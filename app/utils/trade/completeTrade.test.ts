import { expect, test } from 'vitest';
import { completeQuote, completeTrade } from './completeTrade.ts';

const asked = {
  orderId: 'ours',
  send: 'ETH',
  sendStringAmount: '0.123456789012345678',
  receive: 'BTC',
  receiveStringAmount: '0.0081',
  swapSlippage: '3',
  dexTx: { to: 'the last step' },
};

test("a trade takes over what the partner doesn't repeat, but no step of its own", () => {
  const answer = { status: 'CONFIRM', receiveStringAmount: '0.0080' };
  const { send, sendStringAmount, receive, swapSlippage } = asked;
  const agreed = { send, sendStringAmount, receive, swapSlippage };
  expect(completeTrade('exchange', asked, answer)).toEqual({ ...agreed, ...answer });
});

const small = '0.00213457';

test.each([
  [asked.sendStringAmount, '0.12345679', asked.sendStringAmount],
  [asked.sendStringAmount, '0.12345678901234568', asked.sendStringAmount],
  [asked.sendStringAmount, '0.13', '0.13'],
  [small, '0.00213', small],
  [small, '0.0021346', small],
  [small, '0.0022', '0.0022'],
  [small, '0', '0'],
])('of %s that the partner writes as %s, %s is paid', (typed, written, paid) =>
  expect(
    completeTrade('exchange', { ...asked, sendStringAmount: typed }, { sendStringAmount: written }),
  ).toMatchObject({ sendStringAmount: paid }),
);

test('an offer takes over what it leaves out of the request, but no amount into another currency', () => {
  const request = { wantCrypto: false, fiatCurrency: 'EUR', fiatStringAmount: '20', receiveCurrency: 'BTC' };
  const quote = { receiveStringAmount: '1' };
  expect(completeQuote('buy', request, quote)).toMatchObject({ ...request, ...quote });
  // Which amount was typed is the user's word.
  expect(completeQuote('buy', request, { ...quote, wantCrypto: true }).wantCrypto).toBe(false);
  expect(completeQuote('buy', request, { fiatCurrency: 'USD' }).fiatStringAmount).toBeUndefined();
});

test('a sale for a typed sum is paid at the rate of the trade, however little that has moved', () => {
  const offer = { amountInCrypto: false, cryptoStringAmount: '0.05309' };
  const trade = { cryptoStringAmount: '0.0531' };
  expect(completeTrade('sell', offer, trade)).toMatchObject(trade);
});
