import type { DeviceMethod } from '../Exchange.ts';
import { speaksOldPassphrase } from './askPassphrase.ts';
import { features } from './features.ts';

/** Opens the wallet of a known session again, or starts a new one. */
export const initialize: DeviceMethod = async (exchange, { session_id, _skip_passphrase }) => {
  const { device } = exchange;
  if (device.bootloader) return features(device);
  if (!speaksOldPassphrase(exchange)) {
    return features(device, device.sessions.start(Buffer.from(session_id ?? []).toString('hex')));
  }
  device.sessions.start();
  if (_skip_passphrase) device.sessions.passphrase = '';
  return features(device);
};
