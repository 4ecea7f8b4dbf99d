/*
 * Follows trades through the fates of their payments: taken, doubted, lost, replaced by a rival or
 * failed on the chain. Most tests put a trade with the payment 'old' into the store, dispatch such
 * an action and read the trade back, so they cover the store's reaction and not a single function.
 * The last one reaches the same point through refreshAccount. The partner's methods are mocked,
 * which also shows what the partner was told.
 */
import type { AccountTransaction } from '@orvel/connect';
import { expect, test, vi } from 'vitest';
import { SwapryAPI } from '../../services/SwapryAPI.ts';
import type { CoinmarketTrade } from '../../state/wallet/CoinmarketState.ts';
import type { ExchangeTrade } from '../../state/wallet/partnerRecords.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import type { AppAction } from '../AppAction.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { createTrade, updateTrade } from './tradeActions.ts';

const taken: AppAction = { type: '@send/payment-taken', txid: 'old' };
const doubted: AppAction = { type: '@send/payment-doubted', txid: 'old' };
const failed: AppAction = {
  type: '@transaction/add',
  transactions: [createTransaction({ type: 'failed', txid: 'old' })],
  account: createAccount(),
};
/**
 * The rival is the transaction that took the place of 'old'. Without one, the payment is gone and
 * nothing has replaced it.
 */
const bumped: AppAction = { type: '@send/payment-lost', txid: 'old', rival: 'new' };

// After the title come the action, whether the payment was in doubt before it, the fields expected
// on the trade, and the txids that the partner must have been told by then, in order.
test.each<[string, AppAction, isOpen: true | undefined, Partial<CoinmarketTrade>, told: string[]]>([
  ['its payment was in doubt and has arrived', taken, true, { txid: 'old', isOpen: undefined }, ['old']],
  ['its payment has long been known', taken, undefined, { txid: 'old' }, []],
  ['a bump has taken the place of its payment', bumped, undefined, { txid: 'new' }, ['new']],
  ['the bump is in doubt', { ...bumped, isOpen: true }, undefined, { txid: 'new', isOpen: true }, []],
  [
    'nobody has its payment',
    { ...bumped, rival: undefined },
    true,
    { txid: undefined, isOpen: undefined },
    [],
  ],
  ['its payment has failed on the chain', failed, undefined, { txid: undefined, isUnpaid: true }, []],
  ['its payment may still be replaced', doubted, undefined, { txid: 'old', isOpen: true }, []],
])('when %s, the trade and its partner know', (_, action, isOpen, changed, told) => {
  const account = createAccount();
  const partner = new SwapryAPI();
  const confirm = vi.spyOn(partner, 'doSellConfirm').mockResolvedValue({});
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, getState } = createTestStore({}, { state, services: { partner } });
  const sale = createTrade([], 'sell', { orderId: 'o', status: 'SEND_CRYPTO', txid: 'old' }, account);
  // A payment in doubt is one that the partner still has to hear of. So 'taken' reports 'old' in
  // the first row, where isOpen is true, and reports nothing in the second, where the confirmation
  // isn't needed.
  dispatch(updateTrade({ ...sale, txid: 'old', isOpen, needsConfirmation: !!isOpen }));
  dispatch(action);
  const [trade] = getState().wallet.coinmarket.trades;
  // The txid stands both on the trade and in its data, and the two have to change together.
  expect(trade).toMatchObject({ ...changed, data: { txid: changed.txid } });
  // The whole list of calls is compared, so a second report of the same payment would fail as
  // well.
  expect(confirm.mock.calls.map(([{ txid }]) => txid)).toEqual(told);
});

const arrived: AppAction = {
  type: '@transaction/add',
  transactions: [createTransaction({ type: 'sent', txid: 'old' })],
  account: createAccount(),
};

