import type { AccountIdentity } from '../../state/wallet/Account.ts';

export const isSameAccount = (a: AccountIdentity, b: AccountIdentity): boolean =>
  a.descriptor === b.descriptor && a.symbol === b.symbol && a.deviceState === b.deviceState;
