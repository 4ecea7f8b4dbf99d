/*
 * Provides the plain success answer and two opposite preconditions: no wallet yet, or a wallet on
 * an unlocked device.
 */
import type { DeviceMessage } from '../conversation.ts';
import type { Exchange } from '../Exchange.ts';
import { unlock } from './pin.ts';

export const success = (message: string): DeviceMessage => ({ type: 'Success', message: { message } });

export function requireEmpty(exchange: Exchange): void {
  if (exchange.device.stored.words) {
    exchange.fail('Failure_UnexpectedMessage', 'Device is already initialized. Use Wipe first.');
  }
}

/** The device has a wallet, and its person has entered the PIN. */
export async function requireOpen(exchange: Exchange): Promise<void> {
  // Comes before unlock, so an empty device reports this instead of asking for a PIN.
  if (!exchange.device.stored.words) exchange.fail('Failure_NotInitialized', 'Device not initialized');
  await unlock(exchange);
}
