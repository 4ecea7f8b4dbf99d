/*
 * Turns a device's record into one status, for showing and for telling whether the user must act,
 * and into a simpler one for the set-up. Both go through their conditions in order and return the
 * first that holds, so moving a line changes the result.
 */
import type { AppDevice } from '../../state/AppDevice.ts';

export type DeviceStatus =
  | 'bootloader'
  | 'initialize'
  | 'seedless'
  | 'firmware-required'
  | 'used-in-other-window'
  | 'was-used-in-other-window'
  | 'firmware-recommended'
  | 'connected'
  | 'unavailable'
  | 'disconnected'
  | 'unacquired'
  | 'unreadable'
  | 'unknown';

export const getDeviceStatus = (device: AppDevice): DeviceStatus => {
  const { type, connected, available, mode, firmware, status } = device;
  // Connection and mode are not looked at for a device that isn't acquired.
  if (type !== 'acquired') return type === 'unacquired' || type === 'unreadable' ? type : 'unknown';
  if (!connected) return 'disconnected';
  if (!available) return 'unavailable';
  // The mode is itself the status here, so a new mode needs its name in DeviceStatus.
  if (mode && mode !== 'normal') return mode;
  if (firmware === 'required') return 'firmware-required';
  if (status === 'occupied') return 'used-in-other-window';
  if (status === 'used') return 'was-used-in-other-window';
  return firmware === 'outdated' ? 'firmware-recommended' : 'connected';
};

/**
 * A status that is not listed, such as "firmware-recommended" or "disconnected", needs no
 * attention.
 */
const NEEDING_ATTENTION: DeviceStatus[] = [
  'bootloader',
  'initialize',
  'seedless',
  'used-in-other-window',
  'was-used-in-other-window',
  'unacquired',
  'firmware-required',
  'unreadable',
];

export const statusNeedsAttention = (status: DeviceStatus): boolean => NEEDING_ATTENTION.includes(status);

/** What the set-up finds in a connected device. */
export const getConnectedDeviceStatus = (
  device?: AppDevice,
): 'bootloader' | 'initialized' | 'seedless' | 'unreadable' | 'ok' | null => {
  if (!device) return null;
  const { mode, features, type } = device;
  // Only an explicit false lets a bootloader through, to end as "ok" if nothing below applies; an
  // absent field counts as firmware being there.
  if (mode === 'bootloader' && features?.firmware_present !== false) return 'bootloader';
  if (features?.initialized) return 'initialized';
  if (features?.no_backup) return 'seedless';
  return type === 'unreadable' ? 'unreadable' : 'ok';
};
