import { Translation } from '@orvel/content';
import { AppModal } from '../../components/common/AppModal.tsx';
import { Image } from '../../components/common/Image.tsx';
import styles from './prompt.module.css';

/** Stays until the wiped device is unplugged. */
export const DisconnectDevice = () => (
  <AppModal
    size="small"
    heading={<Translation id="TR_DISCONNECT_YOUR_DEVICE" />}
    description={<Translation id="DISCONNECT_DEVICE_DESCRIPTION" />}
  >
    <Image image="UNI_SUCCESS" className={styles.picture} />
  </AppModal>
);
