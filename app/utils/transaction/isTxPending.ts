interface WithHeight {
  blockHeight?: number;
}

/** Whether a transaction waits for its block. */
export const isTxPending = (transaction?: WithHeight): boolean =>
  !!transaction && !(transaction.blockHeight && transaction.blockHeight > 0);
