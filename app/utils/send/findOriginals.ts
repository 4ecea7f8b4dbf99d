import type { TxOutputType } from '@orvel/connect';
import type { RbfOutput, RbfParams } from '../../state/wallet/WalletTransaction.ts';

const isSameOutput = (output: TxOutputType, old: RbfOutput) => {
  if (output.script_type === 'PAYTOOPRETURN') return old.type === 'opreturn';
  if (output.address_n) return old.type === 'change';
  return old.type === 'payment' && old.address === output.address;
};

/** For each output of a fee bump, its index in the replaced transaction; -1 for a new one. */
export const findOriginals = (outputs: TxOutputType[], replaced: RbfParams): number[] => {
  const taken = new Set<number>();
  return outputs.map((output) => {
    const place = replaced.outputs.findIndex((old, index) => !taken.has(index) && isSameOutput(output, old));
    taken.add(place);
    return place;
  });
};
