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
      if (getState().orvel.online) void dispatch(fetchMetadata(deviceState, true));
    };
    refreshTimers.set(deviceState, setInterval(refresh, REFRESH_INTERVAL));
  };

/** Loads the labels of a wallet and its accounts, and from then on again every three minutes. */
export const fetchMetadata =
  (deviceState: string, isRefresh = false): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const provider = dispatch(getProvider());
    if (!provider) return;
    const isActive = () => dispatch(isLabelingActive(deviceState, provider));
    if (!isActive()) {
      const { refreshTimers } = getSession(getState);
      clearInterval(refreshTimers.get(deviceState));
      refreshTimers.delete(deviceState);
      return;
    }

    const load = async (file: LabelFile) => {
      const result = await readLabelFile(provider, file);
      if (result.success && isActive())
        dispatch(showLabels(file, result.payload, '@metadata/account-loaded'));
      return result;
    };
    const details = await provider.getProviderDetails();
    if (!details.success && details.code === 'AUTH_ERROR') {
      // No refresh would bring the sign-in back.
      if (provider !== dispatch(getProvider())) return;
      if (isRefresh) dispatch(dropProvider(false));
      else dispatch(handleMetadataError(details, MetadataErrorMessage.LOAD, provider));
      return;
    }
    // A drive that is out of reach is tried again at the next refresh, or when the wallet is selected.
    const files = details.success ? dispatch(listFiles(deviceState)) : [];
    const { unread } = getSession(getState);
    if (details.success) unread.delete(deviceState);
    else unread.add(deviceState);
    const results = await Promise.all(files.map((file) => dispatch(enqueueForFile(file, () => load(file)))));
    if (!isActive()) return;

    const failure = results.find((result) => !result.success);
    if (!failure) dispatch(keepFresh(deviceState));
    else if (isRefresh) dispatch(dropProvider(false));
    else dispatch(handleMetadataError(failure, MetadataErrorMessage.LOAD, provider));
  };

/** After a discovery. One that had nothing to do is the first since the start for a remembered wallet. */
export const fetchMissingMetadata =
  (deviceState: string, hasNewAccounts: boolean): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { refreshTimers, unread } = getSession(getState);
    if (hasNewAccounts || !refreshTimers.has(deviceState) || unread.has(deviceState))
      await dispatch(fetchMetadata(deviceState));
  };
