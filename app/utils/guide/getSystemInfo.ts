/*
 * Gathers the facts about the app, the system and the device that are sent with feedback. Device
 * fields are picked one by one rather than spread, so a new field of the device doesn't slip in.
 * Without a device they are empty strings, and the shape stays the same.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import { APP_VERSION, COMMIT_HASH } from '../../tables/RENDERER_CONSTANTS.ts';
import { getFirmwareVersion, isBitcoinOnly } from '../device/deviceTraits.ts';
import { getOsName, getUserAgent, getWindowHeight, getWindowWidth } from '../env/environment.ts';

const getFirmwareType = (device: AppDevice) => (isBitcoinOnly(device) ? 'bitcoin-only' : 'regular');

/** What goes along with feedback. Nothing here may tell one device or wallet from another. */
export const getSystemInfo = (device?: AppDevice) => ({
  platform: 'desktop',
  os: getOsName(),
  user_agent: getUserAgent(),
  orvel_version: APP_VERSION,
  orvel_revision: COMMIT_HASH,
  window_dimensions: `${getWindowWidth()}x${getWindowHeight()}`,
  device_type: device?.features?.model ?? '',
  firmware_version: device ? getFirmwareVersion(device) : '',
  firmware_revision: device?.features?.revision ?? '',
  firmware_type: device ? getFirmwareType(device) : '',
});
