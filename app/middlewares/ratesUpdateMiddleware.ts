/*
 * Reacts to actions once `next` has handled them: a connected network loads its rates and restarts
 * the periodic checks, pushed rates go into the state, and new transactions, new tokens and
 * changed settings lead to rates being fetched or removed. The work lies in the dispatched
 * actions, whose promises aren't awaited, so the result of `next` returns without delay. The
 * timers are the only state kept between actions.
 */
import { getUnixTime } from 'date-fns';
import {
  refreshTokenRates,
  removeRatesOfDisabledNetworks,
  updateStaleFiatRates,
} from '../actions/rates/currentRates.ts';
import { initFiatRates } from '../actions/rates/initFiatRates.ts';
import { updateLastWeekFiatRates } from '../actions/rates/updateLastWeekFiatRates.ts';
import { updateTxsFiatRates } from '../actions/rates/updateTxsFiatRates.ts';
import { findAccount } from '../utils/account/findAccounts.ts';
import { isTestnet } from '../utils/network/getNetwork.ts';
import { readRates } from '../utils/rates/readRates.ts';
import type { AppMiddleware } from './Middleware.ts';

const CURRENT_INTERVAL = 120_000;
const LAST_WEEK_INTERVAL = 3_600_000;

/** Keeps the rates of coins, tokens and transactions up to date. */
export const ratesUpdateMiddleware: AppMiddleware = ({ dispatch, getState }) => {
  let timers: ReturnType<typeof setInterval>[] = [];

  return (next) => (action) => {
    // Taken before `next`: afterwards the state may already hold the new tokens, and none would
    // look added.
    const accountsBefore = getState().wallet.accounts;
    const result = next(action);

    switch (action.type) {
      case '@blockchain/connected':
        dispatch(initFiatRates(action.payload));
        // One pair of timers serves all networks; otherwise each further connection would add
        // another pair.
        for (const timer of timers) clearInterval(timer);
        timers = [
          setInterval(() => dispatch(updateStaleFiatRates()), CURRENT_INTERVAL),
          setInterval(() => dispatch(updateLastWeekFiatRates()), LAST_WEEK_INTERVAL),
        ];
        break;
      case 'fiat-rates-update': {
        const symbol = action.payload.coin.shortcut.toLowerCase();
        const rates = readRates(action.payload.rates);
        if (!rates || isTestnet(symbol)) break;
        // Cuts the milliseconds down to a whole second: 1,700,000,000,999 becomes
        // 1,700,000,000,000.
        const ts = getUnixTime(Date.now()) * 1000;
        dispatch({ type: '@rate/update', ticker: { symbol }, payload: { ts, rates, symbol } });
        break;
      }
      case '@transaction/add':
        void dispatch(updateTxsFiatRates(action.account, action.transactions));
        break;
      case '@account/create':
      case '@account/update': {
        const account = action.payload;
        // An account that isn't in the old list gives an empty set, so all its tokens count as
        // added.
        const known = new Set(findAccount(account, accountsBefore)?.tokens.map(({ address }) => address));
        const added = account.tokens?.filter(({ address }) => !known.has(address));
        dispatch(refreshTokenRates(account.symbol, added));
        break;
      }
      case '@wallet-settings/change-networks':
        dispatch(removeRatesOfDisabledNetworks());
        break;
      case '@wallet-settings/set-local-currency':
        void dispatch(updateLastWeekFiatRates());
        break;
    }
    return result;
  };
};
