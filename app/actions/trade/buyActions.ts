import type { AppState } from '../../state/AppState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { CoinmarketTrade } from '../../state/wallet/CoinmarketState.ts';
import type { BuyQuoteRequest, BuyTrade } from '../../state/wallet/partnerRecords.ts';
import { INVALID_RESPONSE, NO_RESPONSE } from '../../tables/PARTNER_ERRORS.ts';
import { completeTrade } from '../../utils/trade/completeTrade.ts';
import { isAgreedTrade } from '../../utils/trade/isAgreedTrade.ts';
import { getAccountParams } from '../../utils/trade/tradeAssets.ts';
import type { Thunk } from '../Thunk.ts';
import { getPartner } from './getPartner.ts';
import { getReturnLink, submitRequestForm } from './providerPages.ts';
import { openTradeDetail, rememberPage, saveTrade, showTradeError } from './tradeActions.ts';

/** @param paymentId of the offer, or the key of the purchase that has come of it */
const getBuyDetailRedirectLink = (paymentId = '', account: Account) =>
  getReturnLink(account, { kind: 'detail', paymentId });

/** Opens the login page of a provider that makes its offer only after it. */
export const logInToBuy =
  (account: Account, request: BuyQuoteRequest, quote: BuyTrade): Thunk<Promise<void>> =>
  async (dispatch) => {
    const isStillHere = dispatch(rememberPage(account));
    const returnUrl = await dispatch(getReturnLink(account, { kind: 'offers', request }));
    if (!returnUrl) return;
    const { trade, tradeForm, error } = await dispatch(getPartner(account)).doBuyTrade({
      trade: quote,
      returnUrl,
    });
    if (!isStillHere()) return;
    if (trade?.status === 'LOGIN_REQUEST' && tradeForm?.form)
      await dispatch(submitRequestForm(tradeForm.form, returnUrl));
    else dispatch(showTradeError(trade?.error || error || INVALID_RESPONSE));
  };

/** An offer that is taken a second time gets an id of its own, by which its provider's page leads back to it. */
const nameAnew = ({ wallet }: AppState, quote: BuyTrade): BuyTrade => {
  const isUsed = wallet.coinmarket.trades.some(({ data }) =>
    [data.paymentId, data.originalPaymentId].includes(quote.paymentId),
  );
  return isUsed ? { ...quote, paymentId: crypto.randomUUID() } : quote;
};

/** Starts the trade for an address that the device has confirmed, and opens the provider's payment page. */
export const goToPayment =
  (account: Account, offer: BuyTrade, receiveAddress: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (getState().wallet.coinmarket.buy.addressVerified !== receiveAddress) return;
    const quote = nameAnew(getState(), offer);
    const isStillHere = dispatch(rememberPage(account));
    const returnUrl = await dispatch(getBuyDetailRedirectLink(quote.paymentId, account));
    if (!returnUrl) return;

    const request = { trade: { ...quote, receiveAddress }, returnUrl };
    const { trade: answer, tradeForm, error } = await dispatch(getPartner(account)).doBuyTrade(request);
    // The provider has forgotten the user, and may not have made a trade. After the login there are new offers.
    const { quotesRequest } = getState().wallet.coinmarket.buy;
    if (answer?.status === 'LOGIN_REQUEST' && !answer.error && quotesRequest) {
      if (isStillHere()) await dispatch(logInToBuy(account, quotesRequest, quote));
      return;
    }
    if (!answer?.paymentId || answer.error)
      return dispatch(showTradeError(answer?.error || error || NO_RESPONSE));
    const ownId = answer.paymentId === quote.paymentId ? undefined : quote.paymentId;
    const stated = { status: 'SUBMITTED', originalPaymentId: ownId, ...answer };
    const trade = completeTrade('buy', request.trade, stated);
    if (!isAgreedTrade('buy', request.trade, trade)) {
      return dispatch(showTradeError({ id: 'TR_TRADE_OFFER_CHANGED' }));
    }

    const key = dispatch(saveTrade('buy', trade, account));
    if (!isStillHere()) return;
    if (tradeForm?.form) await dispatch(submitRequestForm(tradeForm.form, returnUrl));
    await dispatch(openTradeDetail('buy', key, getAccountParams(account)));
  };

/** Opens the payment page of a trade again. */
export const openPaymentGateway =
  (account: Account, { key, data: trade }: CoinmarketTrade): Thunk<Promise<void>> =>
  async (dispatch) => {
    const isStillHere = dispatch(rememberPage(account));
    // Earlier releases have stored numbers as keys.
    const returnUrl = await dispatch(getBuyDetailRedirectLink(String(key), account));
    if (!returnUrl) return;
    const { form, error } = await dispatch(getPartner(account)).getBuyTradeForm({ trade, returnUrl });
    if (!isStillHere()) return;
    if (form) await dispatch(submitRequestForm(form, returnUrl));
    else dispatch(showTradeError(error || INVALID_RESPONSE));
  };
