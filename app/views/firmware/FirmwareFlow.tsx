/*
 * Decides what the firmware dialog shows, from the device and the firmware status. Devices that
 * are not acquired, can't be read or have no features get a view of their own. Otherwise the usual
 * path is `renderStart`, the seed check, `renderStart` again while waiting for the bootloader, and
 * then the installation. The parent supplies the start and the retry, `CheckSeed` moves the status
 * on, and closing goes through `closeFirmwareApp`.
 */
import type { ReactNode } from 'react';
import { closeFirmwareApp } from '../../actions/firmware/firmwareActions.ts';
import {
  AcquireDeviceView,
  UnknownDeviceView,
  UnreadableDeviceView,
} from '../../components/device/DeviceInvalidModeLayout.tsx';
import { FirmwareDialog } from '../../components/firmware/FirmwareDialog.tsx';
import { FirmwareFailure } from '../../components/firmware/FirmwareFailure.tsx';
import { FirmwareInstallation } from '../../components/firmware/FirmwareInstallation.tsx';
import { useCachedDevice } from '../../components/firmware/useCachedDevice.ts';
import { CloseButton, RetryButton } from '../../components/setup/buttons.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { useFirmware } from '../../hooks/useFirmware.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { isCancelable } from '../../utils/firmware/firmwareStatus.ts';
import { CheckSeed } from './CheckSeed.tsx';

interface Props {
  /** The device's question, when it has one. */
  modal?: ReactNode;
  heading?: ReactNode;
  customFirmware?: boolean;
  /** Goes on in the bootloader after a failure. */
  onRetry(): void;
  /** What is shown before the installation, on either side of the seed check. */
  renderStart(cachedDevice?: AppDevice): ReactNode;
}

/** What the update and the installation of the user's own image have in common. */
export const FirmwareFlow = ({ modal, heading, customFirmware, onRetry, renderStart }: Props) => {
  const actions = useActions({ closeFirmwareApp });
  const { device } = useDevice();
  const { status, error, setStatus, resetReducer, showFingerprintCheck } = useFirmware();
  const cachedDevice = useCachedDevice(device);
  const close = () => void actions.closeFirmwareApp();

  if (device?.type === 'unacquired') return <AcquireDeviceView />;
  if (device?.type === 'unreadable') return <UnreadableDeviceView />;
  // A missing device is let through: it gets unplugged in the course of an update, and the steps
  // for that are shown below.
  if (device && !device.features) return <UnknownDeviceView />;

  // The order decides: an error hides whatever the status would show, and a question of the device
  // comes before the seed check. With status `error` and error `Device disconnected`, the failure
  // appears instead of the installation at the end.
  const renderContent = () => {
    if (error !== undefined)
      return (
        <FirmwareFailure
          error={error}
          nested
          innerActions={
            <>
              <RetryButton onClick={() => (device?.mode === 'bootloader' ? onRetry() : resetReducer())} />
              <CloseButton variant="secondary" onClick={close} />
            </>
          }
        />
      );
    // At the seed check a locked device asks for its PIN.
    if (showFingerprintCheck || (modal && status === 'check-seed')) return modal;
    if (status === 'initial' || status === 'waiting-for-bootloader') return renderStart(cachedDevice);
    if (status === 'check-seed')
      return <CheckSeed cachedDevice={cachedDevice} onSuccess={() => setStatus('waiting-for-bootloader')} />;
    // What remains are the statuses from the installation on, such as `installing` or `unplug`.
    return (
      <FirmwareInstallation
        cachedDevice={cachedDevice}
        standaloneFwUpdate
        customFirmware={customFirmware}
        onSuccess={close}
      />
    );
  };

  // Without `onCancel` the dialog can't be closed, as at 95 % of an installation.
  return (
    <FirmwareDialog heading={heading} onCancel={isCancelable(status) ? close : undefined}>
      {renderContent()}
    </FirmwareDialog>
  );
};
