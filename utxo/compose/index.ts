export { coinselect } from './coinselect.ts';
export { composeTx } from './composeTx.ts';
export { convertInputs, convertOutputs, getScriptFromAddress } from './convert.ts';
export { createTransaction } from './createTransaction.ts';
export { Permutation } from './Permutation.ts';
export { getMax, splitByCompleteness } from './request.ts';
export { empty, getFinalResult, getNonfinalResult } from './results.ts';
