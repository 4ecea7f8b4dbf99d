/*
 * Shows the connection prompt and, beneath it, either help or the children. The transport from the
 * store and the status of the device decide which. The children appear only when the transport has
 * a type, the device counts as connected and its status has no tips of its own.
 */
import type { ComponentType, ReactNode } from 'react';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getConnectedDeviceStatus } from '../../utils/device/getDeviceStatus.ts';
import { isWebUsb } from '../../utils/device/isWebUsb.ts';
import { ConnectDevicePrompt } from '../device/ConnectDevicePrompt.tsx';
import { PREREQUISITE_VIEWS } from '../device/PREREQUISITE_VIEWS.tsx';
import { WebUsbButton } from '../device/WebUsbButton.tsx';
import styles from './ConnectDevicePromptManager.module.css';

const BootloaderTips = PREREQUISITE_VIEWS['device-bootloader'];
const SeedlessTips = PREREQUISITE_VIEWS['device-seedless'];
const UnreadableTips = PREREQUISITE_VIEWS['device-unreadable'];
const NoTransport = PREREQUISITE_VIEWS['transport-bridge'];
const NoDeviceDetected = PREREQUISITE_VIEWS['device-disconnected'];

const UNEXPECTED_STATES: Record<string, ComponentType> = {
  bootloader: BootloaderTips,
  seedless: SeedlessTips,
  unreadable: UnreadableTips,
};

/** Asks for a device that can be set up, and helps with one that can't. */
export const ConnectDevicePromptManager = ({
  device,
  children,
}: {
  device?: AppDevice;
  children?: ReactNode;
}) => {
  const transport = useSelector(({ orvel }) => orvel.transport);
  const status = getConnectedDeviceStatus(device);
  // An unreadable device counts as connected even without features. Otherwise its own tips could
  // not be reached, and the help for a missing device would show.
  const connected = (!!device?.features && device.connected) || status === 'unreadable';
  // Undefined here means that nothing is wrong with a connected device, which also turns off the
  // prompt's warning.
  const UnexpectedDeviceState = connected ? UNEXPECTED_STATES[status ?? ''] : NoDeviceDetected;
  // A missing transport outranks the state of the device, so its help replaces even the bootloader
  // tips.
  const Help = transport?.type ? UnexpectedDeviceState : NoTransport;
  return (
    <div className={styles.prompt}>
      <ConnectDevicePrompt connected={connected} showWarning={connected && !!UnexpectedDeviceState} />
      {!connected && isWebUsb(transport) && <WebUsbButton />}
      {Help ? <Help /> : children}
    </div>
  );
};
