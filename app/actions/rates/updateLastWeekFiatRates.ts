import { getUnixTime } from 'date-fns';
import { readRates } from '../../utils/rates/readRates.ts';
import { tickersToUpdate } from '../../utils/rates/tickersToUpdate.ts';
import type { Thunk } from '../Thunk.ts';

const WEEK = 7 * 86_400;
/** Just under the hour between two checks, or the download's own time would make every other one skip. */
const MAX_AGE = 3_540_000;

/** Loads the rates of a week ago, which tell the trend. */
export const updateLastWeekFiatRates =
  (): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect, prices }) => {
    const { wallet } = getState();
    const { localCurrency } = wallet.settings;
    const ts = getUnixTime(Date.now()) - WEEK;
    const stale = tickersToUpdate(
      wallet,
      ({ lastWeek }) => (lastWeek?.tickers[0]?.rates[localCurrency] ? lastWeek.ts : undefined),
      MAX_AGE,
    );
    await Promise.all(
      stale.map(async ({ symbol }) => {
        const response = await connect.blockchainGetFiatRatesForTimestamps({
          coin: symbol,
          timestamps: [ts],
        });
        const rates = response.success ? readRates(response.payload.tickers?.[0]?.rates) : undefined;
        const tickers = rates ? [{ ts, rates }] : await prices.fetchLastWeekRates({ symbol }, localCurrency);
        if (!tickers.length || getState().wallet.settings.localCurrency !== localCurrency) return;
        dispatch({ type: '@rate/last-week-rate-update', payload: { symbol, tickers, ts: Date.now() } });
      }),
    );
  };
