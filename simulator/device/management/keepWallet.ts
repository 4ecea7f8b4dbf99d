import type { DeviceMessage } from '../conversation.ts';
import type { Device } from '../Device.ts';
import type { Stored } from '../storage.ts';

/** Keeps a new wallet with the settings that came with the request for it; the device is open then. */
export function keepWallet(device: Device, request: DeviceMessage['message'], wallet: Partial<Stored>): void {
  device.unlocked = true;
  device.keep({
    passphrase_protection: request.passphrase_protection ?? false,
    label: request.label ?? null,
    language: request.language ?? 'en-US',
    ...wallet,
  });
}
