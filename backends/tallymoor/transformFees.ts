import { need, readAmount, readRecords } from '../fields.ts';
import type { FeeEstimate } from '../messages.ts';

/** In the places of the blocks that were asked for. Servers leave out single estimates, but one has to be there. */
export const transformFees = (answer: unknown): FeeEstimate[] => {
  const estimates = readRecords(answer).map(({ feePerUnit, feePerTx, feeLimit }) => ({
    feePerUnit: readAmount(feePerUnit) ?? '',
    feePerTx: readAmount(feePerTx),
    feeLimit: readAmount(feeLimit),
  }));
  return need(estimates.some(({ feePerUnit }) => feePerUnit) ? estimates : undefined);
};
