import { UI } from '@orvel/connect';
import { updatePassphraseMode } from '../actions/device/deviceActions.ts';
import { addButtonRequest } from '../actions/orvel/orvelActions.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Notes what the device asks the user, and leaves passphrases to devices that take them themselves. */
export const buttonRequestMiddleware: AppMiddleware =
  ({ dispatch, getState }, { connect }) =>
  (next) =>
  (action) => {
    const { device } = getState().orvel;
    if (
      action.type === 'ui-request_passphrase' &&
      device?.passphraseOnDevice &&
      device.features?.capabilities.includes('Capability_PassphraseEntry')
    ) {
      const payload = { value: '', save: true, passphraseOnDevice: true };
      connect.uiResponse({ type: UI.RECEIVE_PASSPHRASE, payload });
      return action;
    }

    const result = next(action);
    switch (action.type) {
      case 'ui-request_pin':
      case 'ui-invalid_pin':
        dispatch(addButtonRequest(device, { code: action.payload.type ?? action.type }));
        break;
      case 'ui-button': {
        const { device: _, ...request } = action.payload;
        dispatch(addButtonRequest(device, request));
        break;
      }
      case 'ui-request_passphrase_on_device':
        // The device asks by itself: nobody has chosen the kind of wallet in the application.
        if (device && !device.state && !device.useEmptyPassphrase && !device.walletNumber) {
          dispatch(updatePassphraseMode(device, true, true));
        }
        break;
      case '@orvel/lock-device':
        if (!action.payload) dispatch(addButtonRequest(device));
        break;
      case '@onboarding/set-step-active':
        dispatch(addButtonRequest(device));
        break;
    }
    return result;
  };
