export { EMPTY_SCRIPT, varSliceSize, vectorSize } from './parts.ts';
export { isCoinbaseHash, TransactionBase } from './TransactionBase.ts';
