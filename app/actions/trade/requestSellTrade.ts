/*
 * Sends the chosen sell quote to the partner and sorts the answer. An answer that wants a login or
 * a site action leads to the provider's form, a payable one is merged with the quote and given
 * back, and the rest ends in an error toast. Callers get a value only for the payable sale.
 */
import type { Account } from '../../state/wallet/Account.ts';
import type { SellFiatTrade, SellQuoteRequest } from '../../state/wallet/partnerRecords.ts';
import { INVALID_RESPONSE } from '../../tables/PARTNER_ERRORS.ts';
import { completeTrade } from '../../utils/trade/completeTrade.ts';
import { isAgreedTrade } from '../../utils/trade/isAgreedTrade.ts';
import { isFinalStatus } from '../../utils/trade/tradeSelectors.ts';
import type { Thunk } from '../Thunk.ts';
import { getPartner } from './getPartner.ts';
import { getReturnLink, submitRequestForm } from './providerPages.ts';
import { rememberPage, showTradeError } from './tradeActions.ts';

/** Gives the sale that waits for its payment; or opens the provider's page, when that wants something first. */
export const requestSellTrade =
  (
    account: Account,
    request: SellQuoteRequest,
    quote: SellFiatTrade,
  ): Thunk<Promise<SellFiatTrade | undefined>> =>
  async (dispatch, getState) => {
    // Taken before the first await, so that it holds the page from which the request began.
    const isStillHere = dispatch(rememberPage(account));
    const fee = getState().wallet.coinmarket.composedTransactionInfo;
    const returnUrl = await dispatch(getReturnLink(account, { kind: 'sell-offers', request, fee }));
    if (!returnUrl) return undefined;

    const { trade, tradeForm, error } = await dispatch(getPartner(account)).doSellTrade({
      trade: quote,
      returnUrl,
    });
    // The user may have left during the request; then neither a page nor a toast may follow.
    if (!isStillHere()) return undefined;
    const needsPage = trade?.status === 'LOGIN_REQUEST' || trade?.status === 'SITE_ACTION_REQUEST';
    if (trade && !trade.error) {
      if (needsPage && tradeForm?.form)
        return void (await dispatch(submitRequestForm(tradeForm.form, returnUrl)));
      // Without a bank account, or in a final status, even an answer free of errors falls through
      // to the error below.
      if (!needsPage && quote.bankAccount && !isFinalStatus('sell', trade.status)) {
        const sale = completeTrade('sell', quote, trade);
        if (isAgreedTrade('sell', quote, sale)) return sale;
        return void dispatch(showTradeError({ id: 'TR_TRADE_OFFER_CHANGED' }));
      }
    }
    return void dispatch(showTradeError(trade?.error || error || INVALID_RESPONSE));
  };
