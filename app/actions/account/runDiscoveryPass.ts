/*
 * Asks the core for one bundle of accounts and turns each outcome into a new account in the store
 * or an entry in the record's failures. Outcomes come from progress events, from the final answer
 * or from the refusal of the whole bundle, and go through one function that takes the item off a
 * map of open places, so a place is settled once at most. The result steers the caller's loop: a
 * failure ends the asking, while nothing lets it build the next bundle.
 */
import { type AccountInfo, type BrenikConnectClient, type CommonParams, UI } from '@orvel/connect';
import type { DiscoveryRecord, FailedAccount } from '../../state/wallet/DiscoveryRecord.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import type { BundleItem } from '../../utils/discovery/buildDiscoveryBundle.ts';
import { completeAccountInfo, countWaiting } from '../../utils/send/completeAccountInfo.ts';
import { findIncoming } from '../../utils/send/findIncoming.ts';
import type { Thunk } from '../Thunk.ts';
import { createAccount } from './accountActions.ts';
import { updateDiscoveryProgress } from './discoveryActions.ts';
import { adoptRecentPayments } from './loadFirstPage.ts';

export interface Failure {
  error: string;
  code?: string;
}

export interface DiscoveryRun {
  /** The wallet to call. */
  params: Pick<CommonParams, 'device' | 'useEmptyPassphrase'>;
  /** Nothing once the wallet is forgotten. */
  getRecord(): DiscoveryRecord | undefined;
}

type Outcome = { response: AccountInfo } | Pick<FailedAccount, 'error' | 'fwException'>;

const handleBundleProgress =
  (run: DiscoveryRun, item: BundleItem, outcome: Outcome): Thunk =>
  (dispatch, getState) => {
    const record = run.getRecord();
    // An outcome that comes after a stop, or for a coin no longer among the record's networks, is
    // dropped and leaves the count and the failures as they were.
    if (record?.status !== DiscoveryStatus.RUNNING || !record.networks.includes(item.coin)) return;
    const { deviceState, failed, authConfirm } = record;
    const common = { deviceState, bundleSize: record.bundleSize - 1 };
    const fail = (failure: Exclude<Outcome, { response: AccountInfo }>) => {
      const { index, coin: symbol, accountType } = item;
      const entry = { index, symbol, accountType, ...failure };
      dispatch(updateDiscoveryProgress({ ...common, failed: [...failed, entry] }));
    };
    if (!('response' in outcome)) {
      fail(outcome);
      return;
    }
    // An error thrown while an account is made is recorded as that item's failure, so the rest of
    // the bundle can still be settled.
    try {
      const { response } = outcome;
      const { accounts } = getState().wallet;
      const rows = response.history.transactions;
      const incoming = findIncoming({ ...response, symbol: item.coin }, accounts, rows);
      const info = completeAccountInfo(countWaiting(response), incoming);
      const { payload } = createAccount(deviceState, item, info);
      dispatch({ type: '@account/create', payload });
      dispatch(adoptRecentPayments(payload));
    } catch (error) {
      fail({ error: (error as Error).message });
      return;
    }
    // A passphrase that opens a used wallet was typed right.
    dispatch(updateDiscoveryProgress({ ...common, authConfirm: authConfirm && outcome.response.empty }));
  };

/**
 * Text that can't be parsed gives an empty list, and the pass then returns the original failure.
 */
const readFirmwareRejections = (text: string): [number, Outcome][] => {
  try {
    const list = JSON.parse(text) as { index: number; exception: string }[];
    return list.map(({ index, exception }) => [index, { error: exception, fwException: exception }]);
  } catch {
    return [];
  }
};

/** The core refuses a whole bundle for some of its items: these, by their places. */
const findRejections = async (
  connect: BrenikConnectClient,
  bundle: readonly BundleItem[],
  { code, error }: Failure,
): Promise<[number, Outcome][]> => {
  if (code === 'Method_Discovery_BundleException') {
    // Places outside the bundle are dropped: with three items, a rejection at 5 is ignored.
    return readFirmwareRejections(error).filter(([index]) => bundle[index]);
  }
  if (code !== 'Backend_NotSupported') return [];
  // The error doesn't say which coin has no server. This request needs one too, and connects to none.
  const answers = await Promise.all(
    bundle.map(({ coin }) => connect.blockchainEstimateFee({ coin, request: { feeLevels: 'preloaded' } })),
  );
  // If only the second of three coins gets the same code here, the result is one entry, for place
  // 1, with the bundle's own error text.
  return answers.flatMap((answer, index): [number, Outcome][] =>
    !answer.success && answer.payload.code === code ? [[index, { error }]] : [],
  );
};

/** Asks for a bundle of accounts and creates each as it arrives. Gives the failure that ends the discovery. */
export const runDiscoveryPass =
  (run: DiscoveryRun, bundle: BundleItem[]): Thunk<Promise<Failure | undefined>> =>
  async (dispatch, _getState, { connect }) => {
    // Keyed by place in the bundle, the number by which events, answers and rejections name an
    // item.
    const open = new Map(bundle.entries());
    const settle = (index: number, outcome: Outcome) => {
      const item = open.get(index);
      open.delete(index);
      if (item) dispatch(handleBundleProgress(run, item, outcome));
    };
    const onProgress = (event: { progress: number; response?: AccountInfo | null; error?: string }) => {
      const { progress, response, error = 'unknown error' } = event;
      settle(progress, response ? { response } : { error });
    };

    connect.on(UI.BUNDLE_PROGRESS, onProgress);
    // The listener goes even when the call throws, or it would take a later bundle's events for
    // this one's places.
    const answer = await connect
      .getAccountInfo({ ...run.params, bundle, keepSession: true, skipFinalReload: true })
      .finally(() => connect.off(UI.BUNDLE_PROGRESS, onProgress));

    if (answer.success) {
      // An item without an outcome would be asked for again and again.
      for (const progress of open.keys()) onProgress({ progress, response: answer.payload[progress] });
      return undefined;
    }
    const rejections = await findRejections(connect, bundle, answer.payload);
    for (const [index, outcome] of rejections) settle(index, outcome);
    // With some items recorded as failed, the others that are still open are left to the caller's
    // next bundle.
    return rejections.length ? undefined : answer.payload;
  };
