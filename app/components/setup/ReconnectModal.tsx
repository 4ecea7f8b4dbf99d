import { Translation } from '@orvel/content';
import { AppModal } from '../common/AppModal.tsx';
import { Image } from '../common/Image.tsx';
import { LeaveButton } from './buttons.tsx';

/** In the place of an application whose device is gone. */
export const ReconnectModal = ({ onClose }: { onClose(): void }) => (
  <AppModal
    size="small"
    heading={<Translation id="TR_RECONNECT_HEADER" />}
    cancelable
    onCancel={onClose}
    centerContent
  >
    <Image image="CONNECT_DEVICE" width={360} />
    <LeaveButton onClick={onClose} />
  </AppModal>
);
