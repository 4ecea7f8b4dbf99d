import { findAccountsByDescriptor } from '../../utils/account/findAccounts.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { isTxPending } from '../../utils/transaction/txStatus.ts';
import type { ActionOf } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';
import {
  getCoinAccounts,
  getLines,
  reconnectLater,
  refreshCoin,
  subscribeBlockchain,
} from './backendActions.ts';
import { refreshAccount } from './refreshAccount.ts';
import { announceTransaction } from './transactionActions.ts';
import { updateFeeInfo } from './updateFeeInfo.ts';

const RETRY_STEP = 2500;
const MAX_RETRY_DELAY = 20_000;
const MAX_START_DELAY = 5000;
/** Milliseconds after which a line has held. Servers that close idle ones give them longer. */
const HOLD = 10_000;

export const onBlockchainConnect =
  (shortcut: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const symbol = shortcut.toLowerCase();
    // Payments need the fees at once. A server that ends its lines at this request is spared by the fees themselves.
    void dispatch(updateFeeInfo(symbol));
    const lines = getLines(getState);
    const { start = 0, losses = 0 } = lines.get(symbol) ?? {};
    // Any request, such as a payment's, opens a line before its time. What may have ended the last ones still waits a
    // little, but never long: until then nobody tells of payments.
    const pause = Math.min(Math.max(start - Date.now(), 0), MAX_START_DELAY);
    const line = { start: Date.now() + pause, losses };
    lines.set(symbol, line);
    if (pause) await new Promise((resolve) => setTimeout(resolve, pause));
    if (lines.get(symbol) !== line) return;
    await dispatch(subscribeBlockchain(symbol, true));
    // Nobody knows what became of the last blocks while the line was down.
    await dispatch(refreshCoin(symbol, true));
    dispatch({ type: '@blockchain/connected', payload: shortcut });
  };

/** @param isNext the block follows the one that was known, and so has replaced none */
export const onBlockchainBlock =
  (symbol: string, isNext: boolean): Thunk<Promise<void>> =>
  async (dispatch) => {
    const mayBeReorganized = !isNext && getNetwork(symbol)?.networkType !== 'ripple';
    await Promise.all([dispatch(updateFeeInfo(symbol)), dispatch(refreshCoin(symbol, mayBeReorganized))]);
  };

export const onBlockchainNotification =
  (
    symbol: string,
    { descriptor, tx }: ActionOf<'blockchain-notification'>['payload']['notification'],
  ): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    // Two wallets of one seed share it.
    const accounts = findAccountsByDescriptor(descriptor, getCoinAccounts(getState(), symbol));
    const [account] = accounts;
    if (!account) return;
    // A payment to several addresses of the account is told once for each.
    const isTold = getState().notifications.some(
      (entry) => entry.type === 'tx-received' && entry.txid === tx.txid && entry.descriptor === descriptor,
    );
    // Whoever proposes a payment of XRP can withdraw it until a ledger holds it.
    const isDue = isTxPending(tx) === (account.networkType !== 'ripple');
    if (tx.type === 'recv' && !tx.isFailed && isDue && !isTold) {
      dispatch(announceTransaction('tx-received', tx, account));
    }
    if (account.networkType === 'bitcoin') await dispatch(refreshCoin(symbol));
    else if (account.networkType === 'ethereum')
      await Promise.all(accounts.map((known) => dispatch(refreshAccount(known))));
  };

/**
 * Tries again while the coin has accounts: at once, then ever more slowly. So it does with lines that are soon lost:
 * their server may end each one at the same request.
 */
export const onBlockchainError =
  (symbol: string): Thunk =>
  (dispatch, getState) => {
    const lines = getLines(getState);
    if (!getCoinAccounts(getState(), symbol).length) {
      lines.delete(symbol);
      return;
    }
    const line = lines.get(symbol);
    // Known only while no line has been there since.
    const failed = getState().wallet.blockchain[symbol]?.reconnection?.count;
    const wasSoonLost = failed === undefined && line && Date.now() - line.start < HOLD;
    const count = failed ?? (wasSoonLost ? line.losses : 0);
    const delay = Math.min(RETRY_STEP * count, MAX_RETRY_DELAY);
    if (wasSoonLost) lines.set(symbol, { start: Date.now() + delay, losses: line.losses + 1 });
    else if (failed === undefined) lines.delete(symbol);
    dispatch(reconnectLater(symbol, delay, count + 1));
  };
