import type { CoinmarketTrade, FlowType } from '../../state/wallet/CoinmarketState.ts';
import type { TradeWatchResult } from '../../state/wallet/partnerRecords.ts';
import { ERROR_RESPONSE, INVALID_RESPONSE, NO_RESPONSE } from '../../tables/PARTNER_ERRORS.ts';
import { TRADE_FLOWS } from '../../tables/TRADE_FLOWS.ts';
import { isExpired } from '../../utils/send/isExpired.ts';
import { mayBeForgotten } from '../../utils/send/mayBeForgotten.ts';
import { isFinalStatus, isWatched, selectTrade } from '../../utils/trade/tradeSelectors.ts';
import { lookUpTransaction } from '../account/lookUpTransaction.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';
import { reportSwap } from './exchangeActions.ts';
import { removeDraft } from './formDraftActions.ts';
import { getPartner } from './getPartner.ts';
import { updateTrade } from './tradeActions.ts';

/** A swap that was sent doesn't go back to these, though the partner may not have heard of it yet. */
const BEFORE_SWAP = ['APPROVAL_REQ', 'APPROVAL_PENDING', 'CONFIRM'];

const getQuestions = perStore(() => ({
  count: 0,
  /** By trade, the newest question whose answer has counted. Its pages come and go while answers are on their way. */
  newest: new Map<string, number>(),
}));
/** The trades of whose payment the partner is being told. */
const getConfirming = perStore(() => new Set<string>());

const applyStatus =
  (key: string, request: number, { status, error }: TradeWatchResult): Thunk =>
  (dispatch, getState) => {
    const trade = selectTrade(getState(), key);
    const { newest } = getQuestions(getState);
    if (!status || !trade || !isWatched(trade) || request < (newest.get(key) ?? 0)) return;
    newest.set(key, request);
    if (status === trade.data.status || (trade.data.receiveTxHash && BEFORE_SWAP.includes(status))) return;
    dispatch(updateTrade({ ...trade, data: { ...trade.data, status, error } }));

    const type = trade.tradeType as FlowType;
    if (!isFinalStatus(type, status)) return;
    for (const account of getState().wallet.accounts)
      if (account.descriptor === trade.account.descriptor) dispatch(removeDraft(type, account.key));
  };

const report =
  ({ tradeType, data, account }: CoinmarketTrade): Thunk<Promise<TradeWatchResult>> =>
  async (dispatch) => {
    if (tradeType === 'exchange') return { error: await dispatch(reportSwap(account, data)) };
    const partner = dispatch(getPartner(account));
    if (tradeType === 'spend') return { error: (await partner.confirmVoucherTrade(data)).error };
    const answer = await partner.doSellConfirm(data);
    return answer.error || (answer.status && answer.orderId === data.orderId)
      ? answer
      : { error: ERROR_RESPONSE };
  };

/** In milliseconds, after which a voucher that isn't known to the partner never will be. It has no status to say so. */
const VOUCHER_OPEN_FOR = 30 * 24 * 3_600_000;

const isClosed = ({ tradeType, data, sentAt = 0 }: CoinmarketTrade) =>
  tradeType === 'spend' ? Date.now() - sentAt > VOUCHER_OPEN_FOR : isFinalStatus(tradeType, data.status);

/** Whether only the client speaks, since the partner is away or out of order. */
const isUnheard = (error: string) =>
  error === NO_RESPONSE || error === INVALID_RESPONSE || error.startsWith('Request rejected');

/**
 * Tells the partner of a payment, unless it knows. Of a trade that is closed it has to hear only once, whatever it says.
 * Gives what went wrong.
 */
export const confirmPayment =
  (key: string): Thunk<Promise<string | undefined>> =>
  async (dispatch, getState) => {
    const trade = selectTrade(getState(), key);
    const confirming = getConfirming(getState);
    if (!trade?.needsConfirmation || !trade.txid || trade.isOpen || confirming.has(key)) return undefined;
    const request = ++getQuestions(getState).count;
    confirming.add(key);
    const answer = await dispatch(report(trade));
    confirming.delete(key);
    const now = selectTrade(getState(), key);
    const isHeard = !answer.error || (now && isClosed(now) && !isUnheard(answer.error));
    // Another payment may have taken the place of the one that the partner has heard of.
    if (isHeard && now?.txid === trade.txid)
      dispatch({ ...updateTrade({ ...now!, needsConfirmation: false }), date: now!.date });
    if (!answer.error) dispatch(applyStatus(key, request, answer));
    return answer.error;
  };

/** Of a payment in doubt whose wallet has forgotten it since, only the trade's own record is left. */
const followOpenPayment =
  (trade: CoinmarketTrade): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const { account, txid, sequence, sentAt = 0 } = trade;
    if (!txid) return;
    const isRemembered = getState().wallet.accounts.some(({ recent }) =>
      recent?.some(({ tx, removes }) => tx.txid === txid || removes?.includes(txid)),
    );
    if (isRemembered) return;
    const state = await dispatch(lookUpTransaction(account.symbol, txid));
    if (state === 'found' || state === 'pending') dispatch({ type: '@send/payment-taken', txid });
    if ((state !== 'unknown' && state !== 'failed') || !isExpired({ sentAt })) return;
    if (state === 'unknown' && sequence) {
      const { symbol: coin, descriptor } = account;
      const answer = await connect.getAccountInfo({ coin, descriptor, details: 'txs' });
      if (!answer.success || mayBeForgotten({ sequence, sentAt }, answer.payload)) return;
    }
    dispatch({ type: '@send/payment-lost', txid });
  };

/** Tells the partner again of each payment that it has missed, also of those that nobody has followed since. */
export const confirmPayments = (): Thunk => (dispatch, getState) => {
  const confirm = async (trade: CoinmarketTrade) => {
    if (trade.isOpen) await dispatch(followOpenPayment(trade));
    await dispatch(confirmPayment(trade.key));
  };
  for (const trade of getState().wallet.coinmarket.trades) void confirm(trade);
};

/** Asks the partner once how a trade stands, with the key of the account that made it. */
export const watchTrade =
  (key: string, counter: number): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const trade = selectTrade(getState(), key);
    if (!trade) return;
    if (trade.isOpen) await dispatch(followOpenPayment(trade));
    const confirmed = dispatch(confirmPayment(key));
    if (!isWatched(trade)) return void (await confirmed);
    const request = ++getQuestions(getState).count;
    const { watch } = TRADE_FLOWS[trade.tradeType as FlowType].endpoints;
    dispatch(
      applyStatus(key, request, await dispatch(getPartner(trade.account))[watch](trade.data, counter)),
    );
    await confirmed;
  };
