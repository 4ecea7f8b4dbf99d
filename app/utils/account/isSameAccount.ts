import type { AccountIdentity } from './getAccountIdentity.ts';

export const isSameAccount = (a: AccountIdentity, b: AccountIdentity): boolean =>
  a.descriptor === b.descriptor && a.symbol === b.symbol && a.deviceState === b.deviceState;
