/*
 * Shows a receiving address on the device and records it as verified for the buy or exchange flow
 * once displayAddress reports success.
 */
import type { Account } from '../../state/wallet/Account.ts';
import { openModal } from '../modal/modalActions.ts';
import { displayAddress } from '../receive/displayAddress.ts';
import type { Thunk } from '../Thunk.ts';

/** Has the user confirm on the device the address at which a trade's coins arrive. */
export const verifyAddress =
  (
    type: 'buy' | 'exchange',
    { networkType, symbol }: Account,
    address: string,
    path: string,
  ): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { device } = getState().orvel;
    if (!device) return;
    const shown = { device, address, addressPath: path, networkType, symbol };
    // A device that can't show the address leads to a modal instead, and nothing is recorded as
    // verified here.
    if (!device.connected || !device.available)
      await dispatch(openModal({ type: 'unverified-address', ...shown }));
    else if (await dispatch(displayAddress(shown))) {
      dispatch({ type: `@coinmarket-${type}/verify_address`, addressVerified: address });
    }
  };
