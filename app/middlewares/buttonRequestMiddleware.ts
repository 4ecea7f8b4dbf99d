/*
 * Turns the questions of a device into button requests on the wallet that is asking, once the
 * reducers have seen the action. One case is settled before that: a passphrase request for a
 * wallet that takes its passphrase on the device is answered right away. Unlocking and onboarding
 * steps also dispatch button requests, but without a new question.
 */
import { UI } from '@orvel/connect';
import { updatePassphraseMode } from '../actions/device/deviceActions.ts';
import { addButtonRequest } from '../actions/orvel/orvelActions.ts';
import type { DeviceReport } from '../state/AppDevice.ts';
import { findAskingWallet } from '../utils/device/findAskingWallet.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Notes what a device asks the user, and leaves passphrases to devices that take them themselves. */
export const buttonRequestMiddleware: AppMiddleware =
  ({ dispatch, getState }, { connect }) =>
  (next) =>
  (action) => {
    const findWallet = (report: DeviceReport) => findAskingWallet(getState(), report);

    if (action.type === 'ui-request_passphrase') {
      const wallet = findWallet(action.payload.device);
      if (
        wallet?.passphraseOnDevice &&
        wallet.features?.capabilities.includes('Capability_PassphraseEntry')
      ) {
        const payload = { value: '', save: true, passphraseOnDevice: true };
        connect.uiResponse({ type: UI.RECEIVE_PASSPHRASE, payload });
        // The action ends here without reaching the reducers, so the application never learns of a
        // request that has already been answered.
        return action;
      }
    }

    const result = next(action);
    switch (action.type) {
      case 'ui-request_pin':
      case 'ui-invalid_pin':
        // The code prefers the type given by the device and falls back to the action's own, such
        // as 'ui-request_pin'.
        dispatch(
          addButtonRequest(findWallet(action.payload.device), { code: action.payload.type ?? action.type }),
        );
        break;
      case 'ui-button': {
        // The device only serves to find the wallet and is kept out of the request that is noted.
        const { device, ...request } = action.payload;
        dispatch(addButtonRequest(findWallet(device), request));
        break;
      }
      case 'ui-request_passphrase_on_device': {
        const wallet = findWallet(action.payload.device);
        // The device asks by itself: nobody has chosen the kind of wallet in the application.
        if (wallet && !wallet.state && !wallet.useEmptyPassphrase && !wallet.walletNumber) {
          dispatch(updatePassphraseMode(wallet, true, true));
        }
        break;
      }
      case '@orvel/lock-device':
        // Locking changes nothing here; only unlocking goes on to the wallets that still have
        // requests.
        if (action.payload) break;
        for (const wallet of getState().devices)
          if (wallet.buttonRequests.length) dispatch(addButtonRequest(wallet));
        break;
      case '@onboarding/set-step-active':
        dispatch(addButtonRequest(getState().orvel.device));
        break;
    }
    return result;
  };
