import type { ErrorText } from '../../state/NotificationEntry.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { ExchangeTrade, TradeWatchResult } from '../../state/wallet/partnerRecords.ts';
import { ERROR_RESPONSE } from '../../tables/PARTNER_ERRORS.ts';
import { DEFAULT_SLIPPAGE } from '../../tables/TRADE_FLOWS.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { completeTrade } from '../../utils/trade/completeTrade.ts';
import { findPendingApproval } from '../../utils/trade/findPendingApproval.ts';
import { getRefundAddress } from '../../utils/trade/getRefundAddress.ts';
import { isAgreedTrade } from '../../utils/trade/isAgreedTrade.ts';
import { findTrade, selectProvider } from '../../utils/trade/tradeSelectors.ts';
import { findTxById, isTxPending } from '../../utils/transaction/txStatus.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';
import { getPartner } from './getPartner.ts';
import { showTradeError, updateTrade } from './tradeActions.ts';

/**
 * Opens an exchange, or takes a swap to its next step. It gives the partner's record, which replaces ours, or
 * nothing when there is none to go on with.
 */
export const confirmTrade =
  (account: Account, quote: ExchangeTrade): Thunk<Promise<ExchangeTrade | undefined>> =>
  async (dispatch, getState) => {
    const fail = (error: ErrorText) => void dispatch(showTradeError(error));
    const { receiveAddress = '', extraField, isDex, approvalType, approvalSendTxHash } = quote;
    const refundAddress = getRefundAddress(account);
    if (!refundAddress) return fail({ id: 'TR_TRADE_NO_REFUND_ADDRESS' });

    const trade = isDex ? { fromAddress: refundAddress, swapSlippage: DEFAULT_SLIPPAGE, ...quote } : quote;
    const request = { trade, receiveAddress, refundAddress, extraField };
    const answer = await dispatch(getPartner(account)).doExchangeTrade(request);
    if (answer.error || !answer.status || !answer.orderId || answer.status === 'ERROR') {
      return fail(answer.error || ERROR_RESPONSE);
    }
    const isFixed = !isDex && selectProvider(getState(), 'exchange', quote.exchange)?.isFixedRate;
    const agreed = completeTrade('exchange', trade, answer);
    if (!isAgreedTrade('exchange', trade, agreed, isFixed)) return fail({ id: 'TR_TRADE_OFFER_CHANGED' });

    // The partner's record may keep the approval of an earlier step; the user's choice counts.
    const next = { ...agreed, receiveAddress, extraField, approvalType, approvalSendTxHash };
    // An order that was kept may go on under another number. It stays one trade, which is paid once.
    const kept = findTrade(getState().wallet.coinmarket.trades, 'exchange', quote);
    if (kept && !kept.txid && next.orderId !== quote.orderId) dispatch(updateTrade({ ...kept, data: next }));
    if (next.status !== 'APPROVAL_REQ') return next;
    // The partner may not know yet of an approval that was sent, also for an order that the user has left.
    const { transactions, blockchain, coinmarket } = getState().wallet;
    const pending = findPendingApproval(
      getAccountTransactions(transactions.transactions, account),
      blockchain[account.symbol]!.blockHeight,
      next.dexTx,
    );
    // A swap that was sent has used its approval up.
    const isUsed = coinmarket.trades.some(
      ({ data }) => data.receiveTxHash && data.approvalSendTxHash === pending,
    );
    return pending && !isUsed ? { ...next, status: 'APPROVAL_PENDING', approvalSendTxHash: pending } : next;
  };

/**
 * Tells the partner of an approval or a swap that was sent. It is judged no more, whatever the price is by now.
 *
 * @returns what went wrong
 */
export const reportSwap =
  (account: { descriptor: string }, sent: ExchangeTrade): Thunk<Promise<string | undefined>> =>
  async (dispatch) => {
    const { receiveAddress = '', extraField, fromAddress: refundAddress = account.descriptor } = sent;
    const request = { trade: sent, receiveAddress, refundAddress, extraField };
    return (await dispatch(getPartner(account)).doExchangeTrade(request)).error;
  };

/** The approvals of which the partner knows. */
const getTold = perStore(() => new Set<string>());

/** Asks how an approval stands, of which the partner is told first. */
export const watchApproval =
  (account: Account, trade: ExchangeTrade, counter: number): Thunk<Promise<TradeWatchResult>> =>
  async (dispatch, getState) => {
    const { recent } = getState().wallet.accounts.find(({ key }) => key === account.key) ?? account;
    const sent = recent?.find(({ tx }) => tx.txid === trade.approvalSendTxHash);
    if (sent && !sent.isTaken) return {};
    const told = getTold(getState);
    const approval = `${trade.orderId} ${trade.approvalSendTxHash}`;
    if (!told.has(approval) && !(await dispatch(reportSwap(account, trade)))) told.add(approval);
    const answer = await dispatch(getPartner(account)).watchExchangeTrade(trade, counter);
    // The partner may repeat what was true before a revocation. A swap behind it would fail, and cost its fee; once the
    // revocation is mined, the estimate of the swap's gas fails first.
    const transactions = getAccountTransactions(getState().wallet.transactions.transactions, account);
    const isRevoking =
      trade.approvalType === 'ZERO' && isTxPending(findTxById(trade.approvalSendTxHash ?? '', transactions));
    return isRevoking && answer.status === 'CONFIRM' ? {} : answer;
  };
