import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { SellProviderInfo, VoucherQuote } from '../../state/wallet/partnerRecords.ts';
import { completeTrade } from '../../utils/trade/completeTrade.ts';
import { getRefundAddress } from '../../utils/trade/getRefundAddress.ts';
import { selectIsPaid } from '../../utils/trade/tradeSelectors.ts';
import { openDeferredModal } from '../modal/modalActions.ts';
import { perStore } from '../perStore.ts';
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
/** A paid checkout that comes again so soon after its payment, or after it came last, is the shop's repetition. */
const REPEATED_WITHIN = MINUTE;
/** So long it may be that or a new purchase, which only the user knows: a shop need not number its checkouts. */
const DOUBTED_FOR = 24 * 60 * MINUTE;

/** The checkouts that are being paid. The shop may post one again, and get a second trade for it. */
const getUnderway = perStore(() => new Set<string>());
/** When each checkout came last. */
const getLastPosts = perStore(() => new Map<string, number>());

/** Pays each checkout of the shop until the function that it gives is called. */
export const listenToCheckouts =
  ({ account, provider }: Shop): Thunk<() => void> =>
  (dispatch, getState, { desktop }) => {
    const underway = getUnderway(getState);
    const lastPosts = getLastPosts(getState);
    let isListening = true;
    /** The order that is being paid, or was last. */
    let current: string | undefined;
    const isPaying = () => getState().wallet.coinmarket.isPaying;

    const isPaidWithin = (time: number, checkout: string) =>
      getState().wallet.coinmarket.trades.some(
        (trade) => trade.txid && trade.checkout === checkout && Date.now() - (trade.sentAt ?? 0) < time,
      );

    const pay = async (data: string, checkout: string, isNew = false): Promise<void> => {
      const request = { exchange: provider.name, cryptoCurrency: account.symbol.toUpperCase(), data };
      const answer = await dispatch(getPartner(account)).requestVoucherTrade(request);
      const trade = completeTrade('spend', request, answer);
      if (!isListening) return;
      const isEqual = isPaidWithin(DOUBTED_FOR, checkout);
      if (selectIsPaid(getState(), 'spend', trade)) {
        // A shop may also post other messages about an order.
        if (isEqual) dispatch(showTradeError({ id: 'TR_SPEND_PAID' }));
        return;
      }
      if (trade.error && !isPaying()) dispatch(showTradeError(trade.error));
      if (trade.error || trade.status !== 'SEND_CRYPTO' || (isPaying() && trade.paymentId === current))
        return;
      desktop?.appFocus();
      if (isPaying()) return dispatch(showTradeError({ id: 'TR_SPEND_BUSY' }));
      if (isEqual && !isNew) {
        const isAgreed = await dispatch(openDeferredModal({ type: 'coinmarket-spend-again' }));
        // The order may have ended while the question stood.
        return isAgreed ? pay(data, checkout, true) : undefined;
      }
      current = trade.paymentId;
      const isSent = await dispatch(payTrade({ type: 'spend', trade, account, checkout }));
      if (!isSent) lastPosts.delete(checkout);
    };

    desktop?.on('spend/message', async ({ origin, data = '' }) => {
      if (!origin || origin !== provider.voucherSiteOrigin) return;
      const checkout = bytesToHex(sha256(utf8ToBytes(data)));
      const isRepeated = Date.now() - (lastPosts.get(checkout) ?? 0) < REPEATED_WITHIN;
      lastPosts.set(checkout, Date.now());
      if (!isListening || underway.has(checkout) || isPaidWithin(REPEATED_WITHIN, checkout)) return;
      if (isRepeated && (isPaying() || isPaidWithin(DOUBTED_FOR, checkout))) return;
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
