import { CustomError } from '../CustomError.ts';
import { readId } from '../fields.ts';

/** The id in a server's reply to a broadcast: without one, nothing says that the server has taken it. */
export const requireTxid = (answer: unknown): string => {
  const txid = readId(answer);
  if (txid) return txid;
  throw new CustomError(
    'transaction_unconfirmed',
    "The server didn't confirm the transaction. Check the account's history before you send it again.",
  );
};
