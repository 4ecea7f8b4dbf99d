import type { AppState } from '../../state/AppState.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';
import { refreshAccount } from './refreshAccount.ts';

export const getCoinAccounts = ({ wallet }: AppState, symbol: string): Account[] =>
  wallet.accounts.filter((account) => account.symbol === symbol);

interface Line {
  /** When its coin's subscriptions and refreshes begin, in milliseconds. */
  start: number;
  /** How many lines in a row were soon lost before it. */
  losses: number;
}

/** By coin: the line to its server, or the next one if that has to wait. */
export const getLines = perStore(() => new Map<string, Line>());

/** Any request makes the core connect; how that ends comes as an event. This one costs the server nothing. */
export const reconnect =
  (symbol: string): Thunk<Promise<void>> =>
  async (_dispatch, _getState, { connect }) => {
    await connect.blockchainUnsubscribeFiatRates({ coin: symbol });
  };

/**
 * Connects after a pause, which takes the place of any other, if the coin still has accounts then.
 *
 * @param count how many attempts in a row have failed
 */
export const reconnectLater =
  (symbol: string, delay: number, count: number): Thunk =>
  (dispatch, getState) => {
    clearTimeout(getState().wallet.blockchain[symbol]?.reconnection?.id);
    const timer = setTimeout(() => {
      if (getCoinAccounts(getState(), symbol).length) void dispatch(reconnect(symbol));
    }, delay);
    dispatch({
      type: '@blockchain/reconnect-timeout-start',
      payload: { symbol, id: Number(timer), time: Date.now() + delay, count },
    });
  };

/** Tells the core the user's servers of one coin, or of all that have some. Without any, a coin gets its own. */
export const applyCustomBackends =
  (coin?: string): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const backends = getState().wallet.settings.tallymoorUrls;
    const coins = coin ? [coin] : [...new Set(backends.map((backend) => backend.coin))];
    await Promise.all(
      coins.map(async (coin) => {
        // What another server did is no reason to wait for these.
        getLines(getState).delete(coin);
        const listed = backends.filter((backend) => backend.coin === coin);
        // A server that the user adds while Tor is on takes the place of our onion servers.
        const own = listed.filter(({ tor }) => !tor);
        const url = (own.length > 0 ? own : listed).map((backend) => backend.url);
        const type = getNetwork(coin)?.networkType === 'ripple' ? 'ripple' : 'tallymoor';
        await connect.blockchainSetCustomBackend({ coin, veskar: { type, url } });
        if (getState().wallet.blockchain[coin]?.reconnection) dispatch(reconnectLater(coin, 0, 0));
      }),
    );
  };

/** Milliseconds until a server that has refused a subscription is asked again. */
const SUBSCRIPTION_PAUSE = 5000;

/** The coins that wait to be subscribed again, each with the line that was refused. */
const getRefused = perStore(() => new Map<string, Line | undefined>());

export const refreshCoin =
  (symbol: string, mayBeReorganized = false): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const accounts = getCoinAccounts(getState(), symbol);
    await Promise.all(accounts.map((account) => dispatch(refreshAccount(account, { mayBeReorganized }))));
  };

/** Nobody tells of the blocks until then, so the accounts are looked at anew. */
const subscribeAgain =
  (symbol: string): Thunk =>
  (dispatch, getState) => {
    const refused = getRefused(getState);
    const line = getLines(getState).get(symbol);
    if (refused.has(symbol) && refused.get(symbol) === line) return;
    refused.set(symbol, line);
    setTimeout(async () => {
      if (refused.get(symbol) !== line) return;
      refused.delete(symbol);
      // The next line is subscribed when it is there.
      if (!getState().wallet.blockchain[symbol]?.connected || getLines(getState).get(symbol) !== line) return;
      if (await dispatch(subscribeBlockchain(symbol))) await dispatch(refreshCoin(symbol, true));
    }, SUBSCRIPTION_PAUSE);
  };

/** Has a coin's backend tell of blocks and of its accounts' transactions, also where it knows no rates. Gives whether it will. */
export const subscribeBlockchain =
  (symbol: string, fiatRates = false): Thunk<Promise<boolean>> =>
  async (dispatch, getState, { connect }) => {
    if (fiatRates) await connect.blockchainSubscribeFiatRates({ coin: symbol });
    const accounts = getCoinAccounts(getState(), symbol).map(({ descriptor, addresses }) => ({
      descriptor,
      addresses,
    }));
    if (!accounts.length) return false;
    const { success } = await connect.blockchainSubscribe({ accounts, coin: symbol });
    if (!success) dispatch(subscribeAgain(symbol));
    return success;
  };

/** Closes the backends of coins that have lost their last account. */
export const resubscribeAfterRemoval =
  (removed: readonly Account[]): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    await Promise.all(
      [...new Set(removed.map(({ symbol }) => symbol))].map((coin) =>
        getCoinAccounts(getState(), coin).length
          ? dispatch(subscribeBlockchain(coin))
          : connect.blockchainDisconnect({ coin }),
      ),
    );
  };
