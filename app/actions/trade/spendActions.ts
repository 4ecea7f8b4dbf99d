import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { SellProviderInfo, VoucherQuote } from '../../state/wallet/partnerRecords.ts';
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

/** Later the same words are a new purchase: a shop need not number its checkouts. */
const REPEATED_FOR = 24 * 60 * 60 * 1000;

/** The checkouts that are being paid. The shop may post one again, and get a second trade for it. */
const underway = new Set<string>();

/** Pays each checkout of the shop until the function that it gives is called. */
export const listenToCheckouts =
  ({ account, provider }: Shop): Thunk<() => void> =>
  (dispatch, getState, { desktop }) => {
    let isListening = true;
    const isBusy = () => !isListening || getState().wallet.coinmarket.isPaying;

    const isTaken = (checkout: string) =>
      underway.has(checkout) ||
      getState().wallet.coinmarket.trades.some(
        (trade) =>
          trade.txid && trade.checkout === checkout && Date.now() - Date.parse(trade.date) < REPEATED_FOR,
      );

    const pay = async (data: string, checkout: string) => {
      const request = { exchange: provider.name, cryptoCurrency: account.symbol.toUpperCase(), data };
      const answer = await dispatch(getPartner(account)).requestVoucherTrade(request);
      const trade = completeTrade('spend', request, answer);
      if (isBusy() || selectIsPaid(getState(), 'spend', trade)) return;
      if (trade.error) dispatch(showTradeError(trade.error));
      if (trade.error || trade.status !== 'SEND_CRYPTO') return;
      desktop?.appFocus();
      await dispatch(payTrade({ type: 'spend', trade, account, checkout }));
    };

    desktop?.on('spend/message', async ({ origin, data = '' }) => {
      const checkout = bytesToHex(sha256(utf8ToBytes(data)));
      if (!origin || origin !== provider.voucherSiteOrigin || isBusy() || isTaken(checkout)) return;
      const { spendWallet = account.deviceState } = getState().wallet.coinmarket.sell;
      if (spendWallet !== account.deviceState) {
        desktop.appFocus();
        return dispatch(showTradeError({ id: 'TR_TRADE_OTHER_WALLET' }));
      }
      underway.add(checkout);
      await pay(data, checkout).finally(() => underway.delete(checkout));
    });
    return () => {
      isListening = false;
      desktop?.removeAllListeners('spend/message');
    };
  };
