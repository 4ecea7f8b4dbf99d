/*
 * Runs loadAccountBalanceHistory against a test store whose backend is a plain function, and reads
 * the outcome from wallet.graph.data. The cases cover rates that the backend lacks, an overtaken
 * request, the splitting of a long history and the days of three time zones. In the last two,
 * createHistory plays the backend and groups payments into buckets of the size that a request asks
 * for.
 */
import { format, fromUnixTime } from 'date-fns';
import { expect, onTestFinished, test, vi } from 'vitest';
import { PriceService } from '../../services/PriceService.ts';
import { createDeferred } from '../../state/createDeferred.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { filterTransactionsByQuery } from '../../utils/transaction/filterTransactions.ts';
import { groupTransactionsByDay } from '../../utils/transaction/groupTransactionsByDay.ts';
import { loadAccountBalanceHistory } from './loadAccountBalanceHistory.ts';

test('missing rates come from the price service, and a newer request replaces an older one', async () => {
  const account = createAccount();
  // The rate of -1 has to be taken as missing, which is why the 7 of the price service is expected
  // at the end.
  const day = (received: string) =>
    success([{ time: 86_400, txs: 1, received, sent: '0', rates: { usd: -1 } }]);
  const late = createDeferred<ReturnType<typeof day>>();
  // The first request is left waiting for late, while the second gets its 2 coins at once.
  const answers = [late.promise, day('200000000')];
  const prices = new PriceService(async () => ({ market_data: { current_price: { usd: 7 } } }));
  const { dispatch, getState } = createTestStore(
    { blockchainGetAccountBalanceHistory: () => answers.shift()! },
    { state: createState({ wallet: { accounts: [account] } }), services: { prices } },
  );

  const older = dispatch(loadAccountBalanceHistory(account));
  await dispatch(loadAccountBalanceHistory(account));
  // The older answer comes last. Had it been stored, the balance would be 1 and not 2.
  late.resolve(day('100000000'));
  await older;
  expect(getState().wallet.graph.data).toMatchObject([{ data: [{ balance: '2', rates: { usd: 7 } }] }]);
});

interface HistoryRequest {
  groupBy: number;
  from?: number;
  to?: number;
}

/** An indexer that has seen a whole coin arrive at each of these times. */
const createHistory =
  (times: readonly number[]) =>
  ({ groupBy, from = 0, to = Number.POSITIVE_INFINITY }: HistoryRequest) => {
    const buckets = new Map<number, number>();
    // A Map keeps the order of insertion, so sorting first makes the buckets come out from oldest
    // to newest.
    for (const time of times.toSorted((a, b) => a - b)) {
      // With a groupBy of 3600, a payment at 7300 falls into the bucket that starts at 7200.
      const start = Math.floor(time / groupBy) * groupBy;
      if (time >= from && time <= to) buckets.set(start, (buckets.get(start) ?? 0) + 1);
    }
    return success(
      [...buckets].map(([time, txs]) => ({
        time,
        txs,
        received: String(10 ** 8 * txs),
        sent: '0',
        rates: {},
      })),
    );
  };

test('a long history comes in parts that a slow line can carry', async () => {
  const [start, hour] = [Date.UTC(2021, 0) / 1000, 3600];
  // 1300 payments an hour apart fill 54 whole days and 4 hours of a 55th.
  const getHistory = createHistory(Array.from({ length: 1300 }, (_, index) => start + index * hour));
  const account = createAccount({ history: { total: 1300 } });
  const sizes: number[] = [];
  const { dispatch, getState } = createTestStore(
    {
      blockchainGetAccountBalanceHistory: (request) => {
        const answer = getHistory(request);
        if (answer.success) sizes.push(answer.payload.length);
        return answer;
      },
    },
    { state: createState({ wallet: { accounts: [account] } }) },
  );
  await dispatch(loadAccountBalanceHistory(account));
  // The first answer holds the 55 days. Then 20 days of 24 payments make 480, as a 21st would
  // bring 504 and pass the limit of 500. Two such parts leave 1300 - 960 = 340 for the last.
  expect(sizes).toEqual([55, 480, 480, 340]);
  const days = getState().wallet.graph.data[0]!.data;
  expect(days).toHaveLength(55);
  expect(days.at(-1)?.balance).toBe('1300');
});

test.each(['UTC', 'Asia/Kolkata', 'America/New_York'])(
  'in the zone %s the graph, the list and the search agree on the day of a payment',
  async (zone) => {
    // The zone has to be set before the times below are parsed.
    vi.stubEnv('TZ', zone);
    onTestFinished(() => void vi.unstubAllEnvs());
    // Without an offset these are read as local time, so the same clock times are other moments in
    // each zone. In New York, 14 March 2021 has 23 hours, because summer time began that day.
    const times = ['03-15T00:00', '03-14T23:59', '03-14T12:00', '03-14T00:00', '03-13T23:59'];
    const transactions = times.map((time) =>
      createTransaction({ txid: time, blockTime: Date.parse(`2021-${time}`) / 1000 }),
    );
    const account = createAccount();
    const { dispatch, getState } = createTestStore(
      {
        blockchainGetAccountBalanceHistory: createHistory(transactions.map(({ blockTime }) => blockTime!)),
      },
      { state: createState({ wallet: { accounts: [account] } }) },
    );
    await dispatch(loadAccountBalanceHistory(account));
    const [history] = getState().wallet.graph.data;
    expect(history?.data).toMatchObject([
      { txs: 1, received: '1', balance: '1' },
      { txs: 3, received: '3', balance: '4' },
      { txs: 1, received: '1', balance: '5' },
    ]);
    // The history runs from oldest to newest, the list of payments the other way round.
    const days = history!.data.map(({ time }) => format(fromUnixTime(time), 'yyyy-MM-dd')).reverse();
    const groups = [...groupTransactionsByDay(transactions).values()];
    expect(groups).toEqual(
      days.map((day) =>
        filterTransactionsByQuery(transactions, { outputLabels: {}, addressLabels: {} }, day),
      ),
    );
    // The comparison above would also pass if both sides were wrong in the same way, so the sizes
    // are checked by themselves.
    expect(groups.map(({ length }) => length)).toEqual([1, 3, 1]);
  },
);
