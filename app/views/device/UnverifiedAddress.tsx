/*
 * Stands in when an address can't be checked on the device. It offers two ways on: show the
 * address unverified, or make the device ready and show it there. The texts depend on whether the
 * device is connected yet unavailable. Both ways close the dialog before they run their receive
 * action.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { applySettings } from '../../actions/device/applySettings.ts';
import { showAddress, showUnverifiedAddress } from '../../actions/receive/showAddress.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { Image } from '../../components/common/Image.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import styles from './prompt.module.css';

const TEXTS = {
  unavailable: {
    heading: 'TR_DEVICE_LABEL_IS_UNAVAILABLE',
    claim: 'TR_PLEASE_ENABLE_PASSPHRASE',
    retry: 'TR_ACCOUNT_ENABLE_PASSPHRASE',
  },
  disconnected: {
    heading: 'TR_DEVICE_LABEL_IS_NOT_CONNECTED',
    claim: 'TR_PLEASE_CONNECT_YOUR_DEVICE',
    retry: 'TR_TRY_VERIFYING_ON_DEVICE_AGAIN',
  },
} as const;

/** Why the device can't show an address now. */
export const UnverifiedAddress = ({ address, addressPath, onCancel }: DialogProps<'unverified-address'>) => {
  const actions = useActions({ applySettings, showAddress, showUnverifiedAddress });
  const { device, isLocked } = useDevice();
  if (!device) return null;

  // Only a device that is connected and yet not available counts as `unavailable`; in the other
  // cases the text asks to connect it.
  const { heading, claim, retry } =
    TEXTS[device.connected && !device.available ? 'unavailable' : 'disconnected'];
  const showUnverified = () => {
    onCancel();
    actions.showUnverifiedAddress(addressPath, address);
  };
  const verify = async () => {
    // An unavailable device needs its passphrase setting turned on first. If that fails or gives
    // no result, the dialog stays open for another try.
    if (!device.available && !(await actions.applySettings({ use_passphrase: true }))?.success) return;
    // Closed before the action starts, so that `onCancel` can't take away anything `showAddress`
    // puts up.
    onCancel();
    await actions.showAddress(addressPath, address);
  };

  // A lock holds back only the button that needs the device; the unverified address can still be
  // shown.
  return (
    <AppModal
      size="small"
      cancelable
      onCancel={onCancel}
      heading={<Translation id={heading} values={{ deviceLabel: device.label }} />}
      description={
        <Translation id="TR_TO_PREVENT_PHISHING_ATTACKS_COMMA" values={{ claim: { id: claim } }} />
      }
    >
      <Image image="UNI_ERROR" className={styles.picture} />
      <div className={styles.buttons}>
        <Button variant="secondary" onClick={showUnverified}>
          <Translation id="TR_SHOW_UNVERIFIED_ADDRESS" />
        </Button>
        <Button isDisabled={isLocked()} onClick={() => void verify()}>
          <Translation id={retry} />
        </Button>
      </div>
    </AppModal>
  );
};
