/*
 * Shows the udev download in a dialog that can be cancelled, and leaves closing to the `onCancel`
 * it is given as a foreground application.
 */
import { Translation } from '@orvel/content';
import { AppModal } from '../../components/common/AppModal.tsx';
import { UdevDownload } from '../../components/device/UdevInstall.tsx';
import type { ForegroundAppProps } from '../../components/Screens.ts';

export const Udev = ({ onCancel }: ForegroundAppProps) => (
  <AppModal
    cancelable
    onCancel={onCancel}
    heading={<Translation id="TR_UDEV_DOWNLOAD_TITLE" />}
    description={<Translation id="TR_UDEV_DOWNLOAD_DESC" />}
    data-test="@modal/udev"
  >
    <UdevDownload />
  </AppModal>
);
