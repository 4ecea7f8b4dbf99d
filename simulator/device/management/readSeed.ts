import type { Exchange } from '../Exchange.ts';
import { askPassphrase } from './askPassphrase.ts';
import { unlock } from './pin.ts';

/** The seed of the session's wallet; asks for the PIN and the passphrase when they are still missing. */
export async function readSeed(exchange: Exchange): Promise<Uint8Array> {
  const { stored, sessions } = exchange.device;
  if (!stored.words) exchange.fail('Failure_NotInitialized', 'Device not initialized');
  await unlock(exchange);
  const passphrase = stored.passphrase_protection
    ? (sessions.passphrase ?? (await askPassphrase(exchange)))
    : '';
  return sessions.seed(stored.words!, passphrase);
}
