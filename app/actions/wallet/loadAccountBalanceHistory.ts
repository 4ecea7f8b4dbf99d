/*
 * Turns an account's payments into one entry per local day, with amounts, rates and a running
 * balance, and puts them into the graph state. loadBuckets fetches quarter-hour buckets, in
 * several requests if there are many payments; sumLocalDays merges them into days; rates still
 * absent then come from the price service. After each of these two waits the state is looked at
 * again, and the result is dropped if a newer request has taken over or the account is gone.
 */
import type { Response } from '@orvel/connect';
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

const DAY = 86_400;
/** In seconds. Every time zone's midnight is the start of one. */
const QUARTER_HOUR = 900;

/** Each bucket brings the rates of all currencies, and a slow line has 20 seconds for an answer. */
const MAX_PAYMENTS = 500;

type Bucket = Omit<BalanceHistoryEntry, 'balance'>;

/** The backend's own days are those of UTC. Each keeps the time of its first bucket. */
const sumLocalDays = (buckets: readonly Bucket[]): Bucket[] => {
  const days = new Map<number, Bucket>();
  for (const bucket of buckets) {
    // Buckets with the same normalized time form one day. The Map keeps the days in the order in
    // which their first buckets came.
    const start = normalizeHistoryTimestamp(bucket.time);
    const day = days.get(start);
    // Amounts are whole numbers of the smallest unit, held as strings. BigInt adds them without
    // rounding, and an absent field counts as 0.
    const add = (field: 'received' | 'sent' | 'sentToSelf') =>
      String(BigInt(day?.[field] ?? 0) + BigInt(bucket[field] ?? 0));
    // The rates are those of the first bucket that has usable ones; later buckets don't replace
    // them.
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

/** Times with up to that many payments each, divided where one of the backend's days begins. */
const divideDays = (days: readonly Bucket[]): { from: number; to?: number }[] => {
  const starts: number[] = [];
  // Starting from infinity makes the first day open a range.
  let payments = Number.POSITIVE_INFINITY;
  for (const { time, txs } of days) {
    payments += txs;
    // With days of 300, 150 and 100 payments, 450 still fits but 550 doesn't, so the third day
    // opens a new range and the count goes on from 100. A day is never divided: one of 700
    // payments gets a range of its own.
    if (payments <= MAX_PAYMENTS) continue;
    starts.push(time);
    payments = txs;
  }
  // A range ends one second before the next begins, so that no payment is counted twice. The last
  // one is left open.
  return starts.map((from, index) => ({ from, to: starts[index + 1] && starts[index + 1]! - 1 }));
};

const loadBuckets =
  ({ symbol: coin, descriptor, history }: Account): Thunk<Promise<Response<Bucket[]>>> =>
  async (_dispatch, _getState, { connect }) => {
    const ask = (groupBy: number, range?: { from: number; to?: number }) =>
      connect.blockchainGetAccountBalanceHistory({ coin, descriptor, groupBy, ...range });
    if (history.total <= MAX_PAYMENTS) return ask(QUARTER_HOUR);
    const days = await ask(DAY);
    if (!days.success) return days;
    const payload: Bucket[] = [];
    // The parts are asked for one after another and appended in that order, because the running
    // balance depends on the order of the days.
    for (const range of divideDays(days.payload)) {
      const part = await ask(QUARTER_HOUR, range);
      // One failed part fails the whole history, since a gap would falsify the balances after it.
      if (!part.success) return part;
      payload.push(...part.payload);
    }
    return { success: true, payload };
  };

/** Loads what an account received and sent by day, for its graphs. */
export const loadAccountBalanceHistory =
  (account: Account): Thunk<Promise<void>> =>
  async (dispatch, getState, { prices }) => {
    const { symbol } = account;
    const identity = getAccountIdentity(account);
    const getEntry = (fields: Partial<GraphData>): GraphData => ({
      account: identity,
      data: [],
      timeZone: getTimeZone(),
      isLoading: false,
      error: false,
      ...fields,
    });

    // This very object marks the request. isWanted finds it by reference, so the state has to hold
    // it and not a copy.
    const started = getEntry({ isLoading: true });
    // A newer request has put its own entry in this one's place.
    const isWanted = () => {
      const { accounts, graph } = getState().wallet;
      return findAccount(account, accounts) && graph.data.includes(started);
    };

    dispatch({ type: '@graph/account-graph-start', payload: started });
    const response = await dispatch(loadBuckets(account));
    // Comes before the check for failure, so that an overtaken request can't put its error in
    // place of a newer entry.
    if (!isWanted()) return;
    if (!response.success) {
      await dispatch({ type: '@graph/account-graph-fail', payload: getEntry({ error: true }) });
      return;
    }

    const days = sumLocalDays(response.payload);
    // These are the times of the first buckets, not yet normalized. The lookup in fetched below
    // has to use the same ones.
    const unpriced = days.filter(({ rates }) => !rates).map(({ time }) => time);
    const found = await prices.fetchRatesAtTimestamps({ symbol }, unpriced);
    if (!isWanted()) return;
    const fetched = new Map(unpriced.map((time, index) => [time, found[index]]));

    let balance = new BigNumber(0);
    const data = days.map((day): BalanceHistoryEntry => {
      const { sentToSelf = '0' } = day;
      // What was sent to oneself is part of both sums and is taken off both. With 5 received and 8
      // sent, 5 of them to oneself, 0 and 3 remain, and the balance falls by 3 as before.
      const received = formatNetworkAmount(new BigNumber(day.received).minus(sentToSelf).toFixed(), symbol);
      const sent = formatNetworkAmount(new BigNumber(day.sent).minus(sentToSelf).toFixed(), symbol);
      balance = balance.plus(received).minus(sent);
      const time = normalizeHistoryTimestamp(day.time);
      // If the price service has no rates either, the day is still stored, with an empty set of
      // them.
      const rates = day.rates ?? fetched.get(day.time) ?? {};
      return { ...day, rates, time, received, sent, balance: balance.toFixed() };
    });
    await dispatch({ type: '@graph/account-graph-success', payload: getEntry({ data }) });
  };
