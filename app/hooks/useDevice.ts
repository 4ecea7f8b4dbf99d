/*
 * Works out whether the selected device can be called. It counts as locked while the device or UI
 * lock is held, and also while it isn't connected, unless the caller passes `true` to ignore that.
 */
import { useCallback } from 'react';
import { LOCK_DEVICE, LOCK_UI } from '../tables/LOCKS.ts';
import { useSelector } from './useSelector.ts';

/** The selected device. Buttons that call it are disabled while `isLocked()`. */
export const useDevice = () => {
  const device = useSelector(({ orvel }) => orvel.device, Object.is);
  const isBusy = useSelector(
    ({ orvel }) => orvel.locks.includes(LOCK_DEVICE) || orvel.locks.includes(LOCK_UI),
  );
  const isConnected = !!device?.connected;
  const isLocked = useCallback(
    (ignoreDisconnected = false) => isBusy || !(isConnected || ignoreDisconnected),
    [isBusy, isConnected],
  );
  return { device, isLocked };
};
