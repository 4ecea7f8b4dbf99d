/*
 * Checks that an exchange order stays one record, with the right way on, when the partner answers
 * that it isn't ready yet. A store with the usual actions runs over a client whose
 * `doExchangeTrade` is mocked. The order goes through `resumeOrder` and then through `keepOrder`,
 * and the same expectations hold after both.
 */
import { expect, test, vi } from 'vitest';
import { SwapryAPI } from '../../services/SwapryAPI.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { getStatusView } from '../../utils/trade/tradeStatus.ts';
import { keepOrder, resumeOrder } from './openOrders.ts';
import { createTrade, updateTrade } from './tradeActions.ts';

test.each([
  ['keeps its way to the payment', undefined, 'TR_EXCHANGE_GO_TO_PAYMENT'],
  ['stays paid if it was paid meanwhile', 't', undefined],
])("an unpaid order that the partner isn't ready for %s", async (_, txid, resume) => {
  const account = createAccount({ symbol: 'eth', networkType: 'ethereum' });
  const partner = new SwapryAPI();
  const state = createState({ wallet: { accounts: [account], selectedAccount: { account } } });
  const { dispatch, getState } = createTestStore({}, { state, services: { partner } });
  const data = { orderId: 'o', exchange: 'driftline', send: 'ETH', receive: 'BTC', status: 'CONFIRM' };
  const amounts = { sendStringAmount: '1', receiveStringAmount: '20', receiveAddress: '0x1' };
  const order = {
    ...createTrade([], 'exchange', { ...data, ...amounts }, account),
    fee: {},
    isUnpaid: true as const,
  };
  dispatch(updateTrade(order));
  // In the second row the payment is stored while the partner's answer is on its way.
  // `resumeOrder` still holds the unpaid `order` from before, and must not write that over the
  // newer record with its `txid`.
  vi.spyOn(partner, 'doExchangeTrade').mockImplementation(async ({ trade }) => {
    if (txid) dispatch(updateTrade({ ...order, txid, isUnpaid: undefined }));
    return { ...trade, status: 'LOADING' };
  });
  await dispatch(resumeOrder(account, order));
  const expectKept = () => {
    const [kept, ...others] = getState().wallet.coinmarket.trades;
    expect(others).toEqual([]);
    expect(kept?.txid).toBe(txid);
    expect(getStatusView(kept!)).toMatchObject({ title: 'TR_EXCHANGE_DETAIL_SENDING_TITLE' });
    expect(getStatusView(kept!).resume).toBe(resume);
  };
  expectKept();
  // The same from the offers page, where the next step of a swap is asked for.
  dispatch(keepOrder(account, { ...order.data, status: 'LOADING' }));
  expectKept();
});
