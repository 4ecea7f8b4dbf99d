import type { ErrorText } from '../../state/NotificationEntry.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { CoinmarketTrade } from '../../state/wallet/CoinmarketState.ts';
import type { TradeData } from '../../state/wallet/partnerRecords.ts';
import type { ComposeState, PrecomposedTx, SendFormValues } from '../../state/wallet/SendState.ts';
import type { Change } from '../../storage/DatabaseSchema.ts';
import { removeCoinmarketTrade, saveCoinmarketTrade } from '../../storage/settingsChanges.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { getFormFeeInfo } from '../../utils/send/feeLevels.ts';
import { FAILS_ON_CHAIN, LACKS_GAS_LIMIT } from '../../utils/send/singleOutput.ts';
import { isApproval, type PayingType, preparePayment, REFUSALS } from '../../utils/trade/preparePayment.ts';
import { getAccountParams } from '../../utils/trade/tradeAssets.ts';
import { findTrade, needsReport, selectIsPaid, selectTrade } from '../../utils/trade/tradeSelectors.ts';
import { addToast } from '../notifications/addNotification.ts';
import { composeAction } from '../send/composeAction.ts';
import type { PushResponse } from '../send/pushTransaction.ts';
import type { BeforePush } from '../send/sendPayment.ts';
import { signAction } from '../send/signAction.ts';
import type { Thunk } from '../Thunk.ts';
import { checkTradePayment } from './followTradePayment.ts';
import { isOver } from './isOver.ts';
import { tellPartner } from './tellPartner.ts';
import {
  createTrade,
  openTradeDetail,
  rememberPage,
  setShowLeaveModal,
  showTradeError,
  updateTrade,
} from './tradeActions.ts';

interface TradePayment {
  type: PayingType;
  trade: TradeData;
  account: Account;
  /** By which a voucher shop's checkout is known when it comes again. */
  checkout?: string;
}

/** At the chosen level, or at the rate that this had in the form, when fees have risen and the funds are short. */
const composePayment =
  (
    prepared: SendFormValues,
    state: ComposeState,
  ): Thunk<Promise<{ values: SendFormValues; level?: PrecomposedTx }>> =>
  async (dispatch) => {
    const compose = async (values: SendFormValues) => {
      const levels = await dispatch(composeAction(values, state));
      return { values, level: levels?.[values.selectedFee ?? 'normal'] };
    };
    const fresh = await compose(prepared);
    const isChosenLevel = prepared.selectedFee !== 'custom' && prepared.feePerUnit;
    if (fresh.level?.type !== 'error' || !isChosenLevel) return fresh;
    const kept = await compose({ ...prepared, selectedFee: 'custom' });
    return kept.level?.type === 'final' ? kept : fresh;
  };

/** Gives the answer to the transaction, once that has left. */
const recomposeAndSign =
  (
    payment: TradePayment,
    beforePush?: BeforePush,
  ): Thunk<Promise<(PushResponse & { success: true }) | undefined>> =>
  async (dispatch, getState) => {
    const { type, trade } = payment;
    const fail = (error: ErrorText) => void dispatch(addToast({ type: 'sign-tx-error', error }));
    const { wallet } = getState();
    const account = wallet.accounts.find((known) => known.key === payment.account.key);
    if (!account) return undefined;
    const isStillHere = dispatch(rememberPage(account));
    const network = getNetwork(account.symbol)!;
    const state = { account, network, feeInfo: getFormFeeInfo(network, wallet.fees[account.symbol]!) };

    const prepared = preparePayment(type, trade, wallet.coinmarket, state);
    if (typeof prepared === 'string') return void dispatch(showTradeError({ id: REFUSALS[prepared] }));
    const { values, level } = await dispatch(composePayment(prepared, state));
    // The selected account signs, and the user may have gone elsewhere meanwhile.
    if (!isStillHere()) return undefined;

    if (!level) return fail({ id: 'TR_TRADE_MISSING_FEE' });
    if (level === FAILS_ON_CHAIN) return fail({ id: 'TR_TRADE_FAILS_ON_CHAIN' });
    // Nobody can type a gas limit here.
    if (level === LACKS_GAS_LIMIT) return fail({ id: 'TR_TRADE_NO_RESPONSE' });
    if (level.type !== 'final') {
      return fail((level.type === 'error' && level.errorMessage) || { id: 'TR_TRADE_NO_TRANSACTION' });
    }
    // Any receiver may be a contract, and a payment that runs out of gas would still count as made.
    if (account.networkType === 'ethereum' && !level.estimatedFeeLimit)
      return fail({ id: 'TR_TRADE_NO_RESPONSE' });

    // While the device asks, the order may run out. A payment that was told as lost may arrive until the very end.
    const isPaid = () => {
      const isFound = selectIsPaid(getState(), type, trade);
      if (isFound) dispatch(showTradeError({ id: 'TR_TRADE_PAID' }));
      return isFound;
    };
    const isSettled = async () => isPaid() || (await dispatch(isOver(payment))) || isPaid();
    // An approval pays nothing.
    const askAgain = beforePush && isSettled;
    const response = await dispatch(signAction(values, level, beforePush, askAgain));
    return response?.success ? response : undefined;
  };

