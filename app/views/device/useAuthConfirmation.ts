import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { selectDiscovery } from '../../utils/discovery/findDiscovery.ts';
import { isDiscoveryRunning } from '../../utils/discovery/getDiscoveryStatus.ts';

/** Whether the passphrase is asked for a second time, because its wallet is empty. */
export const useAuthConfirmation = (device: AppDevice): boolean =>
  useSelector((state) => {
    const record = selectDiscovery(state);
    const isUnconfirmed =
      record?.authConfirm && (isDiscoveryRunning(record) || record.status === DiscoveryStatus.COMPLETED);
    return !!(isUnconfirmed || device.authConfirm);
  });
