/*
 * Lists the known devices with their wallets for the user to choose from. The state gives the
 * selected device, the device list and the transport; each listed device becomes one `DeviceItem`
 * with its instances. When a `modal` is passed in, that is shown in a frame in place of the list.
 */
import { Translation, useTranslation } from '@orvel/content';
import { AppModal } from '../../components/common/AppModal.tsx';
import { WebUsbButton } from '../../components/device/WebUsbButton.tsx';
import type { ForegroundAppProps } from '../../components/Screens.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { getDeviceInstances } from '../../utils/device/getDeviceInstances.ts';
import { getFirstDeviceInstances } from '../../utils/device/getFirstDeviceInstances.ts';
import { isSameDevice } from '../../utils/device/isSameDevice.ts';
import { isWebUsb } from '../../utils/device/isWebUsb.ts';
import { DeviceItem } from './DeviceItem.tsx';
import styles from './SwitchDevice.module.css';

/** Every known device with its wallets, the selected one first. */
export const SwitchDevice = ({
  modal,
  cancelable,
  onCancel,
}: Pick<ForegroundAppProps, 'modal' | 'cancelable' | 'onCancel'>) => {
  const { translationString } = useTranslation();
  const { selected, devices, transport } = useSelector(({ orvel, devices }) => ({
    selected: orvel.device,
    devices,
    transport: orvel.transport,
  }));
  // Comes after the hooks, which have to run in the same order on each render.
  if (modal)
    return (
      <AppModal
        aria-label={translationString('TR_CHOOSE_WALLET')}
        useFixedWidth={false}
        className={styles.frame}
      >
        {modal}
      </AppModal>
    );

  // The selected device is filtered out here, as it's put in front below and would otherwise be
  // listed twice: with A selected out of A, B and C, the list is A, then B and C.
  const others = getFirstDeviceInstances(devices).filter((device) => !isSameDevice(selected, device));
  // An unacquired device may have no `id`, so its `path` serves as the key.
  return (
    <AppModal
      cancelable={cancelable}
      onCancel={onCancel}
      data-test="@modal/switch-device"
      heading={
        <span className={styles.heading}>
          <Translation id="TR_CHOOSE_WALLET" />
          {isWebUsb(transport) && <WebUsbButton variant="tertiary" icon="SEARCH" />}
        </span>
      }
    >
      {(selected ? [selected, ...others] : others).map((device) => (
        <DeviceItem
          key={device.id ?? device.path}
          device={device}
          instances={getDeviceInstances(device, devices)}
        />
      ))}
    </AppModal>
  );
};
