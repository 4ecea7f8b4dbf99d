import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { getDiscoveryForDevice } from '../../utils/discovery/getDiscovery.ts';
import { isDiscoveryRunning } from '../../utils/discovery/getDiscoveryStatus.ts';

/** Why the passphrase is asked for a second time, if it is: nothing was found, in all coins or in those that answered. */
export const useAuthConfirmation = (device: AppDevice): 'empty' | 'unread' | undefined =>
  useSelector((state) => {
    const record = getDiscoveryForDevice(state);
    const isUnconfirmed =
      record?.authConfirm && (isDiscoveryRunning(record) || record.status === DiscoveryStatus.COMPLETED);
    if (!isUnconfirmed && !device.authConfirm) return undefined;
    return record?.failed.length ? 'unread' : 'empty';
  });
