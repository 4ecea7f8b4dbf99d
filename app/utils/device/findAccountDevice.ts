import type { AppDevice } from '../../state/AppDevice.ts';
import type { Account } from '../../state/wallet/Account.ts';

/** The wallet that an account belongs to. */
export const findAccountDevice = (
  { deviceState }: Pick<Account, 'deviceState'>,
  devices: readonly AppDevice[],
): AppDevice | undefined => devices.find(({ state }) => state === deviceState);
