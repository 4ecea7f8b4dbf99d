import type { AppState } from '../../state/AppState.ts';
import type { Prerequisite } from '../../state/OrvelState.ts';

/** The first thing that stands between the user and the pages. */
export const getPrerequisite = ({ router, orvel }: AppState): Prerequisite | undefined => {
  const { transport, device } = orvel;
  if (router.app === 'unknown') return undefined;
  if (transport && !transport.type) return 'transport-bridge';
  if (!device) return 'device-disconnected';
  const { type, features, mode, firmware } = device;
  if (type === 'unacquired') return 'device-unacquired';
  if (type === 'unreadable') return 'device-unreadable';
  if (!features) return 'device-unknown';
  // What an absent device said last may have changed, and its wallet is there to look at.
  if (!device.connected) return undefined;
  if (mode === 'seedless') return 'device-seedless';
  if (features.recovery_mode) return 'device-recovery-mode';
  if (mode === 'initialize') return 'device-initialize';
  // Bootloaders that don't tell whether there is firmware have some.
  if (mode === 'bootloader')
    return features.firmware_present === false ? 'firmware-missing' : 'device-bootloader';
  return firmware === 'required' ? 'firmware-required' : undefined;
};
