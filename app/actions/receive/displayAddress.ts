import { type MethodCall, type Response, UI } from '@orvel/connect';
import type { ShownAddress } from '../../state/UserModalPayload.ts';
import type { NetworkType } from '../../tables/NETWORKS.ts';
import { nameWallet, showFailure } from '../device/walletCalls.ts';
import { onCancel, openModal } from '../modal/modalActions.ts';
import { setProcessMode } from '../orvel/orvelActions.ts';
import type { Thunk } from '../Thunk.ts';

const METHODS = {
  bitcoin: 'getAddress',
  ethereum: 'ethereumGetAddress',
  ripple: 'rippleGetAddress',
} as const satisfies Record<NetworkType, string>;

/**
 * Shows an address in a dialog while the device shows it too, and gives whether the user has confirmed it
 * there. The call names the address: it came from a server, and the device must derive exactly this one.
 *
 * @param staysOpen the confirmed address stays on the screen, to be copied
 */
export const displayAddress =
  (shown: ShownAddress, { staysOpen = false } = {}): Thunk<Promise<boolean>> =>
  async (dispatch, getState, { connect }) => {
    const { device, address, addressPath, networkType, symbol } = shown;
    const onButton = ({ code }: { code?: string }) => {
      if (code !== 'ButtonRequest_Address') return;
      if (staysOpen) dispatch(setProcessMode(device, 'confirm-addr'));
      dispatch(openModal({ type: 'address', ...shown, confirmed: false }));
    };

    let response: Response<unknown>;
    connect.on(UI.REQUEST_BUTTON, onButton);
    try {
      const call = connect[METHODS[networkType]] as MethodCall;
      const params = { ...nameWallet(device), path: addressPath, address, coin: symbol };
      response = await call(params);
    } finally {
      connect.off(UI.REQUEST_BUTTON, onButton);
      if (staysOpen) dispatch(setProcessMode(device));
    }

    const { modal } = getState();
    if (response.success && staysOpen) {
      dispatch(openModal({ type: 'address', ...shown, confirmed: true, cancelable: true }));
    } else if (modal.context === '@modal/context-user' && modal.payload.type === 'address') {
      dispatch(onCancel());
    }
    if (response.success) return true;
    const { code, error } = response.payload;
    if (code !== 'Method_PermissionsNotGranted') dispatch(showFailure(error, 'verify-address-error'));
    return false;
  };
