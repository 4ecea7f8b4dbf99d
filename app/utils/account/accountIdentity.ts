import type { AccountIdentity } from '../../state/wallet/Account.ts';

export const getAccountKey = (descriptor: string, symbol: string, deviceState: string): string =>
  `${descriptor}-${symbol}-${deviceState}`;

export const isSameAccount = (a: AccountIdentity, b: AccountIdentity): boolean =>
  a.descriptor === b.descriptor && a.symbol === b.symbol && a.deviceState === b.deviceState;

export const getAccountIdentity = ({
  descriptor,
  symbol,
  deviceState,
}: AccountIdentity): AccountIdentity => ({
  descriptor,
  symbol,
  deviceState,
});
