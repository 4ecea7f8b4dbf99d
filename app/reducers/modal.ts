import type { UserModalPayload } from '../actions/modal/UserModalPayload.ts';
import { createReducer } from './createReducer.ts';
import type { DeviceReport } from './devices.ts';

/** Who has opened the one modal. */
export type ModalState =
  | { context: '@modal/context-none' }
  | {
      context: '@modal/context-device';
      device: DeviceReport;
      /** The event's type, the code of a button request or the type of a word request. */
      windowType?: string;
    }
  | { context: '@modal/context-device-confirmation'; windowType: string }
  | { context: '@modal/context-user'; payload: UserModalPayload };

const NONE: ModalState = { context: '@modal/context-none' };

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
    const isOver =
      state.context === '@modal/context-user' ||
      (state.context === '@modal/context-device' && state.device.path === payload.path);
    return isOver ? NONE : state;
  },
});
