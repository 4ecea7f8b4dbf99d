/*
 * Offers to open a wallet on a device, and adapts label, test id and analytics event to what is
 * already open. A click either adds a further wallet or selects the first instance, then reports.
 * The button is disabled, with a tooltip that explains it, while the device is disconnected or
 * locked.
 */
import { Button, Tooltip } from '@orvel/components';
import { Translation } from '@orvel/content';
import { addWalletAndClose, selectAndClose } from '../../actions/device/switchDeviceActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import styles from './SwitchDevice.module.css';

/** Opens another wallet of a device, or its first. */
export const AddWalletButton = ({ device, instances }: { device: AppDevice; instances: AppDevice[] }) => {
  const actions = useActions({ addWalletAndClose, selectAndClose });
  const { report } = useAnalytics();
  const { isLocked } = useDevice();
  const isDisabled = !device.connected || isLocked(true);
  // An instance without `state` doesn't count as an open wallet here.
  const wallets = instances.filter(({ state }) => state);
  // The standard wallet is the one with the empty passphrase. Once it is open, the next one is
  // offered as a hidden wallet.
  const hasStandardWallet = wallets.some(({ useEmptyPassphrase }) => useEmptyPassphrase);

  const add = () => {
    // With no wallet open there is nothing to add to, so the first instance is selected, or the
    // device itself if the list is empty.
    void (wallets.length
      ? actions.addWalletAndClose(device)
      : actions.selectAndClose(instances[0] ?? device));
    report({ type: hasStandardWallet ? 'switch-device/add-hidden-wallet' : 'switch-device/add-wallet' });
  };

  return (
    <Tooltip content={isDisabled && <Translation id="TR_TO_ACCESS_OTHER_WALLETS" />} cursor="default">
      <Button
        variant="tertiary"
        icon="PLUS"
        fullWidth
        isDisabled={isDisabled}
        className={styles.add}
        data-test={
          hasStandardWallet ? '@switch-device/add-hidden-wallet-button' : '@switch-device/add-wallet-button'
        }
        onClick={add}
      >
        <Translation id={hasStandardWallet ? 'TR_ADD_HIDDEN_WALLET' : 'TR_ADD_WALLET'} />
      </Button>
    </Tooltip>
  );
};
