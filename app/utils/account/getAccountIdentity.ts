import type { AccountIdentity } from '../../state/wallet/Account.ts';

export const getAccountIdentity = ({
  descriptor,
  symbol,
  deviceState,
}: AccountIdentity): AccountIdentity => ({
  descriptor,
  symbol,
  deviceState,
});
