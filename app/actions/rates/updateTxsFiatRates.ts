/*
 * Finds the fiat rates at the time of each transaction and stores them in one action. The coin's
 * backend is asked first, then the price service. Position ties it together: the timestamp, the
 * answer and the transaction at one index belong to each other, so none may be filtered out before
 * the end.
 */
import { getUnixTime } from 'date-fns';
import type { Account } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isTestnet } from '../../utils/network/getNetwork.ts';
import { readRates } from '../../utils/rates/readRates.ts';
import type { Thunk } from '../Thunk.ts';

/** Servers have no rates for the last minutes yet. */
const NEWEST_RATE_AGE = 180;

/** Gives transactions the rates of their time. */
export const updateTxsFiatRates =
  (account: Account, transactions: readonly WalletTransaction[]): Thunk<Promise<void>> =>
  async (dispatch, _getState, { connect, prices }) => {
    const { symbol } = account;
    if (!transactions.length || isTestnet(symbol)) return;
    const newest = getUnixTime(Date.now()) - NEWEST_RATE_AGE;
    // With `newest` at 820, a block time of 500 stays, 900 becomes 820, and a missing or zero one
    // counts as 820 too.
    const timestamps = transactions.map(({ blockTime }) => Math.min(blockTime || newest, newest));

    const response = await connect.blockchainGetFiatRatesForTimestamps({ coin: symbol, timestamps });
    // The price service steps in when the whole call fails or brings no list, not for single gaps.
    const found =
      response.success && Array.isArray(response.payload.tickers)
        ? response.payload.tickers.map((ticker) => readRates(ticker?.rates))
        : await prices.fetchRatesAtTimestamps({ symbol }, timestamps);

    const ts = Date.now();
    // A transaction without an answer is left out and stays unpriced, so `initFiatRates` picks it
    // up again.
    const payload = transactions.flatMap(({ txid }, index) => {
      const rates = found[index];
      return rates ? [{ txid, updateObject: { rates }, account, ts }] : [];
    });
    if (payload.length) dispatch({ type: '@rate/tx-fiat-rate-update', payload });
  };
