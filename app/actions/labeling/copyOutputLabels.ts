import type { Thunk } from '../Thunk.ts';
import { addMetadata } from './addMetadata.ts';

/** The last copy, by store. */
const copies = new WeakMap<object, Promise<unknown>>();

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
    const copied = (copies.get(getState) ?? Promise.resolve()).then(copy, copy);
    copies.set(getState, copied);
    return copied;
  };
