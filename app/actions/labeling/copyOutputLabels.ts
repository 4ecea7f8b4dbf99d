import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';
import { addMetadata } from './addMetadata.ts';

const getCopies = perStore(() => ({ last: Promise.resolve() }));

const copyNow =
  (prevTxid: string, txid: string, originals: number[]): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    for (const { key: accountKey, metadata } of getState().wallet.accounts) {
      for (const [outputIndex, original] of originals.entries()) {
        const value = metadata.outputLabels[prevTxid]?.[original];
        // Without a provider a save would ask for one, out of the blue.
        if (!value || !getState().metadata.provider) continue;
        const defaultValue = `${txid}-${outputIndex}`;
        await dispatch(
          addMetadata({ type: 'outputLabel', accountKey, txid, outputIndex, defaultValue, value }),
        );
      }
    }
  };

/**
 * Gives a fee bump the labels of its original, in every account that has some. The original keeps them: it may
 * still be the one that is mined. Of two quick bumps, the second waits for the labels of the first.
 *
 * @param originals for each new output, its index in the original
 */
export const copyOutputLabels =
  (prevTxid: string, txid: string, originals: number[]): Thunk<Promise<void>> =>
  (dispatch, getState) => {
    const copy = () => dispatch(copyNow(prevTxid, txid, originals));
    const copies = getCopies(getState);
    copies.last = copies.last.then(copy, copy);
    return copies.last;
  };
