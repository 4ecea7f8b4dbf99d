// An entry point of its own, without the workers: the renderer only needs the descriptions of transactions.
export { transformTransaction as describeLedgerTransaction } from './ripple/transformTransaction.ts';
export { transformTransaction as describeIndexedTransaction } from './tallymoor/transformTransaction.ts';
