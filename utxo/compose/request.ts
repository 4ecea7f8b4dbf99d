/*
 * Sorts the requested outputs by what they leave open: which one takes the remainder, and which
 * already have their script's content.
 */
import type { CompleteOutput, ComposeOutput } from './types.ts';

const isMax = ({ type }: ComposeOutput): boolean => type === 'send-max' || type === 'send-max-noaddress';

/** Finds the one output that takes whatever remains. */
export function getMax(outputs: ComposeOutput[]): { id: number; exists: boolean } {
  const id = outputs.findIndex(isMax);
  // With no match both searches give -1 and the check passes; matches at 0 and 2 differ and throw.
  if (id !== outputs.findLastIndex(isMax)) throw new Error('TWO-SEND-MAX');
  return { id, exists: id >= 0 };
}

const isComplete = (output: ComposeOutput): output is CompleteOutput =>
  output.type === 'complete' || output.type === 'send-max' || output.type === 'opreturn';

export const splitByCompleteness = (
  outputs: ComposeOutput[],
): { complete: CompleteOutput[]; incomplete: ComposeOutput[] } => ({
  complete: outputs.filter(isComplete),
  incomplete: outputs.filter((output) => !isComplete(output)),
});