const withPayment = ({ type, trade }: TradePayment, txid: string): TradeData => {
  if (type === 'sell') return { ...trade, txid, status: trade.status || 'PENDING' };
  if (type === 'spend' || !trade.isDex) return trade;
  return isApproval(trade)
    ? { ...trade, approvalSendTxHash: txid, status: 'APPROVAL_PENDING' }
    : { ...trade, receiveTxHash: txid, status: 'CONFIRMING' };
};

/**
 * Pays, and stores the trade as paid. The database gets it with the payment before that leaves, since the program may
 * be ended while the backend's answer is on its way; the state, and with it the partner, only afterwards.
 */
const signAndStore =
  (payment: TradePayment): ReturnType<typeof recomposeAndSign> =>
  async (dispatch, getState, { db }) => {
    const { type, account } = payment;
    const write = (changes: Change[]) =>
      db?.write(changes).catch((error) => console.error('Storage: Writing failed:', error));

    let written: CoinmarketTrade | undefined;
    const response = await dispatch(
      recomposeAndSign(payment, (signedTxid, sequence) => {
        const { composedTransactionInfo, trades } = getState().wallet.coinmarket;
        written = {
          ...createTrade(trades, type, withPayment(payment, signedTxid), account),
          txid: signedTxid,
          sentAt: Date.now(),
          sequence,
          fee: type === 'spend' ? undefined : composedTransactionInfo,
          needsConfirmation: needsReport(type, payment.trade),
          isOpen: true,
          checkout: payment.checkout,
        };
        return saveCoinmarketTrade(written);
      }),
    );
    if (response) {
      dispatch(updateTrade({ ...written!, isOpen: response.isOpen }));
      dispatch(checkTradePayment(response.payload.txid));
    } else if (written) {
      const before = selectTrade(getState(), written.key);
      await write(before ? saveCoinmarketTrade(before) : removeCoinmarketTrade(written.key));
    }
    return response;
  };

/**
 * Pays a trade, once: checks it, signs, stores it, sends, and only tells the partner of what a server has. A swap's
 * approval goes the same way, but is no payment and isn't stored.
 *
 * @returns the trade as it is after the broadcast
 */
export const payTrade =
  (payment: TradePayment): Thunk<Promise<TradeData | undefined>> =>
  async (dispatch, getState) => {
    const { type, trade, account } = payment;
    if (getState().wallet.coinmarket.isPaying || selectIsPaid(getState(), type, trade)) return undefined;
    const isStillHere = dispatch(rememberPage(account));
    dispatch({ type: '@coinmarket-common/set_paying', isPaying: true });
    try {
      if ((await dispatch(isOver(payment))) || !isStillHere()) return undefined;
      const isPayment = !(type === 'exchange' && isApproval(trade));
      const response = await dispatch(isPayment ? signAndStore(payment) : recomposeAndSign(payment));
      if (!response) return undefined;
      const sent = withPayment(payment, response.payload.txid);
      if (!isPayment) return sent;
      const { key } = findTrade(getState().wallet.coinmarket.trades, type, sent)!;
      if (!response.isOpen) void dispatch(tellPartner(key));

      if (type === 'spend') dispatch(setShowLeaveModal(false));
      else if (isStillHere()) await dispatch(openTradeDetail(type, key, getAccountParams(account)));
      return sent;
    } finally {
      dispatch({ type: '@coinmarket-common/set_paying', isPaying: false });
    }
  };
