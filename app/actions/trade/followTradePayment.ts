import type { AppState } from '../../state/AppState.ts';
import type { CoinmarketTrade } from '../../state/wallet/CoinmarketState.ts';
import type { TradeData } from '../../state/wallet/partnerRecords.ts';
import { isFinalStatus, needsReport, selectTradeByPayment } from '../../utils/trade/tradeSelectors.ts';
import { findStatus } from '../../utils/trade/tradeStatus.ts';
import { findTxById } from '../../utils/transaction/txStatus.ts';
import type { Thunk } from '../Thunk.ts';
import { tellPartner } from './tellPartner.ts';
import { updateTrade } from './tradeActions.ts';

/** Stores a trade, and tells the partner of its payment once a server has that. */
const changeTrade =
  (trade: CoinmarketTrade): Thunk =>
  (dispatch) => {
    dispatch(updateTrade(trade));
    if (trade.txid && !trade.isOpen) void dispatch(tellPartner(trade.key));
  };

export const confirmTradePayment =
  (txid: string): Thunk =>
  (dispatch, getState) => {
    const trade = selectTradeByPayment(getState(), txid);
    if (trade?.isOpen) dispatch(changeTrade({ ...trade, isOpen: undefined }));
  };

/** A trade whose payment is in doubt stays paid until that is settled. */
export const doubtTradePayment =
  (txid: string): Thunk =>
  (dispatch, getState) => {
    const trade = selectTradeByPayment(getState(), txid);
    if (trade) dispatch(changeTrade({ ...trade, isOpen: true, sentAt: Date.now() }));
  };

/** The partner's record names the payment in a field of each kind of trade. */
const replaceTxid = (data: TradeData, txid: string, next?: string): TradeData =>
  Object.fromEntries(Object.entries(data).map(([name, value]) => [name, value === txid ? next : value]));

const pickChanged = (before: TradeData, after: TradeData): Partial<TradeData> =>
  Object.fromEntries(
    Object.entries(before).filter(([name, value]) => value !== after[name as keyof TradeData]),
  );

/** The trade of a payment that had come to nothing, as it was before. Another one may have paid it since. */
const selectLostTrade = ({ wallet }: AppState, txid: string): CoinmarketTrade | undefined => {
  const trade = wallet.coinmarket.trades.find(({ lost }) => lost?.txid === txid);
  if (!trade?.lost || trade.txid) return undefined;
  const { tradeType, data: now, lost } = trade;
  const data = { ...now, ...lost.data };
  // The partner may have seen it arrive first. An order that has run out without it may go on now, and is asked about.
  const { tone } = findStatus(tradeType, now.status);
  if (tone === 'done' || tone === 'attention') data.status = now.status;
  return { ...trade, txid, data, isUnpaid: undefined, lost: undefined };
};

/** A trade moves on with the transaction that has taken the place of its payment. Without one it can be paid again. */
export const moveTradePayment =
  (txid: string, rival?: string, isOpen?: true): Thunk =>
  (dispatch, getState) => {
    // What has replaced a lost payment may have paid another trade.
    const isFree = rival && !selectTradeByPayment(getState(), rival);
    const trade =
      selectTradeByPayment(getState(), txid) ?? (isFree ? selectLostTrade(getState(), txid) : undefined);
    if (!trade) return;
    const { tradeType, data: before } = trade;
    // An order that has ended isn't paid again, and nobody looks for its payment any more.
    if (!rival && tradeType !== 'spend' && isFinalStatus(tradeType, before.status)) {
      if (trade.isOpen) dispatch(updateTrade({ ...trade, isOpen: undefined, needsConfirmation: false }));
      return;
    }
    const data = replaceTxid(before, txid, rival);
    if (!rival && before.receiveTxHash) data.status = 'CONFIRM';
    const needsConfirmation = !!rival && needsReport(tradeType, data);
    const isUnpaid = rival ? undefined : true;
    const sentAt = rival ? Date.now() : undefined;
    const lost = rival ? undefined : { txid, data: { ...pickChanged(before, data), status: before.status } };
    dispatch(changeTrade({ ...trade, txid: rival, sentAt, data, isOpen, isUnpaid, lost, needsConfirmation }));
  };

const hasFailed = ({ wallet }: AppState, txid: string): boolean =>
  Object.values(wallet.transactions.transactions).some((rows) => findTxById(txid, rows)?.type === 'failed');

/** A payment that had come to nothing has arrived all the same. A server also has those that have failed in their block. */
export const reclaimTradePayment =
  (txid: string): Thunk =>
  (dispatch, getState) => {
    const trade = selectLostTrade(getState(), txid);
    if (!trade || hasFailed(getState(), txid)) return;
    const needsConfirmation = needsReport(trade.tradeType, trade.data);
    dispatch(changeTrade({ ...trade, sentAt: Date.now(), needsConfirmation }));
  };

/** A payment may have failed in its block before its server has answered, and before anybody knew of its trade. */
export const checkTradePayment =
  (txid: string): Thunk =>
  (dispatch, getState) => {
    if (hasFailed(getState(), txid)) dispatch(moveTradePayment(txid));
  };
