import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import { getNextTimestamp } from '../../utils/device/sortDevices.ts';
import { mergeDevice } from './mergeDevice.ts';
import { isOutOfReach, isPassphraseOff } from './passphraseState.ts';

const createRecord = (device: DeviceReport, devices: AppDevice[]): AppDevice => ({
  ...device,
  // The core may know a wallet of an earlier call: here it counts only once this record is authorised.
  state: undefined,
  useEmptyPassphrase: !device.features || isPassphraseOff(device),
  remember: false,
  connected: true,
  available: !!device.features,
  authConfirm: false,
  instance: device.features?.passphrase_protection ? 1 : undefined,
  buttonRequests: [],
  metadata: { status: 'disabled' },
  ts: getNextTimestamp(devices),
});

/** Takes in a device that was plugged in or acquired, with all its wallets that are known. */
export const connectDevice = (devices: AppDevice[], device: DeviceReport): AppDevice[] => {
  const isOnPath = ({ path }: AppDevice) => !!path && path === device.path;
  if (!device.features) return devices.some(isOnPath) ? devices : [...devices, createRecord(device, devices)];

  // A device in its bootloader has no id: it is nobody's.
  const isOwn = ({ features, id }: AppDevice) => !!features && !!id && id === device.id;
  const others = devices.filter((known) => !isOwn(known) && !isOnPath(known));
  const wallets = devices.filter(isOwn).map((wallet) => ({
    ...mergeDevice(wallet, device),
    connected: true,
    available: !isOutOfReach(wallet, device),
  }));
  const isUsable = wallets.some(({ available }) => available);
  return [...others, ...wallets, ...(isUsable ? [] : [createRecord(device, devices)])];
};
