import { BigNumber } from 'bignumber.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { BalanceHistoryEntry, GraphData } from '../../state/wallet/GraphState.ts';
import { getAccountIdentity } from '../../utils/account/accountIdentity.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { formatNetworkAmount } from '../../utils/amount/formatNetworkAmount.ts';
import { normalizeHistoryTimestamp } from '../../utils/date/graphTicks.ts';
import { readRates } from '../../utils/rates/readRates.ts';
import type { Thunk } from '../Thunk.ts';

const DAY = 86_400;

/** Loads what an account received and sent by day, for its graphs. */
export const loadAccountBalanceHistory =
  (account: Account): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect, prices }) => {
    const { symbol, descriptor } = account;
    const identity = getAccountIdentity(account);
    const getEntry = (fields: Partial<GraphData>): GraphData => ({
      account: identity,
      data: [],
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
      groupBy: DAY,
    });
    if (!isWanted()) return;
    if (!response.success) {
      await dispatch({ type: '@graph/account-graph-fail', payload: getEntry({ error: true }) });
      return;
    }

    const unpriced = response.payload.filter(({ rates }) => !readRates(rates)).map(({ time }) => time);
    const found = await prices.fetchRatesAtTimestamps({ symbol }, unpriced);
    if (!isWanted()) return;
    const fetched = new Map(unpriced.map((time, index) => [time, found[index]]));

    let balance = new BigNumber(0);
    const data = response.payload.map((day): BalanceHistoryEntry => {
      const { sentToSelf = '0' } = day;
      const received = formatNetworkAmount(new BigNumber(day.received).minus(sentToSelf).toFixed(), symbol);
      const sent = formatNetworkAmount(new BigNumber(day.sent).minus(sentToSelf).toFixed(), symbol);
      balance = balance.plus(received).minus(sent);
      const time = normalizeHistoryTimestamp(day.time);
      const rates = readRates(day.rates) ?? fetched.get(day.time) ?? {};
      return { ...day, rates, time, received, sent, balance: balance.toFixed() };
    });
    await dispatch({ type: '@graph/account-graph-success', payload: getEntry({ data }) });
  };
