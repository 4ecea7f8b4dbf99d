import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import type { AppState } from '../../state/AppState.ts';
import { sortByTimestamp } from './sortDevices.ts';

/** The wallet that a device's question is about: only one of the selected device's wallets can be the selected one. */
export const findAskingWallet = (
  { orvel, devices }: AppState,
  { path }: DeviceReport,
): AppDevice | undefined =>
  orvel.device?.path === path
    ? orvel.device
    : sortByTimestamp(devices.filter((device) => device.path === path))[0];
