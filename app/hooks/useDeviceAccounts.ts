import { getDeviceAccounts } from '../utils/account/findAccounts.ts';
import { useSelector } from './useSelector.ts';

/** The visible accounts of the selected wallet. */
export const useDeviceAccounts = () =>
  useSelector(({ orvel, wallet }) => getDeviceAccounts(orvel.device?.state, wallet.accounts));
