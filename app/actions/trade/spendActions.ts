import type { Account } from '../../state/wallet/Account.ts';
import type { SellProviderInfo, TradeData, VoucherQuote } from '../../state/wallet/partnerRecords.ts';
import { completeTrade } from '../../utils/trade/completeTrade.ts';
import { getRefundAddress } from '../../utils/trade/getRefundAddress.ts';
import { selectIsPaid } from '../../utils/trade/tradeSelectors.ts';
import type { Thunk } from '../Thunk.ts';
import { getPartner } from './getPartner.ts';
import { payTrade } from './payTrade.ts';
import { getReceiverLink, openInBrowser } from './providerPages.ts';
import { setShowLeaveModal, showTradeError } from './tradeActions.ts';

interface Shop {
  account: Account;
  provider: SellProviderInfo;
}

/** Nothing when the request failed. */
export const getVoucherQuotes =
  (account: Account): Thunk<Promise<VoucherQuote[] | undefined>> =>
  (dispatch, getState) => {
    const { orvel, wallet } = getState();
    return dispatch(getPartner(account)).getVoucherQuotes({
      country: wallet.coinmarket.sell.sellInfo?.sellList.country,
      cryptoCurrency: account.symbol.toUpperCase(),
      language: orvel.settings.language,
      refundAddress: getRefundAddress(account),
    });
  };

/** Opens the shop in the receiver's page, which passes its messages on. */
export const openVoucherShop =
  (account: Account, voucherSiteUrl: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    const handleMessageEndpoint = await dispatch(getReceiverLink('/spend-handle-message'));
    const url =
      handleMessageEndpoint &&
      (await dispatch(
        getReceiverLink('/spend-iframe', Object.entries({ voucherSiteUrl, handleMessageEndpoint })),
      ));
    if (!url) return;
    dispatch(setShowLeaveModal(true, account));
    openInBrowser(url);
  };

/** What the shop has posted, with the trade that is made of it. It may post a checkout again, and get a second trade. */
const checkouts = new Map<string, TradeData | 'new'>();

/** Pays each checkout of the shop until the function that it gives is called. */
export const listenToCheckouts =
  ({ account, provider }: Shop): Thunk<() => void> =>
  (dispatch, getState, { desktop }) => {
    let isListening = true;
    const isBusy = () => !isListening || getState().wallet.coinmarket.isPaying;

    const isTaken = (data: string) => {
      const trade = checkouts.get(data);
      return trade === 'new' || (!!trade && selectIsPaid(getState(), 'spend', trade));
    };

    /** Gives the trade, if that is paid. */
    const pay = async (data: string) => {
      const request = { exchange: provider.name, cryptoCurrency: account.symbol.toUpperCase(), data };
      const answer = await dispatch(getPartner(account)).requestVoucherTrade(request);
      const trade = completeTrade('spend', request, answer);
      if (selectIsPaid(getState(), 'spend', trade)) return trade;
      if (isBusy()) return undefined;
      if (trade.error) dispatch(showTradeError(trade.error));
      if (trade.error || trade.status !== 'SEND_CRYPTO') return undefined;
      desktop?.appFocus();
      return dispatch(payTrade({ type: 'spend', trade, account }));
    };

    desktop?.on('spend/message', async ({ origin, data = '' }) => {
      if (!origin || origin !== provider.voucherSiteOrigin || isBusy() || isTaken(data)) return;
      const { spendWallet = account.deviceState } = getState().wallet.coinmarket.sell;
      if (spendWallet !== account.deviceState) {
        desktop.appFocus();
        return dispatch(showTradeError({ id: 'TR_TRADE_OTHER_WALLET' }));
      }
      checkouts.set(data, 'new');
      let paid: TradeData | undefined;
      try {
        paid = await pay(data);
      } finally {
        if (paid) checkouts.set(data, paid);
        else checkouts.delete(data);
      }
    });
    return () => {
      isListening = false;
      desktop?.removeAllListeners('spend/message');
    };
  };
