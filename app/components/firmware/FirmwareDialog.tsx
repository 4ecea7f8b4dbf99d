/*
 * Wraps the steps of a firmware update in a modal. It watches the state for a question on the
 * device; while one is open, it shows the confirm pill and can't be closed.
 */
import { type FourLengths, Icon } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { useSelector } from '../../hooks/useSelector.ts';
import { AppModal, type AppModalProps } from '../common/AppModal.tsx';
import { ConfirmOnDevicePill } from '../device/ConfirmOnDevicePill.tsx';
import styles from './FirmwareDialog.module.css';

const WIDTH: FourLengths = ['95vw', '90vw', '620px', '620px'];

/** The dialog of an update. With `onCancel` it can be closed. */
export const FirmwareDialog = ({
  onCancel,
  heading,
  children,
}: Pick<AppModalProps, 'onCancel' | 'heading' | 'children'>) => {
  const { translationString } = useTranslation();
  const { device, isAsking } = useSelector(({ orvel, modal }) => ({
    device: orvel.device,
    isAsking: modal.context === '@modal/context-device',
  }));
  // A dialog without a heading gets a spoken name instead, and its own close button. That button
  // needs onCancel and disappears while the device asks, in step with cancelable, so that the
  // dialog isn't left in the middle of a confirmation.
  return (
    <AppModal
      heading={heading}
      aria-label={heading ? undefined : translationString('TR_INSTALL_FIRMWARE')}
      header={isAsking && <ConfirmOnDevicePill device={device} />}
      cancelable={!!onCancel && !isAsking}
      onCancel={onCancel}
      fixedWidth={WIDTH}
      data-test="@firmware"
    >
      {onCancel && !isAsking && !heading && (
        <button
          type="button"
          className={styles.close}
          aria-label={translationString('TR_CLOSE')}
          data-test="@modal/close-button"
          onClick={onCancel}
        >
          <Icon icon="CROSS" size={24} color="var(--TYPE_DARK_GREY)" />
        </button>
      )}
      <div className={styles.content}>{children}</div>
    </AppModal>
  );
};
