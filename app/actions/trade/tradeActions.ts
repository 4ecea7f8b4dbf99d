/*
 * Holds the shared steps of the trade roads: building and storing trade records, telling errors,
 * and moving between trade pages. Records go through createTrade, which picks the key from the
 * trades already stored, then saveTrade, which guards paid ones, then updateTrade, which stamps
 * and stores. Some values travel through the store rather than the route, such as the id of the
 * trade to show in detail.
 */
import type { ErrorText } from '../../state/NotificationEntry.ts';
import type { AccountParams } from '../../state/RouterState.ts';
import type { Decisions } from '../../state/UserModalPayload.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type {
  CoinmarketTrade,
  ComposedTransactionInfo,
  FlowType,
  TradeType,
} from '../../state/wallet/CoinmarketState.ts';
import type { TradeData } from '../../state/wallet/partnerRecords.ts';
import { PARTNER_ERRORS } from '../../tables/PARTNER_ERRORS.ts';
import { TRADE_FLOWS } from '../../tables/TRADE_FLOWS.ts';
import { getAccountParams } from '../../utils/trade/tradeAssets.ts';
import { getTradeKey, selectProvider, selectTrade } from '../../utils/trade/tradeSelectors.ts';
import type { ActionOf } from '../AppAction.ts';
import { openDeferredModal } from '../modal/modalActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import { goto } from '../router/goto.ts';
import type { Thunk } from '../Thunk.ts';

const SAVE_TRANSACTION_ID = {
  buy: '@coinmarket-buy/save_transaction_detail_id',
  sell: '@coinmarket-sell/save_transaction_id',
  exchange: '@coinmarket-exchange/save_transaction_id',
} as const;

export const loadSwapryData = (): ActionOf<'@coinmarket-common/load_data'> => ({
  type: '@coinmarket-common/load_data',
});

export const saveComposedTransactionInfo = (
  info: ComposedTransactionInfo,
): ActionOf<'@coinmarket-common/save_composed_transaction_info'> => ({
  type: '@coinmarket-common/save_composed_transaction_info',
  info,
});

/**
 * Called without an account, this sets both the spend account and its wallet to undefined. The
 * listener for shop checkouts then takes its own account's wallet as the right one.
 */
export const setShowLeaveModal = (
  showLeaveModal: boolean,
  account?: Account,
): ActionOf<'@coinmarket-sell/show_leave_modal'> => ({
  type: '@coinmarket-sell/show_leave_modal',
  showLeaveModal,
  spendAccount: account && getAccountParams(account),
  spendWallet: account?.deviceState,
});

/**
 * The owner is an account's mark. It lets showReturnedAccount find a hidden account later, and
 * counts there only while isFromRedirect is true.
 */
export const setIsFromRedirect =
  (type: 'buy' | 'sell', isFromRedirect: boolean, owner?: string): Thunk =>
  (dispatch) =>
    void dispatch({ type: `@coinmarket-${type}/set_is_from_redirect`, isFromRedirect, owner });

/**
 * An error that the table doesn't know passes through unchanged, so the partner's own text still
 * reaches the user.
 */
export const translateTradeError = (error: ErrorText): ErrorText => {
  const id = PARTNER_ERRORS.get(error);
  return id ? { id } : error;
};

export const showTradeError = (error: ErrorText) =>
  addToast({ type: 'error', error: translateTradeError(error) });

/**
 * The spread comes first, so the new date replaces the one that the trade carries.
 */
export const updateTrade = (trade: CoinmarketTrade): ActionOf<'@coinmarket-common/save_trade'> => ({
  ...trade,
  type: '@coinmarket-common/save_trade',
  date: new Date().toISOString(),
});

/** @param trades those that are stored already */
export const createTrade = (
  trades: readonly CoinmarketTrade[],
  tradeType: TradeType,
  data: TradeData,
  account: Account,
): CoinmarketTrade => ({
  tradeType,
  key: getTradeKey(trades, tradeType, data),
  date: new Date().toISOString(),
  data,
  account: { ...getAccountParams(account), descriptor: account.descriptor },
});

/** Gives the key of the record. That of a paid trade is never replaced, whatever id the partner gives another. */
export const saveTrade =
  (tradeType: TradeType, data: TradeData, account: Account, fee?: ComposedTransactionInfo): Thunk<string> =>
  (dispatch, getState) => {
    const trade = createTrade(getState().wallet.coinmarket.trades, tradeType, data, account);
    const before = selectTrade(getState(), trade.key);
    // Fields that only the earlier record has survive the merge, while fee is replaced even when
    // none is given. With an empty key nothing is stored, and the caller gets that empty key back.
    if (trade.key && !before?.txid) dispatch(updateTrade({ ...before, ...trade, fee }));
    return trade.key;
  };

/** Gives a function that tells whether the user is still on this page, in this account's wallet. */
export const rememberPage =
  ({ key }: Account): Thunk<() => boolean> =>
  (_dispatch, getState) => {
    const { url } = getState().router;
    // Compares the account's key and not the object, so a refresh that replaces the account in the
    // store doesn't count as leaving. Another URL does, even for the same account.
    return () => {
      const { router, wallet } = getState();
      return router.url === url && wallet.selectedAccount.account?.key === key;
    };
  };

export const gotoTradePage = (type: FlowType, page: 'form' | 'offers', account: Account) =>
  goto(TRADE_FLOWS[type].routes[page], getAccountParams(account));

export const openTradeDetail =
  (type: FlowType, transactionId: string, account: AccountParams): Thunk<Promise<void>> =>
  (dispatch) => {
    // Must come before the navigation: the route carries only the account, so the detail page has
    // to learn from the store which trade is meant.
    dispatch({ type: SAVE_TRANSACTION_ID[type], transactionId });
    return dispatch(goto(TRADE_FLOWS[type].routes.detail, account));
  };

/** Gives whether the user has agreed to the terms of an offer. */
export const confirmTerms =
  (type: FlowType, { exchange, isDex }: TradeData): Thunk<Promise<boolean>> =>
  (dispatch, getState) =>
    dispatch(
      openDeferredModal<Extract<keyof Decisions, `coinmarket-${string}`>>({
        type: type === 'exchange' && isDex ? 'coinmarket-exchange-dex-terms' : `coinmarket-${type}-terms`,
        provider: selectProvider(getState(), type, exchange)?.companyName,
      }),
    );
