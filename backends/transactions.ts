// An entry of its own: whoever only describes transactions needs no workers.
export { transformTransaction as describeLedgerTransaction } from './ripple/transformTransaction.ts';
export { transformTransaction as describeIndexedTransaction } from './tallymoor/transformTransaction.ts';
