/*
 * Decides which single modal is open, if any. Device requests open a device modal through
 * forDevice, while confirmations and user modals have contexts of their own. Opening ignores the
 * previous state, so a new request replaces whatever was shown. Only a disconnect looks at the
 * open modal before deciding whether to close it.
 */
import type { DeviceReport } from '../state/AppDevice.ts';
import type { ModalState } from '../state/ModalState.ts';
import { createReducer } from './createReducer.ts';

const NONE: ModalState = { context: '@modal/context-none' };

/**
 * The windowType tells the requests apart: the PIN and passphrase handlers pass the action's own
 * type, whereas the button and word handlers pass a finer code or type from the payload.
 */
const forDevice = (device: DeviceReport, windowType?: string): ModalState => ({
  context: '@modal/context-device',
  device,
  windowType,
});

export const modal = createReducer<ModalState>(NONE, {
  'ui-request_pin': (_, { payload, type }) => forDevice(payload.device, type),
  'ui-invalid_pin': (_, { payload, type }) => forDevice(payload.device, type),
  'ui-request_passphrase': (_, { payload, type }) => forDevice(payload.device, type),
  'ui-request_passphrase_on_device': (_, { payload, type }) => forDevice(payload.device, type),
  'ui-button': (_, { payload }) => forDevice(payload.device, payload.code),
  'ui-request_word': (_, { payload }) => forDevice(payload.device, payload.type),
  'ui-request_confirmation': (_, { payload }) => ({
    context: '@modal/context-device-confirmation',
    windowType: payload.view,
  }),
  '@modal/open-user-context': (_, { payload }) => ({ context: '@modal/context-user', payload }),
  'ui-firmware-progress': () => NONE,
  'ui-close_window': () => NONE,
  '@modal/close': () => NONE,
  'device-disconnect': (state, { payload }) => {
    // Compared by path, so unplugging one device leaves another device's modal open.
    const isOver = (device: DeviceReport) => device.path === payload.path;
    switch (state.context) {
      case '@modal/context-device':
        return isOver(state.device) ? NONE : state;
      case '@modal/context-user':
        // The 'in' check must come first, as not all user payloads carry a device; one without a
        // device closes on whichever disconnect comes.
        return !('device' in state.payload) || isOver(state.payload.device) ? NONE : state;
      default:
        return state;
    }
  },
});
