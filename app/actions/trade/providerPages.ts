import type { Account } from '../../state/wallet/Account.ts';
import type { TradeForm } from '../../state/wallet/partnerRecords.ts';
import { getAccountMark } from '../../utils/trade/getAccountMark.ts';
import {
  readReturnPath,
  type TradeReturn,
  type TradeTarget,
  writeReturnPath,
} from '../../utils/trade/returnPath.ts';
import { getAccountParams } from '../../utils/trade/tradeAssets.ts';
import { goto } from '../router/goto.ts';
import type { Thunk } from '../Thunk.ts';
import { saveQuoteRequest } from './quoteActions.ts';
import {
  openTradeDetail,
  saveComposedTransactionInfo,
  setIsFromRedirect,
  showTradeError,
} from './tradeActions.ts';

/** The shell hands every new window to the system's browser. */
export const openInBrowser = (url: string): void =>
  void globalThis.open(url, '_blank', 'noopener,noreferrer');

/** An address of the shell's local receiver with a query. Without a receiver it tells the user so. */
export const getReceiverLink =
  (route: string, query: [name: string, value: string][] = []): Thunk<Promise<string | undefined>> =>
  async (dispatch, _getState, { desktop }) => {
    const address = await desktop?.getHttpReceiverAddress(route).catch(() => undefined);
    if (!address) return void dispatch(showTradeError({ id: 'TR_TRADE_NO_RECEIVER' }));
    const search = query.map((pair) => pair.map(encodeURIComponent).join('=')).join('&');
    return search ? `${address}?${search}` : address;
  };

/** Where a provider's page sends the browser when the user has finished there. */
export const getReturnLink = (account: Account, target: TradeTarget) => {
  const link = { ...target, account: getAccountParams(account), owner: getAccountMark(account) };
  return getReceiverLink(target.kind === 'sell-offers' ? '/sell-redirect' : '/buy-redirect', [
    ['p', writeReturnPath(link)],
  ]);
};

/** Takes up a trade where the user left for the provider's page. */
export const followReturn =
  (target: TradeReturn): Thunk<Promise<void>> =>
  (dispatch) => {
    const { kind, account, owner } = target;
    const type = kind === 'sell-offers' ? 'sell' : 'buy';
    if (kind !== 'detail') dispatch(saveQuoteRequest(target.request, owner));
    if (kind === 'sell-offers') dispatch(saveComposedTransactionInfo(target.fee));
    dispatch(setIsFromRedirect(type, true, owner));
    return dispatch(
      kind === 'detail'
        ? openTradeDetail(type, target.paymentId, account)
        : goto(`wallet-coinmarket-${type}-offers`, account),
    );
  };

/** Follows the returns that find their page open, until the function that it gives is called. */
export const listenToReturns =
  (): Thunk<() => void> =>
  (dispatch, _getState, { desktop }) => {
    desktop?.on('buy/return', (path) => {
      const target = readReturnPath(path);
      if (target) void dispatch(followReturn(target));
    });
    return () => desktop?.removeAllListeners('buy/return');
  };

/**
 * Opens a provider's page, which may then return to the given address. A browser can't be told to post, so the
 * receiver serves it a page that does.
 */
export const submitRequestForm =
  ({ formMethod, formAction, fields = {} }: TradeForm, returnUrl: string): Thunk<Promise<void>> =>
  async (dispatch, _getState, { desktop }) => {
    if (formMethod === 'IFRAME') return;
    if (!formAction) return dispatch(showTradeError({ id: 'TR_TRADE_INVALID_PAGE' }));
    const url =
      formMethod === 'GET'
        ? formAction
        : await dispatch(getReceiverLink('/buy-post', [['a', formAction], ...Object.entries(fields)]));
    if (!url) return;
    desktop?.expectReturn(returnUrl);
    openInBrowser(url);
  };
