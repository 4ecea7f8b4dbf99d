import type { Method } from './conversation.ts';
import type { DeviceMethod } from './Exchange.ts';
import { bootloaderMethods, managementMethods } from './management/index.ts';

/** The libraries of all chains take a while to load, so the first request for a key waits for them, not the start. */
async function loadKeyMethods(): Promise<Record<string, Method>> {
  const [{ signingMethods }, { cipherKeyValue }, { signIdentity }] = await Promise.all([
    import('./signing/index.ts'),
    import('./management/cipherKeyValue.ts'),
    import('./management/signIdentity.ts'),
  ]);
  return { ...signingMethods, CipherKeyValue: cipherKeyValue, SignIdentity: signIdentity };
}

export async function findMethod(
  type: string,
  bootloader: boolean,
): Promise<DeviceMethod | Method | undefined> {
  if (bootloader) return bootloaderMethods[type];
  return managementMethods[type] ?? (await loadKeyMethods())[type];
}
