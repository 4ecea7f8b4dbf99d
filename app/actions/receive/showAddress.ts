/*
 * Opens the address dialog for the selected account, with or without the device's confirmation.
 * Each entry point first gathers the device, account and address from the state. If the device can
 * be asked, `displayAddress` does the comparing, and its answer decides whether the address is
 * recorded as shown.
 */
import type { AppState } from '../../state/AppState.ts';
import type { ShownAddress } from '../../state/UserModalPayload.ts';
import { openModal } from '../modal/modalActions.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { displayAddress } from './displayAddress.ts';

/**
 * Gives undefined without a device or a selected account, so callers have to stop there.
 */
const describeAddress = (
  { orvel: { device }, wallet }: AppState,
  addressPath: string,
  address: string,
): ShownAddress | undefined => {
  const { account } = wallet.selectedAccount;
  return (
    device &&
    account && { device, address, addressPath, networkType: account.networkType, symbol: account.symbol }
  );
};

/**
 * Both are needed: a remembered wallet can be selected while its device is away.
 */
const canShow = ({ device }: ShownAddress) => device.connected && device.available;

/** Has the user compare an address of the selected account with the device. */
export const showAddress =
  (path: string, address: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const shown = describeAddress(getState(), path, address);
    if (!shown) return;
    if (!canShow(shown)) await dispatch(openModal({ type: 'unverified-address', ...shown }));
    else if (await dispatch(displayAddress(shown, { staysOpen: true }))) {
      // Reached only after a confirmation on the device; a refusal or an error gives false and
      // records nothing.
      await dispatch({ type: '@receive/show-address', path, address });
    }
  };

export const showUnverifiedAddress =
  (path: string, address: string): Thunk =>
  (dispatch, getState) => {
    const shown = describeAddress(getState(), path, address);
    if (!shown) return;
    // Leaves `confirmed` unset, as the device hasn't seen this address.
    dispatch(openModal({ type: 'address', ...shown, cancelable: true }));
    // Recorded by an action of its own, which keeps it apart from a confirmed address.
    dispatch({ type: '@receive/show-unverified-address', path, address });
  };

/** Shows the address that signs a message; it doesn't count as handed out. */
export const showMessageAddress =
  (address: string, path: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const shown = describeAddress(getState(), path, address);
    const fail = (error: string) => void dispatch(addToast({ type: 'verify-address-error', error }));
    if (!shown || !canShow(shown)) return fail('Device not found');
    // Stops before the device is called, although `showAddress` does display addresses of this
    // type.
    if (shown.networkType === 'ripple') return fail('ShowAddress not supported');
    await dispatch(displayAddress(shown));
  };
