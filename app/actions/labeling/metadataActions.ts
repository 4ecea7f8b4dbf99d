import type { Account } from '../../state/wallet/Account.ts';
import { findAccountDevice } from '../../utils/device/findAccountDevice.ts';
import { getAccountLabels } from '../../utils/labeling/labelContents.ts';
import { deriveFileKeys } from '../../utils/labeling/labelKeys.ts';
import type { ActionOf } from '../AppAction.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

export const MetadataErrorMessage = {
  SAVE: 'Failed to save labeling data',
  LOAD: 'Failed to load labeling data',
  CONNECT: 'Failed to connect to labeling provider',
} as const;

/** Opens the editor of one label, which closes any other. */
export const setEditing = (payload?: string): ActionOf<'@metadata/set-editing'> => ({
  type: '@metadata/set-editing',
  payload,
});

/** The account with the name and key of its file, if its wallet has a master key. */
export const setAccountMetadataKey =
  <Record extends Account>(account: Record): Thunk<Record> =>
  (dispatch, getState) => {
    const wallet = findAccountDevice(account, getState().devices)?.metadata;
    if (wallet?.status !== 'enabled') return account;
    try {
      const keys = deriveFileKeys(wallet.key, account.metadata.key);
      return { ...account, metadata: { ...account.metadata, ...keys } };
    } catch {
      // The error's own text would quote the key.
      dispatch(
        addToast({ type: 'error', error: `${MetadataErrorMessage.SAVE}: The wallet's key is damaged` }),
      );
      return account;
    }
  };

/** Takes the labels out of the state. The files stay as they are. */
export const wipeMetadata =
  (removeKeys = false): Thunk =>
  (dispatch, getState) => {
    const keys = removeKeys && { fileName: '', aesKey: '' };
    for (const account of getState().wallet.accounts) {
      const metadata = { ...account.metadata, ...getAccountLabels({}), ...keys };
      dispatch({ type: '@metadata/account-add', payload: { ...account, metadata } });
    }
    for (const { state: deviceState, metadata: before } of getState().devices) {
      if (!deviceState) continue;
      const kept = before.status === 'enabled' ? { ...before, walletLabel: '' } : before;
      const metadata = removeKeys ? ({ status: 'disabled' } as const) : kept;
      dispatch({ type: '@metadata/set-device-metadata', payload: { deviceState, metadata } });
    }
  };

export const disableMetadata = (): Thunk => (dispatch) => {
  dispatch({ type: '@metadata/disable' });
  dispatch(wipeMetadata(true));
};
