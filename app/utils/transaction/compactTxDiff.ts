interface Entry {
  txid: string;
  blockHeight?: number;
}

/** What a refresh does to the list of an account's transactions. */
export interface TxListChange<Transaction extends Entry, Stored extends Entry = Transaction> {
  newTransactions: Transaction[];
  add: Transaction[];
  remove: Stored[];
}

/** Leaves out what would be removed only to be added again as it is. */
export const compactTxDiff = <Transaction extends Entry, Stored extends Entry>(
  change: TxListChange<Transaction, Stored>,
): TxListChange<Transaction, Stored> => {
  const { newTransactions, add, remove } = change;
  const added = new Map(add.map(({ txid, blockHeight }) => [txid, blockHeight]));
  const same = new Set(
    remove
      .filter(({ txid, blockHeight }) => added.has(txid) && added.get(txid) === blockHeight)
      .map(({ txid }) => txid),
  );
  if (!same.size) return change;
  return {
    newTransactions,
    add: add.filter(({ txid }) => !same.has(txid)),
    remove: remove.filter(({ txid }) => !same.has(txid)),
  };
};
