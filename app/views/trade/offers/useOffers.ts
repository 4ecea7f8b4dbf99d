/*
 * Keeps the offers for one request, refetches them on a timer, and leads from an offer through its
 * terms to the next step. The first lists come from the store, or from a fetch after a redirect;
 * later answers go to local state and restart the countdown. A selected quote pauses the timer.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { fetchQuotes } from '../../../actions/trade/quoteActions.ts';
import { confirmTerms, openTradeDetail, setIsFromRedirect } from '../../../actions/trade/tradeActions.ts';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { FlowType } from '../../../state/wallet/CoinmarketState.ts';
import type { QuoteRequest, TradeData } from '../../../state/wallet/partnerRecords.ts';
import { getAccountParams } from '../../../utils/trade/tradeAssets.ts';
import { findTrade, selectAccountTrades, selectQuoteLists } from '../../../utils/trade/tradeSelectors.ts';
import { useBusy } from '../useBusy.ts';
import { useCoinmarketTimer } from './useCoinmarketTimer.ts';

export interface OffersProps<Request extends QuoteRequest = QuoteRequest> {
  account: Account;
  request: Request;
}

export type Offers = ReturnType<typeof useOffers>;

/** The offers for a request, kept fresh until one is taken. */
export const useOffers = (type: FlowType, { account, request }: OffersProps, order?: TradeData) => {
  const actions = useActions({ fetchQuotes, confirmTerms, openTradeDetail, setIsFromRedirect });
  const isFromRedirect = useSelector(
    ({ wallet }) => type !== 'exchange' && wallet.coinmarket[type].isFromRedirect,
  );
  const stored = useSelector((state) => selectQuoteLists(state, type));
  const trades = useSelector(selectAccountTrades);
  // The store is read for the first render only; later changes of the stored quotes don't reach
  // `lists`.
  const [lists, setLists] = useState(isFromRedirect ? ('loading' as const) : stored);
  const [selectedQuote, setSelectedQuote] = useState(order);
  const [callInProgress, call] = useBusy();
  // Numbers the requests so that only the latest answer counts. If request 2 starts before request
  // 1 is answered, the first answer finds 1 !== 2 and is dropped, which leaves the lists and the
  // timer to the second.
  const requests = useRef(0);

  const getQuotes = async () => {
    const number = ++requests.current;
    // `timer` is declared further down, which works because this function runs only after the
    // render has set it.
    timer.loading();
    const answer = await actions.fetchQuotes(type, account, request);
    if (number !== requests.current) return;
    // Nobody offers anything any more; what is shown may still be taken.
    const isEmpty = answer?.every((list) => !list.length);
    // An undefined answer doesn't count as empty: it replaces the lists, and the timer goes on.
    setLists((old) => (isEmpty && Array.isArray(old) ? old : answer));
    if (isEmpty) timer.stop();
    else timer.reset();
  };
  const timer = useCoinmarketTimer(() => void getQuotes(), !!selectedQuote);

  const resume = useEffectEvent(() => {
    // Once the flag is false the effect runs again and does nothing, so one return leads to one
    // fetch from here.
    if (type !== 'exchange') actions.setIsFromRedirect(type, false);
    void getQuotes();
  });
  useEffect(() => {
    if (isFromRedirect) resume();
  }, [isFromRedirect]);

  /** Asks for the terms, and then goes on. An offer that is paid already leads to its trade. */
  const takeOffer = async (quote: TradeData, onAgreed: () => unknown = () => setSelectedQuote(quote)) => {
    // A known trade without a `txid` is handled like a new offer, and its terms are asked for
    // again.
    const known = findTrade(trades, type, quote);
    if (known?.txid) await actions.openTradeDetail(type, known.key, getAccountParams(account));
    else if (await actions.confirmTerms(type, quote)) await call(async () => onAgreed());
  };

  return {
    type,
    account,
    request,
    lists,
    timer,
    getQuotes,
    takeOffer,
    selectedQuote,
    setSelectedQuote,
    callInProgress,
    call,
  };
};
