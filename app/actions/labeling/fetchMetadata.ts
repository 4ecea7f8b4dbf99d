import type { ProviderFailure } from '../../services/labeling/AbstractMetadataProvider.ts';
import type { Thunk } from '../Thunk.ts';
import {
  enqueueForFile,
  getLabelFile,
  isLabelingActive,
  type LabelFile,
  readLabelFile,
  showLabels,
} from './labelFiles.ts';
import { getSession } from './labelingSession.ts';
import { MetadataErrorMessage } from './metadataActions.ts';
import { dropProvider, getProvider, handleMetadataError } from './providerActions.ts';

export const REFRESH_INTERVAL = 180_000;

const listFiles =
  (deviceState: string): Thunk<LabelFile[]> =>
  (dispatch, getState) => {
    const accounts = getState().wallet.accounts.filter((account) => account.deviceState === deviceState);
    return [undefined, ...accounts].flatMap((account) => dispatch(getLabelFile(deviceState, account)) ?? []);
  };

const keepFresh =
  (deviceState: string): Thunk =>
  (dispatch, getState) => {
    const { refreshTimers } = getSession(getState);
    if (refreshTimers.has(deviceState)) return;
    const refresh = () => {
      if (getState().orvel.online) void dispatch(fetchMetadata(deviceState));
    };
    refreshTimers.set(deviceState, setInterval(refresh, REFRESH_INTERVAL));
  };

/**
 * Loads the labels of a wallet and its accounts, and from then on again every three minutes. Files that can't be read
 * keep the labels that they have, until that refresh or until the wallet is selected.
 */
export const fetchMetadata =
  (deviceState: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const provider = dispatch(getProvider());
    if (!provider) return;
    const { refreshTimers, unread } = getSession(getState);
    const isActive = () => dispatch(isLabelingActive(deviceState, provider));
    if (!isActive()) {
      clearInterval(refreshTimers.get(deviceState));
      refreshTimers.delete(deviceState);
      return;
    }

    const isFirst = !refreshTimers.has(deviceState);
    const wasRead = !isFirst && !unread.has(deviceState);
    const load = async (file: LabelFile) => {
      const result = await readLabelFile(provider, file);
      if (result.success && isActive())
        dispatch(showLabels(file, result.payload, '@metadata/account-loaded'));
      return result;
    };
    const details = await provider.getProviderDetails();
    const files = details.success ? dispatch(listFiles(deviceState)) : [];
    const results = await Promise.all(files.map((file) => dispatch(enqueueForFile(file, () => load(file)))));
    if (!isActive()) return;

    const failures = [details, ...results].flatMap((result) => (result.success ? [] : [result]));
    if (failures.length) unread.add(deviceState);
    else unread.delete(deviceState);
    const tell = (failure: ProviderFailure) =>
      dispatch(handleMetadataError(failure, MetadataErrorMessage.LOAD, provider));
    const ended = failures.find(({ code }) => code === 'AUTH_ERROR');
    if (ended) {
      // No refresh would bring the sign-in back. Whoever sees their labels hears of it with the next edit.
      if (wasRead) dispatch(dropProvider());
      else tell(ended);
      return;
    }
    dispatch(keepFresh(deviceState));
    // A drive that is out of reach as a whole needs no word: the user sees that by other signs.
    if (isFirst && details.success && failures[0]) tell(failures[0]);
  };

/** After a discovery. One that had nothing to do is the first since the start for a remembered wallet. */
export const fetchMissingMetadata =
  (deviceState: string, hasNewAccounts: boolean): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { refreshTimers, unread } = getSession(getState);
    if (hasNewAccounts || !refreshTimers.has(deviceState) || unread.has(deviceState))
      await dispatch(fetchMetadata(deviceState));
  };
