/*
 * Stores one edited label in its encrypted file and then shows it. The thunk sees to a provider,
 * finds the file that the edit belongs to, and queues reading, editing, encrypting and writing as
 * one task, so that no other load or save of that file gets in between. A step that fails ends the
 * task with its result, which is reported once at the end.
 */
import { toResult } from '../../services/labeling/AbstractMetadataProvider.ts';
import type { MetadataAddPayload } from '../../state/MetadataState.ts';
import { encryptAesGcm } from '../../utils/labeling/labelCipher.ts';
import { editLabels } from '../../utils/labeling/labelContents.ts';
import type { Thunk } from '../Thunk.ts';
import { initMetadata } from './initMetadata.ts';
import {
  enqueueForFile,
  getLabelFile,
  isLabelingActive,
  type LabelFile,
  readLabelFile,
  showLabels,
} from './labelFiles.ts';
import { MetadataErrorMessage } from './metadataActions.ts';
import { getProvider, handleMetadataError } from './providerActions.ts';

const findFile =
  (edit: MetadataAddPayload): Thunk<LabelFile | undefined> =>
  (dispatch, getState) => {
    if (edit.type === 'walletLabel') return dispatch(getLabelFile(edit.deviceState));
    const account = getState().wallet.accounts.find(({ key }) => key === edit.accountKey);
    if (!account) return undefined;
    // Compares whole transactions: clearing output 1 is skipped if the transaction has no labels,
    // but is written if only output 0 has one. A skipped edit makes addMetadata return false
    // without a message.
    const removesNothing =
      edit.type === 'outputLabel' && !edit.value && !account.metadata.outputLabels[edit.txid];
    return removesNothing ? undefined : dispatch(getLabelFile(account.deviceState, account));
  };

/**
 * Saves one label, and tells whether it did. The file is read first, since another computer may have changed
 * it; the state shows only what has been stored.
 */
export const addMetadata =
  (edit: MetadataAddPayload): Thunk<Promise<boolean>> =>
  async (dispatch) => {
    // A refresh may have found the sign-in ended while the user was typing.
    if (!dispatch(getProvider())) await dispatch(initMetadata(true));
    // Looked up after the set-up, which may have just fetched the master key that getLabelFile
    // needs.
    const file = dispatch(findFile(edit));
    if (!file) return false;
    const provider = dispatch(getProvider());

    const result = await dispatch(
      enqueueForFile<void>(file, async () => {
        // Returned as a failure from within the task, so that it reaches the user like any other
        // failed save.
        if (!provider)
          return { success: false, code: 'OTHER_ERROR', error: 'No place for labels is connected' };
        const stored = await readLabelFile(provider, file);
        if (!stored.success) return stored;
        const contents = editLabels(stored.payload, edit);
        const bytes = await toResult(() => encryptAesGcm(contents, file.aesKey));
        if (!bytes.success) return bytes;
        const written = await provider.setFileContent(file.fileName, bytes.payload);
        // If labeling was switched off during the write, the state is left alone, though the save
        // still counts as done.
        if (written.success && dispatch(isLabelingActive(file.deviceState, provider)))
          dispatch(showLabels(file, contents, '@metadata/account-add'));
        return written;
      }),
    );
    if (!result.success) dispatch(handleMetadataError(result, MetadataErrorMessage.SAVE, provider));
    return result.success;
  };
