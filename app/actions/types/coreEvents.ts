/*
 * Types the events of the core as actions, keyed by the event's own name and without the `@`
 * prefix that the application's actions have. Devices appear here as `DeviceReport`, not as the
 * `AppDevice` that the application's actions carry, so the two can't be swapped freely.
 */
import type { AccountTransaction, AnyCoinInfo } from '@orvel/connect';
import type { ButtonRequest, DeviceReport } from '../../state/AppDevice.ts';
import type { TransportState } from '../../state/OrvelState.ts';

/**
 * The inner `type` belongs to the payload and is not the action's type, which stands one level
 * higher.
 */
interface FromDevice {
  payload: { device: DeviceReport; type?: string };
}

interface DeviceEvent {
  payload: DeviceReport;
}

/** The core's events, which are dispatched as they come. */
export interface CoreEvents {
  'device-connect': DeviceEvent;
  'device-connect_unacquired': DeviceEvent;
  'device-disconnect': DeviceEvent;
  'device-changed': DeviceEvent;

  'transport-start': { payload: TransportState };
  'transport-error': {
    /**
     * Only `error` is sure to be there, so readers must cope with a missing `bridge` or `udev`.
     */
    payload: { error: string; bridge?: TransportState['bridge']; udev?: TransportState['udev'] };
  };

  'ui-request_pin': FromDevice;
  'ui-invalid_pin': FromDevice;
  'ui-request_passphrase': FromDevice;
  'ui-request_passphrase_on_device': FromDevice;
  'ui-request_word': FromDevice;
  'ui-button': { payload: ButtonRequest & { device: DeviceReport } };
  'ui-request_confirmation': { payload: { view: string } };
  'ui-close_window': { payload?: unknown };
  'ui-firmware-progress': { payload: { device?: DeviceReport; progress: number } };
  'ui-bundle_progress': { payload: { progress: number; response: unknown; error?: string } };

  'blockchain-connect': {
    payload: { coin: AnyCoinInfo; url: string; blockHash: string; blockHeight: number; version: string };
  };
  'blockchain-error': { payload: { coin: AnyCoinInfo; error: string; code?: string } };
  'blockchain-block': { payload: { coin: AnyCoinInfo; blockHash: string; blockHeight: number } };
  'blockchain-notification': {
    /**
     * The transaction is tied to its account by `descriptor` alone, together with the coin.
     */
    payload: { coin: AnyCoinInfo; notification: { descriptor: string; tx: AccountTransaction } };
  };
  'fiat-rates-update': { payload: { coin: AnyCoinInfo; rates: Record<string, number> } };
}