// The second column is what happened to the swap between the loss of its payment and the action,
// and the last is the payment it must end up with.
test.each<[string, since: Partial<ExchangeTrade> | undefined, AppAction, txid: string | undefined]>([
  ['arrives all the same is paid', undefined, arrived, 'old'],
  ['arrives once the partner knows stays successful', { status: 'SUCCESS' }, arrived, 'old'],
  [
    'arrives beside the one that was made since stays with that',
    { receiveTxHash: 'new', status: 'CONFIRMING' },
    arrived,
    'new',
  ],
  ['is replaced all the same is paid by that', undefined, bumped, 'new'],
  ['fails on the chain can still be paid', undefined, failed, undefined],
])('a swap whose lost payment %s', (_, since, action, txid) => {
  const account = createAccount();
  const state = createState({ wallet: { accounts: [account] } });
  const partner = new SwapryAPI();
  vi.spyOn(partner, 'doExchangeTrade').mockResolvedValue({});
  const { dispatch, getState } = createTestStore({}, { state, services: { partner } });
  // A swap keeps its payment in receiveTxHash, where a sale has txid. The trade's own txid is set
  // beside it.
  const data = { orderId: 'o', isDex: true, status: 'CONFIRMING', receiveTxHash: 'old' };
  const swap = { ...createTrade([], 'exchange', data, account), txid: 'old' };
  const getTrade = () => getState().wallet.coinmarket.trades[0]!;
  dispatch(updateTrade(swap));
  dispatch({ type: '@send/payment-lost', txid: 'old' });
  // The loss makes the swap payable again. Its txid is gone from the trade, yet the actions below
  // name only 'old' and must still find it.
  expect(getTrade()).toMatchObject({ txid: undefined, data: { status: 'CONFIRM' } });
  const { data: unpaid } = getTrade();
  // The trade's txid follows the given receiveTxHash. In the row with 'SUCCESS' there is none, so
  // the trade has no payment until 'old' arrives; in the next row it is already 'new', which the
  // late arrival must not displace.
  if (since)
    dispatch(updateTrade({ ...getTrade(), txid: since.receiveTxHash, data: { ...unpaid, ...since } }));
  dispatch(action);
  // A status that was set in between has to survive. Otherwise a swap with a payment is
  // 'CONFIRMING', and one whose payment failed stays at 'CONFIRM'.
  const status = since?.status ?? (txid ? 'CONFIRMING' : 'CONFIRM');
  expect(getTrade()).toMatchObject({ txid, data: { status, receiveTxHash: txid } });
});

// Each row gives the fields of a paid order, which serve twice: as the start, and as what the late
// arrival has to restore.
test.each([
  ['sell', { status: 'PENDING', txid: 'old' }],
  ['exchange', { status: 'CONFIRMING', receiveTxHash: 'old' }],
] as const)(
  'a %s order that has run out without its lost payment goes on once that arrives',
  (type, paid) => {
    const account = createAccount();
    const partner = new SwapryAPI();
    vi.spyOn(partner, 'doSellConfirm').mockResolvedValue({});
    const state = createState({ wallet: { accounts: [account] } });
    const { dispatch, getState } = createTestStore({}, { state, services: { partner } });
    const getTrade = () => getState().wallet.coinmarket.trades[0]!;
    dispatch(updateTrade({ ...createTrade([], type, { orderId: 'o', ...paid }, account), txid: 'old' }));
    dispatch({ type: '@send/payment-lost', txid: 'old' });
    // The order runs out while it has no payment. This 'ERROR' must not be final, since the
    // arrival below brings the paid status back.
    dispatch(updateTrade({ ...getTrade(), data: { ...getTrade().data, status: 'ERROR' } }));
    dispatch(arrived);
    expect(getTrade()).toMatchObject({ txid: 'old', data: paid });
  },
);

test('a trade whose payment was in doubt, and has failed in its block, can be paid', async () => {
  const ethereumSpecific = { status: -1, nonce: 5, gasLimit: 21_000 };
  const sent = createTransaction({ type: 'sent', txid: 'old', ethereumSpecific }) as AccountTransaction;
  // The account still lists the payment as a recent one, without a block, when the refresh begins.
  const recent = [{ tx: sent, hex: '00', sentAt: Date.now() }];
  const account = createAccount({ symbol: 'eth', networkType: 'ethereum', recent });
  // The same transaction as the chain gives it now: txid 'old' and nonce 5 stay, while the block
  // height and the status 0 tell that it was mined and failed.
  const failed = { ...sent, blockHeight: 5, ethereumSpecific: { ...ethereumSpecific, status: 0 } };
  const { descriptor, balance, availableBalance } = account;
  const history = { total: 1, unconfirmed: 0, transactions: [failed] };
  const answer = { descriptor, balance, availableBalance, empty: false, history };
  const state = createState({ wallet: { accounts: [account] } });
  const { dispatch, getState } = createTestStore({ getAccountInfo: () => success(answer) }, { state });
  const sale = createTrade([], 'sell', { orderId: 'o', status: 'SEND_CRYPTO', txid: 'old' }, account);
  dispatch(updateTrade({ ...sale, txid: 'old', isOpen: true }));
  // No payment action is dispatched by hand here. The refresh has to notice the failure from the
  // account's history and pass it on to the trade.
  await dispatch(refreshAccount(account));
  const [trade] = getState().wallet.coinmarket.trades;
  // The doubt ends together with the payment: isOpen is cleared, and isUnpaid marks that the sale
  // can be paid again.
  expect(trade).toMatchObject({ txid: undefined, isOpen: undefined, isUnpaid: true });
});
