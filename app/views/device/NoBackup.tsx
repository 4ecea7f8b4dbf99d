/*
 * Asks whether to show an address although the device has no backup. Both buttons answer through
 * `onReceiveConfirmation`: true goes ahead, false declines and leads to the device settings. The
 * texts depend on whether a backup was begun and failed.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { onReceiveConfirmation } from '../../actions/modal/modalActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { Image } from '../../components/common/Image.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import styles from './prompt.module.css';

/** Warns before an address of a device without a backup is shown. */
export const NoBackup = () => {
  const actions = useActions({ onReceiveConfirmation, goto });
  // False without a device or features, which gives the general warning and the offer to create a
  // backup.
  const hasFailed = !!useDevice().device?.features?.unfinished_backup;
  // Declines first, so that the pending question is answered before the app moves to another page.
  const openSettings = () => {
    actions.onReceiveConfirmation(false);
    void actions.goto('settings-device');
  };
  return (
    <AppModal
      embeddable
      size="small"
      heading={<Translation id="TR_YOUR_BRENIK_IS_NOT_BACKED_UP" />}
      description={<Translation id={hasFailed ? 'TR_FAILED_BACKUP' : 'TR_IF_YOUR_DEVICE_IS_EVER_LOST'} />}
    >
      <Image image="UNI_ERROR" className={styles.picture} />
      <div className={styles.buttons}>
        <Button
          variant="secondary"
          data-test="@no-backup/take-risk-button"
          onClick={() => actions.onReceiveConfirmation(true)}
        >
          <Translation id="TR_SHOW_ADDRESS_ANYWAY" />
        </Button>
        <Button onClick={openSettings}>
          <Translation id={hasFailed ? 'TR_SEE_DETAILS' : 'TR_CREATE_BACKUP'} />
        </Button>
      </div>
    </AppModal>
  );
};
