import type { AccountIdentity } from '../../state/wallet/Account.ts';
import type { Thunk } from '../Thunk.ts';
import { fetchTransactions } from './fetchTransactions.ts';

/** Loads what is missing of an account's history, without the loading state. Rejects unless all of it came. */
export const fetchAllTransactions = (account: AccountIdentity): Thunk<Promise<void>> =>
  fetchTransactions(account, 2, undefined, true, true);
