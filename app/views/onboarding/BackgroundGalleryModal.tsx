/*
 * Wraps the picture gallery for a device in a small dialog that can be cancelled, and hands over
 * the device and the cancel handler it was given.
 */
import { Translation } from '@orvel/content';
import { AppModal } from '../../components/common/AppModal.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { HomescreenGallery } from '../../components/setup/HomescreenGallery.tsx';

export const BackgroundGalleryModal = (props: DialogProps<'device-background-gallery'>) => (
  <AppModal
    size="small"
    cancelable
    onCancel={props.onCancel}
    heading={<Translation id="TR_BACKGROUND_GALLERY" />}
  >
    <HomescreenGallery device={props.device} />
  </AppModal>
);
