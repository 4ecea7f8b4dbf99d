/*
 * Shows the firmware fingerprint in a small dialog, under a pill that asks for confirmation on the
 * device. `rest` is spread after the defaults set here, so a caller's props win over them.
 */
import { Translation } from '@orvel/content';
import { AppModal, type AppModalProps } from '../../components/common/AppModal.tsx';
import { ConfirmOnDevicePill } from '../../components/device/ConfirmOnDevicePill.tsx';
import { Fingerprint } from '../../components/firmware/Fingerprint.tsx';
import type { AppDevice } from '../../state/AppDevice.ts';

export const ConfirmFingerprint = ({ device, ...rest }: AppModalProps & { device: AppDevice }) => (
  <AppModal
    embeddable
    size="tiny"
    header={<ConfirmOnDevicePill device={device} />}
    heading={<Translation id="TR_CHECK_FINGERPRINT" />}
    data-test="@orvel/modal/confirm-fingerprint-on-device"
    {...rest}
  >
    <Fingerprint device={device} />
  </AppModal>
);
