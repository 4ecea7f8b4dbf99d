import type { Account } from '../../reducers/wallet/accounts.ts';

/** What tells an account from every other. */
export type AccountIdentity = Pick<Account, 'descriptor' | 'symbol' | 'deviceState'>;

export const getAccountIdentity = ({
  descriptor,
  symbol,
  deviceState,
}: AccountIdentity): AccountIdentity => ({
  descriptor,
  symbol,
  deviceState,
});
