/*
 * Picks the graph entries of the given accounts, has a worker sum them over the selected range,
 * and returns the points with their ticks and loading state. The inputs are gathered in one
 * memoised `request`, and each reply is stored together with the request it answers. Whether the
 * hook is loading follows from comparing the two, so no separate flag has to be kept in step.
 */
import { useEffect, useMemo, useState } from 'react';
import { setSelectedRange } from '../actions/wallet/graphActions.ts';
import { createGraphWorker } from '../services/createGraphWorker.ts';
import type { GraphWorkerMessage } from '../services/graph.worker.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { GraphData } from '../state/wallet/GraphState.ts';
import { isSameAccount } from '../utils/account/accountIdentity.ts';
import type { AggregatedGraphEntry, GraphType } from '../utils/graph/aggregateBalanceHistory.ts';
import { getGraphDataForInterval, getPresetRange, getRangeTicks } from '../utils/graph/graphRanges.ts';
import { useActions } from './useActions.ts';
import { useSelector } from './useSelector.ts';

/**
 * One shared array, so that the ticks aren't computed again on each render without points.
 */
const NO_POINTS: AggregatedGraphEntry[] = [];

/** Copying all 46 currencies of every day to the worker would itself hold the page. */
const keepCurrency = ({ data }: GraphData, currency: string) => ({
  data: data.map(({ rates, ...day }) => ({
    ...day,
    rates: rates?.[currency] ? { [currency]: rates[currency] } : {},
  })),
});

/** The history of accounts over the selected range, summed in a worker. */
export const useGraphPoints = (accounts: readonly Account[], type: GraphType) => {
  const actions = useActions({ setSelectedRange });
  // `filter` builds a new array on every run; the shallow comparison keeps the earlier one while
  // its entries are the same, and with it `request`.
  const entries = useSelector(({ wallet }) =>
    wallet.graph.data.filter((entry) => accounts.some((account) => isSameAccount(account, entry.account))),
  );
  const { selectedRange, localCurrency } = useSelector(({ wallet }) => ({
    selectedRange: wallet.graph.selectedRange,
    localCurrency: wallet.settings.localCurrency,
  }));
  const request = useMemo(
    () => ({ entries, selectedRange, localCurrency }),
    [entries, selectedRange, localCurrency],
  );
  const [reply, setReply] = useState<{ request: unknown; points?: AggregatedGraphEntry[] }>();

  useEffect(() => {
    const { entries, selectedRange, localCurrency } = request;
    const { label, endDate, groupBy } = selectedRange;
    if (label !== 'range' && endDate && endDate < new Date()) {
      // Midnight has passed since it was chosen.
      actions.setSelectedRange(getPresetRange(label));
      // The new range changes `request` and so runs this effect again; going on would start a
      // worker for a range about to be replaced.
      return;
    }
    // No reply carries this request yet, so `isLoading` stays true until an entry changes and the
    // effect runs again.
    if (entries.some(({ isLoading }) => isLoading)) return;

    const history = getGraphDataForInterval(entries, selectedRange).map((entry) =>
      keepCurrency(entry, localCurrency),
    );
    const worker = createGraphWorker();
    // Also the effect's cleanup: without handlers, an outdated worker can't store its result over
    // a newer one.
    const stop = () => {
      worker.onmessage = worker.onerror = null;
      worker.terminate();
    };
    const finish = (points?: AggregatedGraphEntry[]) => {
      stop();
      setReply({ request, points });
    };
    worker.onmessage = ({ data }) => finish(data);
    // A reply without points marks a failed worker.
    worker.onerror = () => finish();
    worker.postMessage({ history, groupBy, type } satisfies GraphWorkerMessage);
    return stop;
  }, [request, type, actions]);

  // Compared by identity, so an old reply stops counting in the very render that brings a new
  // request.
  const isLoading = reply?.request !== request;
  const points = (!isLoading && reply.points) || NO_POINTS;
  const xTicks = useMemo(() => getRangeTicks(selectedRange, points), [selectedRange, points]);
  // `every` holds for an empty list, so without the length check an account with no entries would
  // look failed.
  const haveAllFailed = entries.length > 0 && entries.every(({ error }) => error);
  const isFailed = haveAllFailed || (!isLoading && !reply.points);
  return { entries, points, xTicks, selectedRange, localCurrency, isLoading, isFailed };
};
