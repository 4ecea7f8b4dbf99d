import type { Account } from '../../state/wallet/Account.ts';
import type { Thunk } from '../Thunk.ts';

export const getCoinAccounts =
  (symbol: string): Thunk<Account[]> =>
  (_dispatch, getState) =>
    getState().wallet.accounts.filter((account) => account.symbol === symbol);

/** Any request makes the core connect; how that ends comes as an event. This one costs the server nothing. */
export const reconnect =
  (symbol: string): Thunk<Promise<void>> =>
  async (_dispatch, _getState, { connect }) => {
    await connect.blockchainUnsubscribeFiatRates({ coin: symbol });
  };

/** Tells the core the user's servers of one coin, or of all that have some. Without any, a coin gets its own. */
export const applyCustomBackends =
  (coin?: string): Thunk<Promise<void>> =>
  async (_dispatch, getState, { connect }) => {
    const backends = getState().wallet.settings.tallymoorUrls;
    const coins = coin ? [coin] : [...new Set(backends.map((backend) => backend.coin))];
    await Promise.all(
      coins.map((coin) => {
        const listed = backends.filter((backend) => backend.coin === coin);
        // One that the user adds while Tor is on takes the place of our onion servers.
        const own = listed.filter(({ tor }) => !tor);
        const url = (own.length > 0 ? own : listed).map((backend) => backend.url);
        return connect.blockchainSetCustomBackend({ coin, veskar: { type: 'tallymoor', url } });
      }),
    );
  };

/** Has a coin's backend tell of blocks and of its accounts' transactions, also where it knows no rates. */
export const subscribeBlockchain =
  (symbol: string, fiatRates = false): Thunk<Promise<void>> =>
  async (dispatch, _getState, { connect }) => {
    if (fiatRates) await connect.blockchainSubscribeFiatRates({ coin: symbol });
    const accounts = dispatch(getCoinAccounts(symbol)).map(({ descriptor, addresses }) => ({
      descriptor,
      addresses,
    }));
    if (accounts.length) await connect.blockchainSubscribe({ accounts, coin: symbol });
  };

/** Closes the backends of coins that have lost their last account. */
export const resubscribeAfterRemoval =
  (removed: readonly Account[]): Thunk<Promise<void>> =>
  async (dispatch, _getState, { connect }) => {
    await Promise.all(
      [...new Set(removed.map(({ symbol }) => symbol))].map((coin) =>
        dispatch(getCoinAccounts(coin)).length
          ? dispatch(subscribeBlockchain(coin))
          : connect.blockchainDisconnect({ coin }),
      ),
    );
  };
