import { ERRORS } from '../../../constants/index.ts';
import type { DeviceCommands } from '../../../device/index.ts';

/**
 * Ends a method whose call is over. What it has waited for may come when the device serves another call, and
 * the host has long been told that this one failed.
 */
export const ensureRunning = (commands: DeviceCommands) => {
  if (commands.isDisposed()) throw ERRORS.TypedError('Method_Interrupted');
};
