/*
 * Checks which label the history shows for an exchange order, given its status, its txid and
 * whether its payment came to nothing.
 */
import { expect, test } from 'vitest';
import type { CoinmarketTrade } from '../../state/wallet/CoinmarketState.ts';
import { getStatusLabel } from './tradeStatus.ts';

test.each<[Partial<CoinmarketTrade>, string]>([
  [{ data: { status: 'CONFIRM' } }, 'TR_TRADE_STATUS_UNPAID'],
  [{ data: { status: 'APPROVAL_REQ', isDex: true } }, 'TR_TRADE_STATUS_UNPAID'],
  [{ data: { status: 'CONFIRM' }, txid: 't' }, 'TR_EXCHANGE_STATUS_CONFIRMING'],
  [{ data: { status: 'LOADING' } }, 'TR_EXCHANGE_STATUS_CONFIRMING'],
  [{ data: { status: 'LOADING' }, isUnpaid: true }, 'TR_TRADE_STATUS_UNPAID'],
])('the history says of the order %j: %s', (order, label) => {
  // The fee is empty but must be there: getStatusView returns the plain view for an order without
  // one.
  const trade = { tradeType: 'exchange', fee: {}, ...order } as CoinmarketTrade;
  expect(getStatusLabel(trade)).toMatchObject({ label });
});
