import { Translation } from '@orvel/content';
import type { ComponentProps } from 'react';
import { AppModal } from '../../components/common/AppModal.tsx';
import { ConfirmOnDevicePill } from '../../components/device/ConfirmOnDevicePill.tsx';
import { DeviceConfirmImage } from '../../components/device/DeviceConfirmImage.tsx';
import type { AppDevice } from '../../state/AppDevice.ts';
import styles from './prompt.module.css';

/** Points the user to the device. Other prompts bring their own texts. */
export const ConfirmActionOnDevice = ({
  device,
  children,
  ...rest
}: ComponentProps<typeof AppModal> & { device: AppDevice }) => (
  <AppModal
    embeddable
    size="tiny"
    header={<ConfirmOnDevicePill device={device} />}
    heading={<Translation id="TR_CONFIRM_ACTION_ON_YOUR" values={{ deviceLabel: device.label }} />}
    data-test="@orvel/modal/confirm-action-on-device"
    {...rest}
  >
    <DeviceConfirmImage device={device} className={styles.picture} />
    {children}
  </AppModal>
);
