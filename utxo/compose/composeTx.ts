import { coinselect } from './coinselect.ts';
import { createTransaction } from './createTransaction.ts';
import { splitByCompleteness } from './request.ts';
import { empty, getFinalResult, getNonfinalResult } from './results.ts';
import type { ComposeRequest, ComposeResult } from './types.ts';

/**
 * Composes an unsigned transaction from the outputs of an account. Every expected failure is an answer; only
 * a change address that the network doesn't know throws.
 */
export function composeTx(request: ComposeRequest): ComposeResult {
  const { utxos, outputs } = request;
  if (outputs.length === 0) return empty;
  if (utxos.length === 0) return { type: 'error', error: 'NOT-ENOUGH-FUNDS' };

  let selection: ReturnType<typeof coinselect>;
  try {
    selection = coinselect(request);
  } catch (error) {
    return { type: 'error', error: (error as Error).message };
  }
  if (selection.type === 'false') return { type: 'error', error: 'NOT-ENOUGH-FUNDS' };

  const { complete, incomplete } = splitByCompleteness(outputs);
  if (incomplete.length > 0) return getNonfinalResult(selection);
  const transaction = createTransaction(
    utxos,
    selection.inputs,
    complete,
    selection.outputs,
    request.basePath,
    request.changeId,
    request.changeAddress,
    request.network,
    request.skipPermutation,
  );
  return getFinalResult(selection, transaction);
}
