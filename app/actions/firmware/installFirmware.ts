import type { Features, MethodParams } from '@orvel/connect';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { FirmwareUpdateStatus } from '../../state/FirmwareState.ts';
import { isBitcoinOnly, isMajorVersionOne } from '../../utils/device/deviceTraits.ts';
import { resolveStaticPath } from '../../utils/env/environment.ts';
import type { Thunk } from '../Thunk.ts';
import { setFirmwareStatus } from './firmwareActions.ts';

/**
 * The PIN setting is read from the remembered device, the version from the bootloader. Without a
 * PIN, 1.9 gives "unplug", while 1.10 and major version 2 give "wait-for-reboot".
 */
const getStatusAfterUpload = (bootloader: Features, prevDevice?: AppDevice): FirmwareUpdateStatus => {
  // The restarted device stays off the bus until its PIN is entered.
  if (prevDevice?.features?.pin_protection && prevDevice.features.major_version === 2) return 'done';
  return isMajorVersionOne(bootloader) && bootloader.minor_version < 10 ? 'unplug' : 'wait-for-reboot';
};

/** Installs the user's own image on the selected device, or else the release that it was offered. */
export const installFirmware =
  (image?: ArrayBuffer): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const fail = (payload: string) => void dispatch({ type: '@firmware/set-error', payload });
    const { device } = getState().orvel;
    const { prevDevice, targetRelease } = getState().firmware;
    if (!device?.connected || !device.features) return fail('no device connected');
    if (device.mode !== 'bootloader') return fail('device must be connected in bootloader mode');

    let source: MethodParams<'firmwareUpdate'>;
    if (image) {
      console.warn('Installing custom firmware');
      source = { binary: image };
    } else {
      const target = targetRelease ?? device.firmwareRelease;
      // An empty device has nothing to lose: the core asks the makers' server once more, and takes its latest release.
      if (!target && device.firmware !== 'none') return fail('no firmware release is known for this device');
      const { version } = target?.release ?? {};
      // An offered 1.8.0 with 1.10.4 as the latest is an intermediary. For a custom image the flag
      // stays unset.
      const intermediary = !!target && isMajorVersionOne(device.features) && !target.isLatest;
      console.warn(
        intermediary
          ? 'Cannot install latest firmware. Will install intermediary fw instead.'
          : `Installing firmware ${version?.join('.') ?? 'of the latest release'}`,
      );
      // Without a remembered device this is false.
      const btcOnly = !!prevDevice && isBitcoinOnly(prevDevice);
      source = { baseUrl: resolveStaticPath('connect/data'), btcOnly, version, intermediary };
    }

    dispatch(setFirmwareStatus('started'));
    const response = await connect.firmwareUpdate({
      keepSession: false,
      skipFinalReload: true,
      device: { path: device.path },
      ...source,
    });
    if (!response.success) return fail(response.payload.error);
    // Comes before the status, so that the state never tells of a finished upload without this
    // mark.
    if (source.intermediary) dispatch({ type: '@firmware/set-intermediary-installed', payload: true });
    // `device` was read before the upload, so these are still the bootloader's features.
    dispatch(setFirmwareStatus(getStatusAfterUpload(device.features, prevDevice)));
  };

export const firmwareUpdate = () => installFirmware();

export const firmwareCustom = (image: ArrayBuffer) => installFirmware(image);
