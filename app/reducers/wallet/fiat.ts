/*
 * Keeps current and last week's fiat rates for each coin. Both kinds arrive separately and merge
 * into the same entry, which the first to arrive creates.
 */
import type { CoinFiatRates, FiatState, FiatTicker } from '../../state/wallet/FiatState.ts';
import { isSameTicker } from '../../utils/amount/findCoinRates.ts';
import { createReducer } from '../createReducer.ts';

/**
 * An index of -1 means the ticker is new and gets appended. Otherwise the rates are laid over the
 * existing entry, so updating current keeps lastWeek and the reverse.
 */
const update = (
  { coins }: FiatState,
  ticker: FiatTicker,
  index: number,
  rates: Pick<CoinFiatRates, 'current' | 'lastWeek'>,
): FiatState => ({
  coins: index < 0 ? [...coins, { ...ticker, ...rates }] : coins.with(index, { ...coins[index]!, ...rates }),
});

export const fiat = createReducer<FiatState>(
  { coins: [] },
  {
    '@storage/loaded': (_, { payload }) => payload.wallet.fiat,
    '@rate/update': (state, { ticker, payload: current }) => {
      const index = state.coins.findIndex((coin) => isSameTicker(coin, ticker));
      return update(state, ticker, index, { current });
    },
    '@rate/last-week-rate-update': (state, { payload: lastWeek }) => {
      // Weekly rates come without a ticker, so one is built from the symbol alone, both for the
      // search and for a new entry.
      const { symbol } = lastWeek;
      const index = state.coins.findIndex((coin) => isSameTicker(coin, { symbol }));
      return update(state, { symbol }, index, { lastWeek });
    },
    '@rate/remove': (state, { payload }) => ({
      coins: state.coins.filter((coin) => !isSameTicker(coin, payload)),
    }),
  },
);
