import type { AppState } from '../../state/AppState.ts';

/** What a notification needs to name a transaction and its account. */
export const selectTransactionContext = ({ devices, wallet }: AppState) => ({
  devices,
  accounts: wallet.accounts,
  transactions: wallet.transactions,
  blockchain: wallet.blockchain,
});
