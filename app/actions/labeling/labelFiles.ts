import {
  type AbstractMetadataProvider,
  type ProviderResult,
  toResult,
} from '../../services/labeling/AbstractMetadataProvider.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { findAccountDevice } from '../../utils/device/findAccountDevice.ts';
import { decryptAesGcm } from '../../utils/labeling/labelCipher.ts';
import { getAccountLabels, joinLabels, type LabelContents } from '../../utils/labeling/labelContents.ts';
import type { LabelFileKeys } from '../../utils/labeling/labelKeys.ts';
import type { Thunk } from '../Thunk.ts';
import { getSession } from './labelingSession.ts';
import { setAccountMetadataKey } from './metadataActions.ts';
import { getProvider } from './providerActions.ts';

/** The file of an account or, without one, of the wallet itself. */
export interface LabelFile extends LabelFileKeys {
  deviceState: string;
  accountKey?: string;
}

/** Nothing for a wallet without a master key. */
export const getLabelFile =
  (deviceState: string, account?: Account): Thunk<LabelFile | undefined> =>
  (dispatch, getState) => {
    const wallet = findAccountDevice({ deviceState }, getState().devices)?.metadata;
    if (wallet?.status !== 'enabled') return undefined;
    const { fileName, aesKey } = account ? dispatch(setAccountMetadataKey(account)).metadata : wallet;
    return { deviceState, accountKey: account?.key, fileName, aesKey };
  };

/** Runs the loads and saves of a file one after the other, so that none undoes a newer one. */
export const enqueueForFile =
  <Payload>(
    { fileName }: LabelFile,
    task: () => Promise<ProviderResult<Payload>>,
  ): Thunk<Promise<ProviderResult<Payload>>> =>
  (_dispatch, getState) => {
    const { queues } = getSession(getState);
    const result = (queues.get(fileName) ?? Promise.resolve()).then(task);
    queues.set(
      fileName,
      result.then(
        () => {},
        () => {},
      ),
    );
    return result;
  };

/** A file that doesn't exist is an empty one. Of several, each may hold labels that the others lack. */
export const readLabelFile = async (
  provider: AbstractMetadataProvider,
  { fileName, aesKey }: LabelFile,
): Promise<ProviderResult<LabelContents>> => {
  const files = await provider.getFileContents(fileName);
  if (!files.success) return files;
  return toResult(async () => {
    const contents = files.payload.map((bytes) => decryptAesGcm(bytes, aesKey) as Promise<LabelContents>);
    const read = await Promise.allSettled(contents);
    // The older ones are there by accident, and don't keep anybody from the newest.
    await contents.at(-1);
    return read
      .flatMap((result) => (result.status === 'fulfilled' ? [result.value] : []))
      .reduce(joinLabels, {});
  });
};

/** False once labeling was switched off, the wallet forgotten or the provider disconnected. */
export const isLabelingActive =
  (deviceState: string, provider: AbstractMetadataProvider): Thunk<boolean> =>
  (dispatch, getState) =>
    getState().metadata.enabled &&
    findAccountDevice({ deviceState }, getState().devices)?.metadata.status === 'enabled' &&
    dispatch(getProvider()) === provider;

/** Puts what a file holds into the state. */
export const showLabels =
  (
    { deviceState, accountKey }: LabelFile,
    contents: LabelContents,
    type: '@metadata/account-loaded' | '@metadata/account-add',
  ): Thunk =>
  (dispatch, getState) => {
    if (!accountKey) {
      const walletLabel = contents.walletLabel ?? '';
      dispatch({ type: '@metadata/wallet-loaded', payload: { deviceState, walletLabel } });
      return;
    }
    const account = getState().wallet.accounts.find(({ key }) => key === accountKey);
    if (!account) return;
    dispatch({
      type,
      payload: { ...account, metadata: { ...account.metadata, ...getAccountLabels(contents) } },
    });
  };
