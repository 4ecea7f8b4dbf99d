import type { DeviceMessage } from './conversation.ts';
import type { Exchange } from './Exchange.ts';
import { bootloaderMethods, managementMethods } from './management/index.ts';

export type DeviceMethod = (exchange: Exchange, request: DeviceMessage['message']) => Promise<DeviceMessage>;

/** The libraries of all chains take a while to load, so the first request for a key waits for them, not the start. */
const loadSigning = () => import('./signing/index.ts');

export async function findMethod(type: string, bootloader: boolean): Promise<DeviceMethod | undefined> {
  if (bootloader) return bootloaderMethods[type];
  return managementMethods[type] ?? (await loadSigning()).signingMethods[type];
}
