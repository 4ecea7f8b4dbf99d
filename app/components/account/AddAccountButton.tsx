/*
 * Renders the button that opens the add-account dialog for a device, inside a tooltip that tells
 * what stands in the way. The store supplies the state of discovery and the device its connection
 * and usability. Both feed the disabled state and the tooltip, but by separate conditions, so the
 * button can be disabled without a reason shown.
 */
import { Button, type ButtonProps, Tooltip } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { openModal } from '../../actions/modal/modalActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { isWalletUsable } from '../../utils/device/deviceTraits.ts';
import { getDiscoveryForDevice } from '../../utils/discovery/getDiscovery.ts';

interface Props extends ButtonProps {
  device?: AppDevice;
  noButtonLabel?: boolean;
  closeMenu?(): void;
}

/** Opens the dialog for a new account, or says why it can't. */
export const AddAccountButton = ({ device, isDisabled, noButtonLabel, closeMenu, ...rest }: Props) => {
  const { translationString } = useTranslation();
  const actions = useActions({ openModal });
  const isDiscovering = useSelector((state) => {
    const discovery = getDiscoveryForDevice(state);
    // Relies on the order of DiscoveryStatus: values up to and including STOPPING count as still
    // running.
    return !!discovery && discovery.status <= DiscoveryStatus.STOPPING;
  });
  // A device that is away is named before a running discovery. With neither, this is false and the
  // tooltip has no content.
  const reason =
    device && !device.connected
      ? 'TR_TO_ADD_NEW_ACCOUNT_PLEASE_CONNECT'
      : isDiscovering && 'TR_TO_ADD_NEW_ACCOUNT_WAIT_FOR_DISCOVERY';

  const open = () => {
    if (!device) return;
    actions.openModal({ type: 'add-account', device });
    closeMenu?.();
  };

  const label = translationString('TR_ADD_ACCOUNT');
  // The rest props come last on the button, so a caller's variant or onClick replaces the one set
  // here. isDisabled is taken out beforehand and can only add to the conditions.
  return (
    <Tooltip placement="bottom" maxWidth={200} content={reason && <Translation id={reason} />}>
      <Button
        variant="secondary"
        icon="PLUS"
        aria-label={label}
        data-test="@account-menu/add-account"
        isDisabled={isDisabled || isDiscovering || !isWalletUsable(device)}
        onClick={open}
        {...rest}
      >
        {!noButtonLabel && label}
      </Button>
    </Tooltip>
  );
};
