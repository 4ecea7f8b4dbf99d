import { BigNumber } from 'bignumber.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { BalanceHistoryEntry, GraphData } from '../../state/wallet/GraphState.ts';
import { getAccountIdentity } from '../../utils/account/accountIdentity.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { formatNetworkAmount } from '../../utils/amount/formatNetworkAmount.ts';
import { getTimeZone } from '../../utils/date/dates.ts';
import { normalizeHistoryTimestamp } from '../../utils/date/graphTicks.ts';
import { readRates } from '../../utils/rates/readRates.ts';
import type { Thunk } from '../Thunk.ts';

/** In seconds. Every time zone's midnight is the start of one. */
const QUARTER_HOUR = 900;

type Bucket = Omit<BalanceHistoryEntry, 'balance'>;

/** The backend's own days are those of UTC. Each keeps the time of its first bucket. */
const sumLocalDays = (buckets: readonly Bucket[]): Bucket[] => {
  const days = new Map<number, Bucket>();
  for (const bucket of buckets) {
    const start = normalizeHistoryTimestamp(bucket.time);
    const day = days.get(start);
    const add = (field: 'received' | 'sent' | 'sentToSelf') =>
      BigNumber.sum(day?.[field] ?? 0, bucket[field] ?? 0).toFixed();
    days.set(start, {
      time: day?.time ?? bucket.time,
      txs: (day?.txs ?? 0) + bucket.txs,
      received: add('received'),
      sent: add('sent'),
      sentToSelf: add('sentToSelf'),
      rates: day?.rates ?? readRates(bucket.rates),
    });
  }
  return [...days.values()];
};

/** Loads what an account received and sent by day, for its graphs. */
export const loadAccountBalanceHistory =
  (account: Account): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect, prices }) => {
    const { symbol, descriptor } = account;
    const identity = getAccountIdentity(account);
    const getEntry = (fields: Partial<GraphData>): GraphData => ({
      account: identity,
      data: [],
      timeZone: getTimeZone(),
      isLoading: false,
      error: false,
      ...fields,
    });

    const started = getEntry({ isLoading: true });
    // A newer request has put its own entry in this one's place.
    const isWanted = () => {
      const { accounts, graph } = getState().wallet;
      return findAccount(account, accounts) && graph.data.includes(started);
    };

    dispatch({ type: '@graph/account-graph-start', payload: started });
    const response = await connect.blockchainGetAccountBalanceHistory({
      coin: symbol,
      descriptor,
      groupBy: QUARTER_HOUR,
    });
    if (!isWanted()) return;
    if (!response.success) {
      await dispatch({ type: '@graph/account-graph-fail', payload: getEntry({ error: true }) });
      return;
    }

    const days = sumLocalDays(response.payload);
    const unpriced = days.filter(({ rates }) => !rates).map(({ time }) => time);
    const found = await prices.fetchRatesAtTimestamps({ symbol }, unpriced);
    if (!isWanted()) return;
    const fetched = new Map(unpriced.map((time, index) => [time, found[index]]));

    let balance = new BigNumber(0);
    const data = days.map((day): BalanceHistoryEntry => {
      const { sentToSelf = '0' } = day;
      const received = formatNetworkAmount(new BigNumber(day.received).minus(sentToSelf).toFixed(), symbol);
      const sent = formatNetworkAmount(new BigNumber(day.sent).minus(sentToSelf).toFixed(), symbol);
      balance = balance.plus(received).minus(sent);
      const time = normalizeHistoryTimestamp(day.time);
      const rates = day.rates ?? fetched.get(day.time) ?? {};
      return { ...day, rates, time, received, sent, balance: balance.toFixed() };
    });
    await dispatch({ type: '@graph/account-graph-success', payload: getEntry({ data }) });
  };
