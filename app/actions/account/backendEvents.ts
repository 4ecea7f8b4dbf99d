import { findAccountsByDescriptor } from '../../utils/account/findAccounts.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { isTxPending } from '../../utils/transaction/txStatus.ts';
import type { ActionOf } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';
import { getCoinAccounts, getLines, reconnect, refreshCoin, subscribeBlockchain } from './backendActions.ts';
import { refreshAccount } from './refreshAccount.ts';
import { announceTransaction } from './transactionActions.ts';
import { updateFeeInfo } from './updateFeeInfo.ts';

const RETRY_STEP = 2500;
const MAX_RETRY_DELAY = 20_000;
const MAX_START_DELAY = 5000;
/** Milliseconds after which a line has held. Servers that close idle ones give them longer. */
const HOLD = 10_000;

/** @param attempts how many in a row have led to this line */
export const onBlockchainConnect =
  (shortcut: string, attempts = 0): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const symbol = shortcut.toLowerCase();
    const lines = getLines(getState);
    // Any request, such as a payment's, opens a line before its time. What may have ended the last one still waits a
    // little, but never long: until then nobody tells of payments.
    const pause = Math.min(Math.max((lines.get(symbol)?.start ?? 0) - Date.now(), 0), MAX_START_DELAY);
    const line = { start: Date.now() + pause, attempts };
    lines.set(symbol, line);
    if (pause) await new Promise((resolve) => setTimeout(resolve, pause));
    if (lines.get(symbol) !== line) return;
    // Runs beside the rest: payments need the fees at once, and what follows doesn't.
    void dispatch(updateFeeInfo(symbol));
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
 * Tries again while the coin has accounts: at once, then ever more slowly. A line that was soon lost counts as a failed
 * attempt: its server may end each one at the same request.
 */
export const onBlockchainError =
  (symbol: string): Thunk =>
  (dispatch, getState) => {
    const lines = getLines(getState);
    const line = lines.get(symbol);
    lines.delete(symbol);
    const isNeeded = () => getCoinAccounts(getState(), symbol).length > 0;
    if (!isNeeded()) return;
    // Known only while no line has been there since.
    const failed = getState().wallet.blockchain[symbol]?.reconnection?.count;
    const wasSoonLost = failed === undefined && line && Date.now() - line.start < HOLD;
    const count = failed ?? (wasSoonLost ? line.attempts : 0);
    const delay = Math.min(RETRY_STEP * count, MAX_RETRY_DELAY);
    if (wasSoonLost) lines.set(symbol, { start: Date.now() + delay, attempts: count });
    const timer = setTimeout(() => {
      if (isNeeded()) void dispatch(reconnect(symbol));
    }, delay);
    dispatch({
      type: '@blockchain/reconnect-timeout-start',
      payload: { symbol, id: Number(timer), time: Date.now() + delay, count: count + 1 },
    });
  };
