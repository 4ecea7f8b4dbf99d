/*
 * Derives the phase of a mode change from the device's connection and mode, and asks a capable
 * device once to restart into its bootloader. The method starts as automatic or manual and can
 * only fall back to manual, when the request fails or the device doesn't follow the expected
 * course.
 */
import { useEffect, useRef, useState } from 'react';
import { rebootToBootloader } from '../../actions/firmware/firmwareActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { AppDevice } from '../../state/AppDevice.ts';

export type RequestedMode = 'bootloader' | 'normal';
export type RebootPhase = 'initial' | 'wait-for-confirm' | 'disconnected' | 'done';
export type RebootMethod = 'automatic' | 'manual';

const canReboot = (device?: AppDevice) =>
  !!device?.connected &&
  device.mode !== 'bootloader' &&
  device.features?.major_version === 1 &&
  device.features.minor_version >= 10;

/** Brings the device into a mode. One that can restart by itself is asked to, once; then it is up to the user. */
export const useRebootRequest = (
  device: AppDevice | undefined,
  requestedMode: RequestedMode,
): { rebootPhase: RebootPhase; rebootMethod: RebootMethod } => {
  const actions = useActions({ rebootToBootloader });
  // Decided at the first render only. A device that is connected later doesn't turn a manual
  // request into an automatic one.
  const [rebootMethod, setMethod] = useState<RebootMethod>(
    requestedMode === 'bootloader' && canReboot(device) ? 'automatic' : 'manual',
  );
  const isAsked = useRef(false);
  // Kept in a ref, since it only remembers the course between effects and needs no render of its
  // own.
  const stage = useRef<'asked' | 'away' | 'done'>('asked');
  const isConnected = !!device?.connected;
  const isDone = isConnected && (device.mode === 'bootloader') === (requestedMode === 'bootloader');

  useEffect(() => {
    if (rebootMethod !== 'automatic') return;
    // A device that restarts by itself is away once, and then there.
    if (isDone) stage.current = 'done';
    else if (stage.current === 'done' || (stage.current === 'away' && isConnected)) setMethod('manual');
    else if (!isConnected) stage.current = 'away';
    // The effect runs again with each change of connection or mode, and without this flag each run
    // would send another request.
    if (isAsked.current) return;
    isAsked.current = true;
    // A missing response counts as a failure too.
    void actions.rebootToBootloader().then((response) => response?.success || setMethod('manual'));
  }, [rebootMethod, isConnected, isDone, actions]);

  if (isDone) return { rebootPhase: 'done', rebootMethod };
  if (!isConnected) return { rebootPhase: 'disconnected', rebootMethod };
  return { rebootPhase: rebootMethod === 'automatic' ? 'wait-for-confirm' : 'initial', rebootMethod };
};
