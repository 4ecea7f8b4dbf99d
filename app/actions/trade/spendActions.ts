import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { SellProviderInfo, VoucherQuote } from '../../state/wallet/partnerRecords.ts';
import { completeTrade } from '../../utils/trade/completeTrade.ts';
import { getRefundAddress } from '../../utils/trade/getRefundAddress.ts';
import { selectIsPaid } from '../../utils/trade/tradeSelectors.ts';
import { openDeferredModal } from '../modal/modalActions.ts';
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

const MINUTE = 60_000;
/** So long after its payment, a checkout that comes again is the shop's repetition. */
const REPEATED_FOR = 2 * MINUTE;
/** So long it may be that or a new purchase, which only the user knows: a shop need not number its checkouts. */
const DOUBTED_FOR = 24 * 60 * MINUTE;

/** The checkouts that are being paid. The shop may post one again, and get a second trade for it. */
const underway = new Set<string>();

/** Pays each checkout of the shop until the function that it gives is called. */
export const listenToCheckouts =
  ({ account, provider }: Shop): Thunk<() => void> =>
  (dispatch, getState, { desktop }) => {
    let isListening = true;
    const isBusy = () => !isListening || getState().wallet.coinmarket.isPaying;

    const isPaidWithin = (time: number, checkout: string) =>
      getState().wallet.coinmarket.trades.some(
        (trade) => trade.txid && trade.checkout === checkout && Date.now() - (trade.sentAt ?? 0) < time,
      );

    const pay = async (data: string, checkout: string) => {
      const request = { exchange: provider.name, cryptoCurrency: account.symbol.toUpperCase(), data };
      const answer = await dispatch(getPartner(account)).requestVoucherTrade(request);
      const trade = completeTrade('spend', request, answer);
      if (isBusy()) return;
      if (selectIsPaid(getState(), 'spend', trade)) return dispatch(showTradeError({ id: 'TR_SPEND_PAID' }));
      if (trade.error) dispatch(showTradeError(trade.error));
      if (trade.error || trade.status !== 'SEND_CRYPTO') return;
      desktop?.appFocus();
      if (isPaidWithin(DOUBTED_FOR, checkout)) {
        const isNew = await dispatch(openDeferredModal({ type: 'coinmarket-spend-again' }));
        if (!isNew || isBusy()) return;
      }
      await dispatch(payTrade({ type: 'spend', trade, account, checkout }));
    };

    desktop?.on('spend/message', async ({ origin, data = '' }) => {
      const checkout = bytesToHex(sha256(utf8ToBytes(data)));
      if (!origin || origin !== provider.voucherSiteOrigin || isBusy()) return;
      if (underway.has(checkout) || isPaidWithin(REPEATED_FOR, checkout)) return;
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
