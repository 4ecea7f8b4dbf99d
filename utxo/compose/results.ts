/*
 * Turns a coin selection into the result objects handed to the caller. Both kinds share one
 * conversion, and only the final one carries the transaction.
 */
import type { Selection } from './coinselect.ts';
import type { ComposedTransaction, ComposeError, FinalResult, NonfinalResult } from './types.ts';

export const empty: ComposeError = { type: 'error', error: 'EMPTY' };

/**
 * Only the two fee figures become text here; the rest passes through unchanged.
 */
const toEstimate = ({ fee, feePerByte, bytes, max, totalSpent }: Selection) => ({
  fee: fee.toString(),
  feePerByte: feePerByte.toString(),
  bytes,
  max,
  totalSpent,
});

export const getNonfinalResult = (selection: Selection): NonfinalResult => ({
  type: 'nonfinal',
  ...toEstimate(selection),
});

export const getFinalResult = (selection: Selection, transaction: ComposedTransaction): FinalResult => ({
  type: 'final',
  ...toEstimate(selection),
  transaction,
});
