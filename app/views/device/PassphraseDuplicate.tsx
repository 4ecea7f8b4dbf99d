/*
 * Tells the user that the wallet just opened is open already, and offers two ways on: switch to
 * the existing one or try another passphrase. The dialog sets no cancel handler, so these buttons
 * are the choices it gives.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { authorizeDevice } from '../../actions/device/authorizeDevice.ts';
import { switchDuplicatedDevice } from '../../actions/device/switchDuplicatedDevice.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { Image } from '../../components/common/Image.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import styles from './prompt.module.css';

/**
 * `device` is the instance just opened and `duplicate` the one it matches; switching needs both,
 * in this order.
 */
export const PassphraseDuplicate = ({ device, duplicate }: DialogProps<'passphrase-duplicate'>) => {
  // Trying again passes no device, so `authorizeDevice` gets no hint of which instance this dialog
  // was about.
  const actions = useActions({ authorizeDevice, switchDuplicatedDevice });
  // Asked for each button on render, so both are disabled while the device is locked.
  const { isLocked } = useDevice();
  return (
    <AppModal
      size="tiny"
      centerContent
      heading={<Translation id="TR_WALLET_DUPLICATE_TITLE" />}
      description={<Translation id="TR_WALLET_DUPLICATE_DESC" />}
      data-test="@passphrase-duplicate"
      bottomBar={
        <div className={styles.stack}>
          <Button
            isDisabled={isLocked()}
            onClick={() => void actions.switchDuplicatedDevice(device, duplicate)}
          >
            <Translation id="TR_WALLET_DUPLICATE_SWITCH" />
          </Button>
          <Button variant="secondary" isDisabled={isLocked()} onClick={() => void actions.authorizeDevice()}>
            <Translation id="TR_WALLET_DUPLICATE_RETRY" />
          </Button>
        </div>
      }
    >
      <Image image="UNI_WARNING" width={160} className={styles.picture} />
    </AppModal>
  );
};
